/*
 * Four panels of the duel take their content from the alliance duel controller: the warning before
 * it opens, the current top five, the ranking of the previous duel and the settled reward. Each
 * panel draws what the controller already holds. Those with rankings also send requests, and the
 * answers come back as messages that make them draw again, so no panel keeps duel data of its own.
 * The warning hands over to the activity view once the duel has gone past its preparation.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/AllianceDuelRead.h"
#include "app/common/read/DuelRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/allianceDuel/duelWidgets.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/teams/RivalBar.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/showPage.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"

#include <algorithm>

// Where the alliance duel announces itself, and what it was.
namespace game {

namespace {

using allianceDuel::data;
void toAlliance()
{
	ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE);
}

// Where the rival waits.
void showScene(const View &on, const char *which)
{
	// Without a configured rival for the current duel the sprite keeps the picture from the
	// layout.
	if (Value rival = AllianceDuelRead::rival_getCfgByID(data().getCurrentAllianceDuelID()))
		on.child<Sprite>("imgBossSceneBG")->setSpriteFrame(rival[which].toText(), false);
}

// Before the first blow: who will come, and when.
class AllianceForewarningView : public touchPanel {
public:
	// The warning leads to one of two places: a tap on btnGo closes it, and takes a player without
	// an alliance on to the alliance screen, while the end of the preparation replaces it with the
	// activity view.
	explicit AllianceForewarningView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnGo")->setClickCallback([this] {
			// Membership is read before closePanel(), so nothing after the closing needs the view.
			bool isMember = ctrl<AllianceCtrl>().isJoinAlliance();
			closePanel();
			if (!isMember)
				toAlliance();
		});
	}
	void onInit(const Args &)
	{
		bool isMember = ctrl<AllianceCtrl>().isJoinAlliance();
		if (int duelID = data().getCurrentAllianceDuelID())
			showRivalName(*this, duelID, 1);
		showScene(*this, "background1");
		if (Value rival = AllianceDuelRead::rival_getCfgByID(data().getCurrentAllianceDuelID()))
			child<Sprite>("bgTitle")->setSpriteFrame(rival["titlePic"].toText(), false);
		child("labNoAlliance")->setVisible(!isMember);
		child<Button>("btnGo")->setLocalTitleText(i18nt(isMember ? 160003 : 725008));
		// When the countdown runs out, updateActInfo() looks at the stage again and either sets a
		// new countdown or moves on to the duel.
		child<Label>("labTime")->as<TimeText>()->setTimeEndCallback([this] { updateActInfo(); });
	}

private:
	void onShow(bool) override { updateActInfo(); }
	void onMessageListener() override
	{
		listen("MESSAGE_ALLIANCE_DUEL_ACTIVITY_STAGE_CHANGED", [this](const Value &) { updateActInfo(); });
	}
	void updateActInfo()
	{
		// Reached from onShow(), from the stage message and from the end of the countdown, so it
		// has to work at any stage and decides by the current one alone.
		Activity duel = data().getAnyActivityInfo();
		// PREPARE itself still counts as waiting. A missing OPEN timestamp is passed on as 0.
		if (!duel || duel.getStageCurrent() <= gActivityAllianceDuelStage::PREPARE) {
			child<Label>("labTime")->as<TimeText>()->startTimestamp(
				double(duel.getTimestamp(gActivityAllianceDuelStage::OPEN).value_or(0)));
			return;
		}
		closePanel(); // it has begun
		data().toActivityView();
	}
};
// The class is in an unnamed namespace, so code in other files can't name it; the string is what
// they open it by, as btnLastRank does with "AllianceDuelLastRankList".
const Screen<AllianceForewarningView> forewarning{"AllianceForewarningView"};

// One of the five best, with a flame for each ten percent of its bonus.
class TopRow : public View {
public:
	using Record = ActivityAllianceDuelCtrl::Rank;
	explicit TopRow(Node &on) : View(on)
	{
		child<Label>("labPlayerName")->as<LabelOmission>();
		UIUtil::setLayoutResourceTip(child<Button>("btnBuff"), {.title = 141102, .desc = 141103});
	}
	void init(const Record &rank, int index)
	{
		bool isGone = rank.isDisbanded();
		// A disbanded alliance is never marked as the player's own, whatever its aid says.
		child("bgOwn")->setVisible(!isGone && rank.aid == ctrl<AllianceCtrl>().getAllianceID());
		// The number in front is the index handed in by the list, not rank.rank. A disbanded
		// alliance gets a fixed text for its name.
		child<Label>("labPlayerName")->setString(std::to_string(index) + ". " + (isGone ? i18n(332857) : rank.allianceName));
		child<Label>("labPlayerDamage")->setString(ZadaDConvertNumberWithIndentation(double(rank.value)));
		// inspireValue counts hundredths of a percent, so the integer division leaves whole
		// percents: 1250 becomes 12, and the half is dropped before the flames are counted.
		int flames = AllianceDuelRead::getInspireIconNum(rank.inspireValue / 100);
		UIUtil::showLimitedNumberNode(*child("nodeBuff"), flames);
		child("btnBuff")->setVisible(flames > 0);
	}
};

// The duel at a glance: who leads, and how the rival of the own alliance stands.
class AllianceDuelActivityView : public touchPanel {
public:
	explicit AllianceDuelActivityView(Node &layout) : touchPanel(layout)
	{
		HintButton::extend(child<Button>("btnLookOver"), gHintType::ALLIANCE_DUEL_CHECK);
		child<Button>("btnLookOver")->setClickCallback([] { UIMgrAux::showPage("AllianceDuelMainView"); }); // and back
		child<Button>("btnJoin")->setClickCallback([this] {
			closePanel();
			toAlliance();
		});
		child<Button>("btnLastRank")->setClickCallback([] { gUIMgr->showBox("AllianceDuelLastRankList"); });
	}
	void onInit(const Args &)
	{
		bool isMember = ctrl<AllianceCtrl>().isJoinAlliance();
		// The layout holds both sets of controls. Members see the way to the main view, others see
		// the invitation to join.
		child("btnLookOver")->setVisible(isMember);
		child("btnJoin")->setVisible(!isMember);
		child("labJoin")->setVisible(!isMember);
		child("btnLastRank")->setVisible(!data().getLastRanking().list.empty());
		showScene(*this, "background2");
		update();
	}

private:
	void onShow(bool) override { onRestore(); }
	void onRestore() override
	{
		// The current ranking changes while the duel runs, so it is requested on each show and
		// each return to this panel.
		data().req_allianceDuelRankingReq();
		// The previous ranking is requested only while none with an activityID is stored.
		if (!data().getLastRanking().activityID)
			data().req_allianceDuelRankingReq(true);
	}
	void onMessageListener() override
	{
		// These messages all end in the same update(), which reads everything from the controller
		// again, so the order in which they arrive doesn't matter.
		for (const char *message : {"MESSAGE_ALLIANCE_DUEL_RANK_ALL", "MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO",
									"MESSAGE_ALLIANCE_DUEL_ACTIVITY_STAGE_CHANGED", "MESSAGE_ALLIANCE_DATA"})
			listen(message, [this](const Value &) { update(); });
		// The previous ranking affects only this button here, so the list needn't be built again.
		listen("MESSAGE_ALLIANCE_DUEL_LAST_RANK",
			   [this](const Value &) { child("btnLastRank")->setVisible(!data().getLastRanking().list.empty()); });
		listen("MESSAGE_ALLIANCE_DUEL_NO_ACTIVITY", [this](const Value &) {
			// This has to be asked before closePanel(), because a closed panel is no longer the
			// top of the stack. If another box covers this one, the panel closes without moving
			// the player elsewhere.
			bool isInFront = gUIMgr->getStackTop().get() == this;
			closePanel();
			if (isInFront) // the alliance is where it would have led
				toAlliance();
		});
	}
	void update()
	{
		constexpr size_t most = 5;
		int stage = data().getAnyActivityInfo().getStageCurrent();
		allianceDuel::showRivalState(*this);
		// The bar needs both an alliance and a duel that has opened; it stays visible in the
		// stages after OPEN, together with the label that says it is over.
		child("barRival")->setVisible(ctrl<AllianceCtrl>().isJoinAlliance() && stage >= gActivityAllianceDuelStage::OPEN);
		child("labBossStatusOver")->setVisible(stage > gActivityAllianceDuelStage::OPEN);
		// This is a copy, so cutting it down leaves the controller's ranking whole for the other
		// screens.
		auto best = data().getRanking().list;
		// The minimum keeps resize() from adding blank entries: 8 alliances become 5, but 3 stay
		// 3.
		best.resize(std::min(best.size(), most));
		child("labNoRank")->setVisible(best.empty());
		// The text is set even when the label is hidden. From OPEN on it is a different one than
		// before the start.
		setLocalString(child<Label>("labNoRank"), i18nt(stage >= gActivityAllianceDuelStage::OPEN ? 812040 : 141054));
		child("scrollTop")->as<commonAutoScrollList>()->updateScrollView(cellsOf<TopRow>(child("itemTop"), best));
	}
};
const Screen<AllianceDuelActivityView> activity{"AllianceDuelActivityView"};

// How the duel before this one ended.
class AllianceDuelLastRankList : public touchPanel {
public:
	explicit AllianceDuelLastRankList(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		// Draw what is stored first, then ask if that was empty; the answer arrives as a message
		// and calls show() again.
		show();
		onRestore();
	}

private:
	void onRestore() override
	{
		if (data().getLastRanking().list.empty())
			data().req_allianceDuelRankingReq(true);
	}
	void onMessageListener() override
	{
		listen("MESSAGE_ALLIANCE_DUEL_LAST_RANK", [this](const Value &) { show(); });
		listen("MESSAGE_ALLIANCE_TARGETWHOLEINFO", allianceDuel::showAllianceDetail);
	}
	void show()
	{
		const auto &last = data().getLastRanking();
		allianceDuel::showRanks(*this, last.list);
		allianceDuel::showOwnRank(*this, last.selfRank, last.selfScore);
	}
};
const Screen<AllianceDuelLastRankList> last{"AllianceDuelLastRankList"};

// What the duel has brought, once.
class AllianceDuelSettleView : public touchPanel {
public:
	explicit AllianceDuelSettleView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnGet")->setClickCallback([this] { closePanel(); });
	}

private:
	// Everything shown comes from the stored reward info, not from the running duel, since the
	// settled duel may no longer be the current one.
	void onShow(bool) override
	{
		const Value told = data().getClientRewardInfo();
		// Without stored info the panel stays as the layout has it, and nothing is cleared.
		if (!told)
			return;
		int duelID = told["allianceDuelID"].toInt();
		// The rival's final state is worked out here: start with untouched power, then apply the
		// whole damage of the alliance in one hit. With a damage of 0 the hit is skipped and he is
		// shown untouched.
		battle::DuelPower power = battle::DuelPower::fresh(DuelRead::rival_get_duelPower(duelID));
		if (int64_t damage = told["allianceDamage"].toWhole())
			power.hit(DuelRead::rival_get_duelPower(duelID), DuelRead::rival_get_isEndless(duelID), damage);
		showRival(*this, duelID, power.powerIdx, power);
		if (Value rival = AllianceDuelRead::rival_getCfgByID(duelID))
			child<Sprite>("imgBossSceneBG")->setSpriteFrame(rival["background2"].toText(), false);
		setLocalString(child<Label>("txtRank"), i18nt(141082, {{"num", told["rank"]}}));
		setLocalString(child<Label>("txtScore"),
					   i18nt(141083, {{"num", ZadaDConvertNumberWithIndentation(told["allianceDamage"].toReal())}}));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(told["reward"]), .parent = child("gridRewards")});
		constexpr double untilSeen = 0.3;
		// The info is dropped 0.3 seconds after the panel is shown, not at once, so until then
		// another onShow() would still find it. The callback captures nothing and therefore
		// doesn't depend on the view.
		node.after(untilSeen, [] { data().clearStoredRewarInfo(); });
	}
};
const Screen<AllianceDuelSettleView> settle{"AllianceDuelSettleView"};

} // namespace

} // namespace game
