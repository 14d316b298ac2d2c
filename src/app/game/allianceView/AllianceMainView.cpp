/*
 * Shows the hall of the alliance from what AllianceCtrl holds and redraws parts of it as messages
 * come in. The first onShow and each onRestore ask for the info, and onGetAllianceInfo takes the
 * answer: it redraws the hall, or leads out a player who has no alliance any more. A removal is
 * remembered in isRemoved_ and carried out at once, or after a battle when onShow runs again. The
 * chat preview is a loop of its own: a timer asks for the last lines and onMessagePreview draws
 * them, until disconnect or destruction stops the timer.
 */
#include "app/game/allianceView/AllianceMainView.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/Cd/TimeText.h"
#include "app/common/button/HintButton.h"
#include "app/common/developer.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/msgTip.h"
#include "app/common/util/nodes.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/allianceView/AlliancePromptView.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/ActivityAllianceDuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AlliancePresentCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "server/AllianceEnum.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Screen<AllianceMainView> allianceMainViewScreen{"AllianceMainView"};

AllianceMainView::AllianceMainView(Node &layout) : topBarPanel(layout)
{
	setCache();
	setTopBarStyle(2, i18nt(810007));
	setTopBarDetail(introduceDef::SystemIntroduceType::ALLIANCE);
	setTopBarResType({ResourceIDEnum::BOSS_STA});
	child<Label>("labName")->as<LabelOmission>();
	setLocalString(child<Label>("labHousekeeperName"), i18nt(allianceRead::getNPCName()));
	auto housekeeper = alliance::showHousekeeper(child("imgHousekeeper"), i18nt(810025));
	housekeeper->disableClickTalk(); // the bubble beside her is what she says
	housekeeper->enableMask(child("maskHousekeeper"));
	allianceTalk_ = child("AllianceTalk")->as<alliance::AllianceTalk>();
	allianceTalk_->setHandle([] { gUIMgr->showBox("AllianceNoticeInputView"); });
	// onMessagePreview later fills these three labels with marked-up text, so they are prepared
	// for it once, here.
	for (const char *line : {"lblContent01", "lblContent02", "lblContent03"})
		ZadaDChangeTextToHtml(child<Label>(line));
	createEntries();
	// The buttons are set from what the controller knows already, so that they fit the player
	// before the first info arrives.
	updatePermission();
}

void AllianceMainView::createEntries()
{
	struct Entry {
		const char *button, *box;
		int hint;
	};
	// A hint of 0 marks an entry that names no hint type.
	for (const Entry &entry : {Entry{"btnSet", "AllianceMenuView", gHintType::ALLIANCE_MANAGE},
							   {"btnSearch", "AllianceSearchView", 0},
							   {"btnMemberList", "AllianceMemberView", 0},
							   {"btnIntrusion", "AllianceBossInfoView", gHintType::ALLIANCE_INTRUSION},
							   {"btnImpeachMent", "AllianceImpeachView", 0}}) {
		HintButton::extend(child<Button>(entry.button), entry.hint);
		// The box's name is copied into the callback, as entry ends with the loop. The pointer
		// stays valid because it leads to a string literal.
		child<Button>(entry.button)->setClickCallback([box = entry.box] { gUIMgr->showBox(box); });
	}
	child<Button>("btnQuit")->setClickCallback([] { gUIMgr->showBox<AlliancePromptView>({AlliancePromptView::OP_TYPE_EXIT}); });
	HintButton::extend(child<Button>("btnChat"), gHintType::ALLIANCE_MESSAGE);
	child<Button>("btnChat")->setClickCallback([] {
		// The channel is asked for at the click, so the button follows the alliance the player is
		// in by then.
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::CHAT, Value::table({{"groupid", ctrl<AllianceCtrl>().getChannelID()}}));
	});
	HintButton::extend(child<Button>("btnAllianceWar"), gHintType::ALLIANCE_DUEL_ENTRANCE);
	// Whether a duel exists is checked at the click and not when the hall is built, because a kept
	// hall may outlive the answer. Without a duel the player gets a message instead of a view.
	child<Button>("btnAllianceWar")->setClickCallback([] {
		if (ctrl<ActivityAllianceDuelCtrl>().isAnyActivityExist())
			ctrl<ActivityAllianceDuelCtrl>().toActivityView();
		else
			ZadaDShowMsgTip(i18nt(141053));
	});
	auto gifts = child<Button>("btnAllianceSearch");
	HintButton::extend(gifts, gHintType::ALLIANCE_PRESENT);
	gifts->setClickCallback([] {
		if (ctrl<AlliancePresentCtrl>().isOpen())
			gUIMgr->showBox("AllianceGiftView");
		else
			ZadaDShowMsgTip(i18nt(903008));
	});
}

