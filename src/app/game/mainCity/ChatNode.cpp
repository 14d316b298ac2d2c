#include "app/game/mainCity/ChatNode.h"

#include "app/common/helpers/richText.h"
#include "app/common/helpers/textFitting.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/latestChat.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <algorithm>

namespace game {

ChatNode::ChatNode(Node &layout) : baseView(layout)
{
	ZadaDChangeTextToHtml(child<Label>("labLast"));
	child<Button>("btnChat")->setClickCallback(
		[this] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::CHAT, Value::table({{"groupid", groupID_}})); });
}

void ChatNode::onMessageListener()
{
	listen("MESSAGE_SDK_NEW_IM_MAIN_MESSAGE", [this](const Value &message) { show(message["messages"].at(1)); });
	listen("MESSAGE_SDK_IM_UNREAD_MESSAGE", [] { getMainLatestMessage(1); }); // somebody has said something
	getMainLatestMessage(1);
}

void ChatNode::show(const Value &message)
{
	constexpr double stays = 300, milliseconds = 1000;
	double left = stays + message["timestamp"].toReal() / milliseconds - double(ctrl<TimeCtrl>().getServerTime());
	node.unschedule(std::exchange(end_, 0));
	node.setVisible(message && left > 0 && ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::CHAT));
	if (!node.isVisible())
		return;
	end_ = node.after(left, [this] { node.setVisible(false); });
	groupID_ = message["targetId"].toText();
	std::string name = message["name"].toText(), text = message["content"].toText();
	if (!name.empty()) // else it is a notice, which is markup already
		text = i18n_rich_html(811033, Value::table({{"name", name}, {"txt", text}}));
	std::replace(text.begin(), text.end(), '\n', ' ');
	auto label = child<Label>("labLast");
	label->setString(ZadaDConvertOmissionHtmlText(*label, text, child("room")->getContentSize().width));
}

} // namespace game
