/*
 * Shows the chest at one place of the bounty line: contents, task, the reason it is not yet open,
 * and the price of ending its wait. The panel keeps the place's index and not the chest, and
 * refresh looks the chest up anew. It runs on opening, once a second and on messages about chests
 * or resources. confirm checks the remaining speed-ups and the crystals before it asks the
 * controller to end the wait.
 */
#include "app/game/bountyChestViews/BountyChestBoxPreView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/bountyChestRead.h"
#include "app/common/read/competitionRead.h"
#include "app/common/read/taskRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/game/bountyChestViews/BountyChestRewardListView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/BountyChestCtrl.h"
#include "engine/layout/Container.h"
#include "engine/widget/ProgressBar.h"
#include "server/TaskEnum.h"

namespace game {

const Screen<BountyChestBoxPreView> bountyChestBoxPreViewScreen{"BountyChestBoxPreView"};

BountyChestBoxPreView::BountyChestBoxPreView(Node &layout) : touchPanel(layout)
{
	ZadaDChangeTextToHtml(child<Label>("labDesc"));
	child<Button>("btnConfirm")->setClickCallback([this] { confirm(); });
	child<Button>("btnCancel")->setClickCallback([this] { closePanel(); });
	// The chest is looked up at the tap, as the place may hold another one by then or none.
	child<Button>("btnPools")->setClickCallback([this] {
		if (auto chest = ctrl<BountyChestCtrl>().getChestInfoByIndex(index_))
			gUIMgr->showBox<BountyChestRewardListView>({chest->chestID});
	});
	child<Button>("btnJoin")->setClickCallback([] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE); });
	// The tick keeps the countdown moving and switches the panel over when the wait ends, without
	// needing a message.
	node.schedule([this](double) { refresh(); }, 1);
}

void BountyChestBoxPreView::onInit(const Args &args)
{
	// Must be set before refresh, which finds the chest by it.
	index_ = args.index;
	refresh();
}

void BountyChestBoxPreView::onMessageListener()
{
	for (const char *changed : {"MESSAGE_BOUNTYCHEST_DATA", "MESSAGE_BOUNTYCHEST_DATAUPDATE", "MESSAGE_RESOURCE_CHANGE_SYNC"})
		listen(changed, [this] { refresh(); });
	// Once the player is in an alliance, the panel with its invitation to join has served its
	// purpose.
	listen("MESSAGE_ALLIANCE_CREATEORJOIN_SUCCEED", [this] { closePanel(); });
}

void BountyChestBoxPreView::refresh()
{
	auto &chests = ctrl<BountyChestCtrl>();
	auto chest = chests.getChestInfoByIndex(index_);
	// With no chest at the place, the panel stays as last drawn.
	if (!chest)
		return;
	Value row = bountyChestRead::getTaskCfg(chest->chestID);
	bool isAsleep = chests.getItemState(index_) == BountyChestCtrl::ItemState::Freeze; // then its rest doesn't matter
	// Seconds until the chest is there. 0 for a sleeping one makes the checks below show its state
	// instead of the speed-up.
	int64_t left = isAsleep ? 0 : chest->cooldownTimestamp - ctrl<TimeCtrl>().getServerTime();
	int most = bountyChestRead::getFefreshTime();
	setLocalString(child<Label>("txtTitle"), i18nt(row["boxTitle"]));
	resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(bountyChestRead::getReward(chest->chestID)),
										  .parent = child("nodeItems"),
										  .scale = 0.8});
	int taskID = row["taskID"].toInt();
	// Progress may run past the aim: 12 of 10 is shown as 10 of 10, and the bar stops at 100
	// percent.
	int64_t aim = taskRead::getAim(taskID), done = std::min(chest->progress, aim);
	setLocalString(child<Label>("labTask"), taskRead::getDesc(taskID));
	setLocalString(child<Label>("numProgressTask"), i18nt(140032, {{"num1", done}, {"num2", aim}}));
	child<ProgressBar>("progressBarTask")->setPercent(100 * double(done) / double(aim));
	setLocalString(child<Label>("labDesc"), describe(*chest, isAsleep));
	// Exactly one of columnState and nodeSpeedUp shows: the first at left <= 0, the second while
	// time remains.
	child("columnState")->setVisible(left <= 0);
	child("btnJoin")->setVisible(isAsleep && !ctrl<AllianceCtrl>().isJoinAlliance());
	forceDoLayout(*child("columnState"));
	child("btnPools")->setVisible(bool(row["lucky"]));
	child("nodeSpeedUp")->setVisible(left > 0);
	setLocalString(child<Label>("labTime"), i18nt(725003, {{"time", ZadaDGetRemainTimeString(double(left))}}));
	// What remains, not what was used: with 2 of 5 speed-ups spent it reads 3 and 5.
	setLocalString(child<Label>("labTimes"), i18nt(725005, {{"num1", most - chests.getRefreshTimes()}, {"num2", most}}));
	int64_t cost = chests.getQuickCost(index_);
	child<Label>("lab_moreCostNum")->setString(groupThousands(cost));
	bool isEnough = ctrl<InsufficientTipsCtrl>().checkCount(InsufficientTipsCtrl::TIPS_ID::CRYSTAL, cost);
	// A price the player can't pay turns reddish. The resource message above redraws it when
	// crystals come in.
	child<Label>("lab_moreCostNum")->setTextColor(isEnough ? Color{255, 255, 255} : Color{255, 120, 100});
}