void AllianceMainView::onMessageListener()
{
	listen("MESSAGE_ALLIANCE_GETINFO", [this](const Value &message) { onGetAllianceInfo(message); });
	// updateAllianceInfo also runs runChatTimer, so the chat preview is drawn again with the next
	// answer.
	listen("MESSAGE_ALLIANCE_DATA", [this](const Value &) {
		updatePermission();
		updateAllianceInfo();
		updateTalk();
	});
	listen("MESSAGE_ALLIANCE_KICKEDOUT", [this](const Value &) {
		isRemoved_ = true;
		if (!isFighting()) // a battle is fought to its end first
			goOut();
	});
	listen("MESSAGE_ALLIANCE_UPDATE_MEMBERDATA", [this](const Value &) { updatePermission(); });
	listen("MESSAGE_SDK_NEW_IM_GROUP_MESSAGE", [this](const Value &message) { onMessagePreview(message["messages"]); });
	listen("MESSAGE_ALLIANCE_IMPEACH_UPDATE", [this](const Value &) { updateImpeach(); });
}

// From here and from all that has been opened here.
void AllianceMainView::goOut()
{
	// Closing the other views may take this one along. From there on only locals and controllers
	// are used, no member; keep it so when adding steps. What takeRemoval returns is fetched
	// before the jump and told after it.
	auto &alliance = ctrl<AllianceCtrl>();
	std::string from = alliance.takeRemoval(); // after a battle; else he is told already
	if (auto scene = gUIMgr->getSceneView())
		gUIMgr->closeAllExcept(scene->_name, true);
	ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE);
	alliance.tellRemoval(from);
}

void AllianceMainView::onShow(bool first)
{
	// A first show clears the flag, any later one leaves it as it is. So a removal noted during a
	// battle is still known when the hall comes back.
	isRemoved_ &= !first; // a hall that has been kept for a while may open again
	if (isRemoved_)       // a battle is over; mostly it leads elsewhere in this frame, and the city tells the player
		return util::delayCallWithArgs(*this, 0, [this] {
			// After the delay the hall must still be on top, else nothing happens here. The flag
			// stays set then, and a later show that isn't the first tries again.
			if (auto top = gUIMgr->getStackTop(); top && top->_name == "AllianceMainView")
				goOut();
		});
	if (first) {
		allianceTalk_->node.setVisible(false); // a hall that has been kept shows what it said before; the news are on their way
		ctrl<AllianceCtrl>().getInfo();
	}
	updateImpeach();
	updatePresent();
}

// Counterpart of onDisconnect, which has stopped the chat timer. The answer to getInfo also
// reveals whether the player lost his alliance while the link was down.
void AllianceMainView::onRestore()
{
	ctrl<AllianceCtrl>().getInfo();
	runChatTimer();
	updatePresent();
}

// The timer is taken off before the base class ends the view, so that it asks for no more chat
// lines on behalf of a closed hall.
void AllianceMainView::onDestroy(bool cleanup, bool byExit)
{
	clearChatTimer();
	topBarPanel::onDestroy(cleanup, byExit);
}

void AllianceMainView::updatePermission()
{
	auto &alliance = ctrl<AllianceCtrl>();
	// One of the three permissions is enough. Somebody who may only see applications gets btnSet
	// and loses btnSearch; the two are never visible together.
	bool isManager = alliance.hasPermission(PermissionEnum::PUBLISH_RECRUIT) ||
					 alliance.hasPermission(PermissionEnum::SET_ALLIANCE_INFO) ||
					 alliance.hasPermission(PermissionEnum::SEE_ALLIANCE_APPLY);
	child("btnSet")->setVisible(isManager);
	child("btnSearch")->setVisible(!isManager);
}

