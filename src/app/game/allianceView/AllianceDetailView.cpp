/*
 * Shows an alliance with its members and lets a player without one join or apply. The box opens
 * either with the full record, drawn at once, or with an id alone; then onInit requests the rest
 * and the box fills when the answer comes. All drawing reads shown_, so that has to be set first.
 * Later messages about the same alliance replace its data and redraw, while a new application
 * refreshes only the buttons.
 */
#include "app/game/allianceView/AllianceDetailView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/media/DeviceFacts.h"

#include <algorithm>

namespace game {

const Screen<AllianceDetailView> allianceDetailViewScreen{"AllianceDetailView"};

namespace {

class AllianceDetailMemberListItem : public View {
public:
	using Record = AllianceMemberInfo;
	using View::View;
	void init(const AllianceMemberInfo &member, int) { node.as<alliance::AllianceMemberInfoItem>()->initPlayerItem(member); }
};

} // namespace

// Trophies are checked first, so a player who lacks them gets that toast even if the feature is
// locked too. Having exactly the limit is enough: at 500, 499 is refused and 500 goes on. Joining
// at once and applying share the same call.
void alliance::joinOrTell(const AllianceInfo &info)
{
	if (ctrl<competitionCtrl>().getTrophyNum() < info.trophyLimit)
		ZadaDShowMsgTip(i18nt(810094));
	else if (ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(SystemDef::SystemID::ALLIANCE))
		ctrl<AllianceCtrl>().join(info.aid);
}

AllianceDetailView::Args AllianceDetailView::Args::from(const Value &data)
{
	return {.allianceInfo = fromRecord<AllianceInfo>(data["allianceInfo"]),
			.memberList = fromRecord<AllianceMembers>(data["memberList"]),
			.hideApplay = data["hideApplay"].toBool(),
			.aid = data["aid"].toWhole(),
			.byIM = data["byIM"].toBool(),
			.warCost = data["warCost"].toWhole()};
}

AllianceDetailView::AllianceDetailView(Node &layout) : touchPanel(layout)
{
	child<Label>("labName")->as<LabelOmission>();
	// Reads shown_ at the tap, so it acts on the latest record received and not on the one the box
	// was opened with.
	child<Button>("btnConfirm")->setClickCallback([this] { alliance::joinOrTell(shown_.allianceInfo); });
	child<Button>("btnWaiting")->setClickCallback([] { ZadaDShowMsgTip(i18nt(810066)); });
}

void AllianceDetailView::onInit(const Args &args)
{
	// Has to come first: isOverChat() and everything drawn below read shown_.
	shown_ = args;
	setBlackBlurBG(!args.byIM);
	// Kept because isJoinAlliance() can't tell a new member from an old one once the alliance data
	// has arrived. With it, only a player who was without an alliance has the box closed by that
	// message.
	wasMember_ = ctrl<AllianceCtrl>().isJoinAlliance();
	if (isOverChat())
		gGameSDK->chat.putAway();
	// An aid of 0 means that there is no record yet. The node stays hidden until the answer is
	// taken in, so the layout's placeholders aren't seen.
	child("nodeAlliance")->setVisible(args.allianceInfo.aid != 0);
	if (args.warCost)
		updateWar(args.warCost);
	if (args.allianceInfo.aid)
		showAll();
	else if (args.aid)
		ctrl<AllianceCtrl>().reqAllianceWholeInfo(args.aid);
}

void AllianceDetailView::updateWar(int64_t cost)
{
	for (const char *about : {"labAbout", "nodeDesc"})
		child(about)->setVisible(false);
	child("nodeWar")->setVisible(true);
	child<Label>("labWarCost")->setString(groupThousands(cost));
}

// On phones the chat lies over the game, and so over this box.
bool AllianceDetailView::isOverChat() const
{
	return shown_.byIM && !device().isDesktop();
}

void AllianceDetailView::onDestroy(bool cleanup, bool byExit)
{
	// The same condition as in onInit, so the chat comes back just when it was put away. This
	// relies on byIM staying as it was while the box is open.
	if (isOverChat())
		gGameSDK->chat.IMSetChatUIStatus("show");
	touchPanel::onDestroy(cleanup, byExit);
}

void AllianceDetailView::onMessageListener()
{
	auto take = [this](const Value &message) {
		// These messages can be about other alliances. Only the one shown here is taken, by the id
		// asked for or else by that of the record.
		if (message["allianceInfo"]["aid"] != getAllianceInfoAid())
			return;
		// Replaces just the record and the members. The rest of shown_ says how the box was
		// opened, and the buttons, the id check and the chat's return depend on it.
		shown_.allianceInfo = fromRecord<AllianceInfo>(message["allianceInfo"]);
		shown_.memberList = fromRecord<AllianceMembers>(message["memberList"]);
		child("nodeAlliance")->setVisible(true);
		showAll();
	};
	listen("MESSAGE_ALLIANCE_WHOLEINFO", take);
	listen("MESSAGE_ALLIANCE_TARGET_UNKNOWN", [this](const Value &message) {
		// Closes only while the box is still waiting for its first record; one that already shows
		// an alliance stays open.
		if (message["aid"] == shown_.aid && !shown_.allianceInfo.aid)
			closePanel(); // it has been dissolved, or the link was down: there is nothing to show
	});
	listen("MESSAGE_ALLIANCE_TARGETWHOLEINFO", take);
	listen("MESSAGE_ALLIANCE_APPLYJOIN", [this](const Value &) { updateAppliState(); });
	listen("MESSAGE_ALLIANCE_DATA", [this](const Value &) {
		if (wasMember_)
			return;
		if (shown_.byIM) // the hall, where he is welcomed, is far away
			ZadaDShowMsgTip(i18nt_rich_html(810018, Value::table({{"name", ctrl<AllianceCtrl>().getAllianceName()}})));
		closePanel();
	});
}

void AllianceDetailView::showAll()
{
	const AllianceInfo &info = shown_.allianceInfo;
	node.as<alliance::AllianceInfoItem>()->initAllianceItem(info);
	setLocalString(
		child<Label>("labLanguage"),
		i18nt(810098, {{"name", i18nt(allianceRead::getLanguageText(allianceRead::getLanguageIDByName(info.language)))}}));
	auto text = child<Label>("labDesc");
	auto scroll = child<ScrollView>("scrollDesc");
	text->setString(info.describe);
	// The inner height is never less than the visible one. With a frame of 200, a text of 120
	// gives 200 and no scrolling, while one of 350 gives 350 and can be scrolled. The text is then
	// placed at that height, the top of the inner container.
	double height = std::max(scroll->getContentSize().height, text->getContentSize().height);
	scroll->setInnerContainerSize({scroll->getContentSize().width, height});
	scroll->setTouchEnabled(height > scroll->getContentSize().height);
	text->setPositionY(height);
	scroll->jumpToTop();
	updateAppliState();

	AllianceMembers members = shown_.memberList;
	// Sorts a copy, lowest position number first, and leaves shown_ in the order received. Being
	// stable, it keeps members of equal position in that order: positions 3, 1, 3 become 1, 3, 3
	// with the first 3 still ahead.
	std::stable_sort(members.begin(), members.end(), [](auto &a, auto &b) { return a.position < b.position; });
	child("ScrollView")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<AllianceDetailMemberListItem>(child("nodeItem"), members));
}

// At most one of the two buttons shows. For members, and where hideApplay is set, both are hidden
// along with the limit. An earlier application counts only while the alliance still verifies;
// otherwise the join button returns.
void AllianceDetailView::updateAppliState()
{
	auto &data = ctrl<AllianceCtrl>();
	const AllianceInfo &info = shown_.allianceInfo;
	bool mayJoin = !shown_.hideApplay && !data.isJoinAlliance(),
		 hasApplied = info.isVerify && data.hasApplied(info.aid); // else he may join at once by now
	child("btnConfirm")->setVisible(mayJoin && !hasApplied);
	child("btnWaiting")->setVisible(mayJoin && hasApplied);
	child("nodeLimit")->setVisible(mayJoin);
	child<Button>("btnConfirm")->setLocalTitleText(i18nt(info.isVerify ? 810045 : 810005));
}

} // namespace game
