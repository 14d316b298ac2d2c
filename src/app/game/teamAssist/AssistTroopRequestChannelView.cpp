/*
 * Lets the player pick the conversation in which a request for a team is posted. showList() turns
 * each conversation of the chat into a Channel through channelOf() and gives each row a callback
 * with its own copy. choose() adds the conversation to a copy of the request, sends it and closes
 * the view.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/AssistPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Json.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ServerEnum.h"

namespace game {

namespace {

// A conversation that may get the card.
struct Channel {
	int conversationType = 0;
	// targetId is not a picture but the conversation's address, and goes into the request
	// unchanged.
	std::string targetId, icon, frame; // pictures; "": none
	Value name;                        // deferred
	bool isRoom = false;
};

std::string skinIcon(int type, int64_t id) // "": there is no such skin
{
	return skinRead::getSkinCfg(type, id)["icon"].toText();
}

// The skin's number stands in the picture's name: icon_12.png
std::string headOf(const std::string &avatar)
{
	// From "icon_12.png" the part behind the prefix is "12.png", and cutting at ".png" leaves 12.
	// Without the ending the whole rest is read. Without the prefix there is no number and the
	// result is empty.
	constexpr std::string_view before = "icon_";
	size_t begin = avatar.find(before);
	if (begin == avatar.npos)
		return "";
	std::string id = avatar.substr(begin + before.size());
	return skinIcon(SkinTypeEnum::KING_HEAD, Value(id.substr(0, id.find(".png"))).toWhole());
}

Channel channelOf(const Value &conversation)
{
	// The details are JSON text inside the conversation and have to be decoded before names and
	// pictures can be read.
	const Value info = Json::decode(conversation["info"].toText()).value;
	Channel channel{.conversationType = conversation["conversationType"].toInt(),
					.targetId = conversation["targetId"].toText(),
					.name = info["name"].toText()};
	// Decides in the row which of the two picture nodes is shown and filled, also for a language
	// conversation.
	channel.isRoom = channel.conversationType == ZVKPexSDKEnum::IMChatUIType::Group;
	// A language conversation is tested first and keeps its name as it is; the others put theirs
	// into a sentence for an alliance or a player.
	if (conversation["bizType"] == "lang") {
		channel.icon = "icon_chat_09.png";
	} else if (channel.isRoom) {
		channel.name = i18nt(930066, {{"allianceName", info["name"]}});
		channel.icon = "icon_chat_11.png";
	} else {
		channel.name = i18nt(930067, {{"playerName", info["name"]}});
		channel.icon = headOf(info["avatar"].toText());
		// headOf() gives nothing if the picture's name has no number or the skin isn't known; then
		// the head is looked up by "imageHeadID".
		if (channel.icon.empty()) // he wears none
			channel.icon = PlayerDressCtr::getHeadIconFromDress(0, 0, info["imageHeadID"].toWhole());
		channel.frame = skinIcon(SkinTypeEnum::KING_HEAD_FRAME, info["avatarFrameId"].toWhole());
	}
	return channel;
}

class channelListItem : public View {
public:
	using Record = Channel;
	explicit channelListItem(Node &row) : View(row) { child<Button>("btnClick")->passDrags(); }
	void init(const Channel &channel, int)
	{
		setLocalString(child<Label>("labName"), channel.name);
		child("imgChannelIcon")->setVisible(channel.isRoom);
		child("nodePlayerHead")->setVisible(!channel.isRoom);
		// An empty name sets nothing, so the sprite keeps the picture it has. The same goes for
		// the frame below.
		if (!channel.icon.empty())
			child<Sprite>(channel.isRoom ? "imgChannelIcon" : "iconPlayerHead")->setSpriteFrame(channel.icon, false);
		if (!channel.frame.empty())
			child<Sprite>("iconHeadBox")->setSpriteFrame(channel.frame, false);
	}
	void setHandle(std::function<void()> handle) { child<Button>("btnClick")->setClickCallback(std::move(handle)); }
	void setScroll(const Ref<ScrollView> &list) { child<Button>("btnClick")->setCheckScroll(list); }
};

} // namespace

// In which conversation a team is asked for.
class AssistTroopRequestChannelView : public touchPanel {
public:
	using Args = Value; // the request, without its conversation
	using touchPanel::touchPanel;
	void onInit(const Args &request)
	{
		request_ = request;
		showList();
	}

private:
	void onRestore() override { showList(); }
	void showList()
	{
		std::vector<Channel> channels;
		for (const Value &conversation : gGameSDK->chat.getConversationList().items())
			channels.push_back(channelOf(conversation));
		child("labNobody")->setVisible(channels.empty());
		auto scroll = child<ScrollView>("scrollView");
		FillCell<channelListItem> fill = [this, scroll](channelListItem &row, const Channel &channel, int) {
			row.setScroll(scroll);
			// The channel is copied, because the vector ends with showList() and the tap comes
			// later.
			row.setHandle([this, channel] { choose(channel); });
		};
		scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<channelListItem>(child("nodeItem"), channels, fill),
															 {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
	}
	void choose(const Channel &channel)
	{
		// The conversation goes into a clone, so request_ stays without one and could be sent to
		// another.
		Value request = request_.clone();
		request.set("conversationType", channel.conversationType);
		request.set("targetId", channel.targetId);
		ctrl<AssistPartyCtrl>().requestAddTeamAssist(request);
		// Closes at once, without waiting for the answer to the request.
		closePanel();
	}
	Value request_;
};

const Screen<AssistTroopRequestChannelView> assistTroopRequestChannelViewScreen{"AssistTroopRequestChannelView"};

} // namespace game