void AllianceMainView::updateAllianceInfo()
{
	const AllianceInfo &info = ctrl<AllianceCtrl>().getAllianceInfo();
	alliance::showBadge(node, info.flagID, info.patternID);
	child<Label>("labName")->setString(info.allianceName);
	developer::showLabel(*child("labName"), std::to_string(info.aid), {230, 16});
	setLocalString(child<Label>("labLeader"), i18nt(810030, {{"name", info.headerName}}));
	// A text within a text: with 12 members and a limit of 30, text 140032 gets num1 = 12 and num2
	// = 30, and the outcome is the num of text 810102.
	setLocalString(child<Label>("labNumber"),
				   i18nt(810102, {{"num", i18nt(140032, {{"num1", info.memberNum}, {"num2", allianceRead::getMemberLimit()}})}}));
	setLocalString(child<Label>("labIntegral"), i18nt(810032, {{"num", info.alliancePoint}}));
	setLocalString(child<Label>("labPowerLimit"), i18nt(810033, {{"num", info.trophyLimit}}));
	setLocalString(child<Label>("labYesOrNo"), i18nt(info.isVerify ? 810110 : 810111));
	allianceTalk_->updateBtnEditShow(ctrl<AllianceCtrl>().hasPermission(PermissionEnum::SET_ALLIANCE_INFO));
	runChatTimer();
}

void AllianceMainView::updateTalk()
{
	std::string text = ctrl<AllianceCtrl>().getAllianceInfo().announcement;
	// An empty announcement is replaced by text 810067. Equal minW and maxW fix the text's width
	// at 342, so only the height follows the text. With AllianceTalk's side margins the bubble is
	// 342 + 2 * 21 = 384 wide, and the arrow's icon stands at 384 * 0.1 = 38.4.
	allianceTalk_->updateView(
		i18nt(810035), text.empty() ? i18nt(810067) : Value(text),
		{.minW = 342, .maxW = 342, .arrowHDirection = alliance::AllianceTalk::Horizontal::Left, .arrowPosPercent = 0.1});
}

void AllianceMainView::onGetAllianceInfo(const Value &message)
{
	// Checked before anything is drawn, since without an alliance there is nothing valid to show.
	if (!ctrl<AllianceCtrl>().isJoinAlliance()) { // left elsewhere, or removed while the link was down
		isRemoved_ = true;
		if (!isFighting())
			goOut();
		return;
	}
	updatePermission();
	updateAllianceInfo();
	updateTalk();
	updatePresent();
	// Without a popup the reward is shown right away. Otherwise it travels with the prompt, which
	// shows it when it is destroyed, so the two don't cover each other.
	if (!message["isPopup"].toBool())
		return alliance::showFirstReward(message["reward"]);
	// The popup greets somebody new to the alliance; if he holds the lead already, he is greeted
	// as its founder.
	bool isFounder = ctrl<AllianceCtrl>().getSelfPosition() == AlliancePositionEnum::LEADER;
	gUIMgr->showBox<AlliancePromptView>(
		{isFounder ? AlliancePromptView::OP_TYPE_CREATE : AlliancePromptView::OP_TYPE_JOIN, message["reward"]});
	ctrl<AllianceCtrl>().cancelPopup();
}

void AllianceMainView::updateImpeach()
{
	int state = ctrl<AllianceCtrl>().getImpeachState();
	auto countdown = child<Label>("labCountDown");
	// Up to state 1 the whole node is hidden. State 2 shows text 811052 with the countdown, a
	// higher state shows text 811054 without it.
	child("nodeImpeach")->setVisible(state > 1);
	countdown->setVisible(state == 2);
	setLocalString(child<Label>("labImpeach"), i18nt(state == 2 ? 811052 : 811054));
	// The end is the leader's out time plus entry 2 of the impeachment settings: 1000 and 500 give
	// 1500.
	if (state == 2)
		countdown->as<TimeText>()->startTimestamp(
			double(ctrl<AllianceCtrl>().getLeaderOutTime() + allianceRead::getImpeach().at(2).toWhole()));
}