// The first fitting reason wins: asleep, then complete, and then a hint by the task's type on how
// to get on.
Value BountyChestBoxPreView::describe(const BountyChestCtrl::BountyChestInfo &chest, bool isAsleep)
{
	// This time comes from the controller, not from the chest, whose own cooldown is another one.
	// When it has run out, a sleeping chest gets the text without a time.
	int64_t sleeps = ctrl<BountyChestCtrl>().getCooldownTimestamp() - ctrl<TimeCtrl>().getServerTime();
	if (isAsleep)
		return sleeps > 0 ? i18nt(725007, {{"time", ZadaDGetRemainTimeString(double(sleeps))}}) : i18nt(725012);
	if (chest.state == BountyChestEnun::COMPLETE)
		return i18nt(725015);
	switch (bountyChestRead::getTaskCfg(chest.chestID)["type"].toInt()) {
	case bountyChestRead::competition: {
		int rankID = ctrl<competitionCtrl>().getCurRankId();
		// The rank's icon is set into the text itself: the table describes the picture, and its
		// key simgVisit names the spot for it.
		Value icon = Value::table(
			{{"img", "#" + competitionRead::rank_getRankIcon(rankID)}, {"width", 30}, {"height", 30}, {"offsety", 2}});
		return i18nt_rich_html(725013, Value::table({{"rank", competitionRead::rank_getRankName(rankID)}}),
							   Value::table({{"simgVisit", icon}}));
	}
	case bountyChestRead::chapter: return i18nt(725014);
	default: return i18nt(725010);
	}
}

// Spends crystals to end the wait. A refusal leaves the panel open; it closes as soon as the
// request is sent, without waiting for the answer.
void BountyChestBoxPreView::confirm()
{
	using Tips = InsufficientTipsCtrl::TIPS_ID;
	auto &chests = ctrl<BountyChestCtrl>();
	auto &shortage = ctrl<InsufficientTipsCtrl>();
	int64_t cost = chests.getQuickCost(index_);
	// The limit is tested before the crystals, so nobody is led to get more of them for a speed-up
	// that isn't to be had.
	if (chests.getRefreshTimes() >= bountyChestRead::getFefreshTime())
		return ZadaDShowMsgTip(i18nt(725022));
	if (!shortage.checkCount(Tips::CRYSTAL, cost))
		return shortage.showInsufficientTips({.nTipsID = Tips::CRYSTAL, .minCost = cost});
	chests.reqQuickCooldown(index_);
	closePanel();
}

} // namespace game