void AllianceMainView::updatePresent()
{
	int64_t open = ctrl<AlliancePresentCtrl>().getOpenTime();
	// An open time of 0 means there is nothing to wait for. The countdown is seen only while a
	// time is set and the presents aren't open yet.
	bool isWaiting = open && !ctrl<AlliancePresentCtrl>().isOpen();
	auto countdown = child<Label>("labPresentCountDown");
	countdown->setVisible(isWaiting);
	if (!isWaiting)
		return;
	// The callback is set before the start, so it is in place however soon the countdown ends.
	countdown->as<TimeText>()->setTimeEndCallback([this] {
		child("labPresentCountDown")->setVisible(false);
		send("MESSAGE_ALLIANCE_GIFT_CDTIMEOVER", {{"recvAll", true}}); // now they can be taken
	});
	countdown->as<TimeText>()->startTimestamp(double(open));
}

// --- the last lines of the chat

void AllianceMainView::runChatTimer()
{
	constexpr int lines = 3;
	constexpr double seconds = 3;
	// Forgetting the last timestamp makes the next answer be drawn even if no new line has come. A
	// timer that runs already is kept, so repeated calls don't pile up timers.
	latestMessageTime_ = {};
	if (msgScheduler_)
		return;
	auto ask = [] { gGameSDK->chat.getAllianceLatestMessage(lines); };
	// Asked once directly, so the preview needn't wait for the timer's first turn.
	ask();
	msgScheduler_ = node.schedule([ask](double) { ask(); }, seconds);
}

void AllianceMainView::clearChatTimer()
{
	// The handle must become 0, or runChatTimer would take the timer for a running one and the
	// preview would stand still after a reconnect.
	node.unschedule(std::exchange(msgScheduler_, 0));
}

static std::string beginningOf(const std::string &text) // of whole letters
{
	// Counted in bytes of UTF-8, not in letters. A byte of the form 10xxxxxx continues a letter,
	// so the cut moves back to that letter's first byte. With 40 letters of three bytes, byte 100
	// lies inside the letter that starts at 99; the cut falls at 99 and 33 letters remain. A text
	// of up to 100 bytes is returned whole.
	constexpr size_t most = 100;
	size_t end = std::min(most, text.size());
	while (end < text.size() && end > 0 && (static_cast<unsigned char>(text[end]) & 0xc0) == 0x80)
		end--;
	return text.substr(0, end);
}

void AllianceMainView::onMessagePreview(const Value &messages)
{
	child("layoutChatPreview")->setVisible(messages.size() > 0);
	// Value counts its entries from 1, so the size is the index of the last message.
	const Value last = messages.at(int64_t(messages.size()))["timestamp"];
	// Stores the new timestamp and compares the old one in a single step. If both are equal the
	// lines stand already, and their times move on by themselves. A last message without a
	// timestamp is always drawn.
	if (last && std::exchange(latestMessageTime_, last) == last)
		return;
	for (int line = 1; line <= 3; line++) {
		const Value message = messages.at(line);
		std::string number = "0" + std::to_string(line), name = message["name"].toText(), text = message["content"].toText();
		// Only a player's text is shortened by bytes; in a notice such a cut could split a tag.
		if (!name.empty()) // else it is a notice, which is markup already
			text = i18n_rich_html(811033, Value::table({{"name", name}, {"txt", beginningOf(text)}}));
		// A line break would push the text out of its single row.
		std::replace(text.begin(), text.end(), '\n', ' ');
		auto label = child<Label>("lblContent" + number);
		constexpr double dots = 20; // which follow what has been cut
		label->setString(ZadaDConvertOmissionHtmlText(*label, text, child("lines")->getContentSize().width - dots));
		// timeInterval is the message's age in milliseconds. It is turned into a fixed moment,
		// from which the label works out the age anew: 90000 gives a moment 90 seconds ago, and
		// half a minute later the label counts 120.
		double told = double(ctrl<TimeCtrl>().getServerTime()) - message["timeInterval"].toReal() / 1000;
		child<Label>("lblTime" + number)->as<LiveText>()->show([hasLine = bool(message), told] {
			return Value(hasLine ? ZadaDChatTimeFormat(double(ctrl<TimeCtrl>().getServerTime()) - told, true) : "");
		});
	}
}

} // namespace game
