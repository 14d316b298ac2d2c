/*
 * Shows the battle pass of the running event: the points towards the next target, the rewards of
 * each target on three tracks, and the buttons that buy a track or collect everything. onInit
 * fixes event_ first, and everything after it reads the pass through that number. Taps only send
 * requests to the controller; the rows are drawn anew by refresh when one of the hint's messages
 * arrives. A repeating timer shows the time left and closes the screen at the end.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/seasonBattlePassRead.h"
#include "app/common/read/tradeRead.h"
#include "app/game/PathProsperityView/waitLock.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattlePassCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

using GiftType = ActivityBattlePassCtrl::GiftType;

// Its button's red dot. No screen of the usual ones has it, so it stands here and not among the hint types.
constexpr int waits = 13901;
// The result is 1 or 0, not a count of rewards. The view listens to the same messages through
// getMessages, so a change to this list also changes when the screen refreshes.
const Hint waiting{waits,
				   [](const Value &) {
					   auto &passes = ctrl<ActivityBattlePassCtrl>();
					   auto event = passes.getCurActivityID();
					   return int(event && passes.getHasRewardIndex(*event));
				   },
				   {"MESSAGE_BATTLEPASS_DATA_SYNC", "MESSAGE_BATTLEPASS_POINT_UPDATE", "MESSAGE_BATTLEPASS_GOOD_BUY_SYNC",
					"MESSAGE_BATTLEPASS_GET_SINGLE_REWARD", "MESSAGE_BATTLEPASS_GET_ALL_REWARD"}};

// A track without a button is not for sale; its bought and name are null as well, so loops must
// test button before they look up any of the three.
struct RewardRow {
	int type;
	const char *reward; // its column of a target
	const char *row, *button, *bought, *name;
	// Without a store, a track that has not been paid for is left out, since it could not be
	// bought.
	bool isThere(int event) const { return ctrl<ActivityBattlePassCtrl>().isGiftPayByType(event, type) || hasStore(); }
};
constexpr RewardRow tracks[]{{GiftType::FREE, "reward1", "rowFree", nullptr, nullptr, nullptr},
							 {GiftType::JUNIOR, "reward2", "rowJunior", "btnJunior", "labJunior", "labJuniorName"},
							 {GiftType::SENIOR, "reward3", "rowSenior", "btnSenior", "labSenior", "labSeniorName"}};

// A target, and what it brings on each track. What waits is taken by a tap.
class TargetRow : public View {
public:
	using Record = Value;
	using View::View;
	// Works out the state of each track from the points, the purchase and what has been taken.
	// With 120 points and an aim of 100, an unbought senior track is reached but not open, so it
	// gets a lock and no glow.
	void show(int event, const Value &target, const Ref<ScrollView> &list)
	{
		auto &passes = ctrl<ActivityBattlePassCtrl>();
		auto pass = passes.getBattlePassData(event);
		int id = target["ID"].toInt();
		// Points equal to the aim are enough. Without pass data nothing counts as reached.
		bool isReached = pass && target["pointAim"].toWhole() <= pass->points;
		child<Label>("labAim")->setString(groupThousands(target["pointAim"].toWhole()));
		for (const RewardRow &track : tracks) {
			bool isTaken = passes.isTargetReceived(event, track.type, id), isOpen = passes.isGiftPayByType(event, track.type);
			// A target with no reward on this track must not count as waiting, as there is nothing
			// to take.
			bool isWaiting = isReached && isOpen && !isTaken && !target[track.reward].empty();
			Ref<Node> row = child(track.row);
			row->setVisible(track.isThere(event));
			// The cells have to be made first: the loops below walk the children of the row to
			// give them taps, marks and locks.
			resItemFactory::createItemsWithParam(
				{.resCfgs = resItemFactory::thingsOf(target[track.reward]), .parent = row, .scale = 0.7, .scrollView = list});
			// Cells that are not items are passed over. The handler keeps copies of event and id,
			// because it runs long after show has returned. Its request names the target and the
			// event but no track.
			for (const Ref<Node> &cell : row->getChildren())
				if (auto item = cell->has<CommonItemBase>(); item && isWaiting)
					item->setCustomTouchHandler(
						[event, id](const ItemInfo &) { ctrl<ActivityBattlePassCtrl>().requestGetBattlePassReward(id, event); });
			resItemFactory::markItems(*row, isTaken     ? resItemFactory::Mark::taken
											: isWaiting ? resItemFactory::Mark::glows
														: resItemFactory::Mark::none);
			for (const Ref<Node> &cell : row->getChildren())
				showWaitLock(*cell, !isReached || !isOpen);
		}
	}
};

// The pass of the event that is on: deeds bring points, points reach targets.
class ActivityBattlePassView : public topBarPanel {
public:
	explicit ActivityBattlePassView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(848201));
		setTopBarResType({ResourceIDEnum::CRYSTAL});
		child<Button>("btnAll")->setClickCallback(
			[this] { ctrl<ActivityBattlePassCtrl>().requestGetBattlePassAllReward(event_); });
		// goodsOf is called at the tap and not here, since event_ is still 0 until onInit.
		for (const RewardRow &track : tracks)
			if (track.button)
				child<Button>(track.button)->setClickCallback([this, track] {
					ctrl<ActivityBattlePassCtrl>().requestBuyBattlePassGift(goodsOf(track.type), event_);
				});
		node.schedule([this](double) { showTime(); }, 1);
	}
	void onInit()
	{
		// 0 stands for no running event.
		event_ = ctrl<ActivityBattlePassCtrl>().getCurActivityID().value_or(0);
		refresh();
		// This comes after refresh, which fills the list that is to be scrolled. An index of 0,
		// before the first target is reached, is raised to 1, the first row.
		child<ScrollView>("scrollTargets")
			->as<commonAutoScrollList>()
			->scrollIndexToContent(std::max(1, ctrl<ActivityBattlePassCtrl>().getCurTargetIndex(event_)), 0.5);
	}

private:
	void onMessageListener() override
	{
		// When the pass data is gone, there is nothing left to draw and the screen closes.
		for (const char *changed : ctrl<HintCtrl>().getMessages(waits))
			listen(changed, [this] { ctrl<ActivityBattlePassCtrl>().getBattlePassData(event_) ? refresh() : closePanel(); });
	}
	void onRestore() override { refresh(); }

	int64_t goodsOf(int giftType) const
	{
		// The goods depend on the season class of the pass as well as on the track, so without a
		// pass there is no ID and the result is 0.
		auto pass = ctrl<ActivityBattlePassCtrl>().getBattlePassData(event_);
		return pass ? seasonBattlePassRead::getGiftID(pass->seasonClass, giftType) : 0;
	}

	void refresh()
	{
		auto &passes = ctrl<ActivityBattlePassCtrl>();
		auto pass = passes.getBattlePassData(event_);
		if (!pass)
			return;
		Value targets = seasonBattlePassRead::getTargetCfgs(pass->seasonClass);
		// The target after the current one, held at the last: of 10 targets, index 3 gives the 4th
		// and index 10 stays at the 10th.
		const Value &next = targets.at(std::min(passes.getCurTargetIndex(event_) + 1, int(targets.size())));
		int64_t aim = next["pointAim"].toWhole();
		// After the last target the points can exceed the aim, so both texts and bar are capped:
		// 450 points with an aim of 400 read 400 of 400 and fill the bar to 100.
		setLocalString(child<Label>("labPoints"), i18nt(140032, {{"num1", std::min(pass->points, aim)}, {"num2", aim}}));
		child<ProgressBar>("progressBar")->setPercent(100 * double(std::min(pass->points, aim)) / double(aim));
		for (const RewardRow &track : tracks) {
			if (!track.button)
				continue;
			Value gift = tradeRead::getGiftCfg(goodsOf(track.type));
			bool isBought = passes.isGiftPayByType(event_, track.type);
			child(track.name)->setVisible(track.isThere(event_));
			// Button and bought label exclude each other. An unbought track without a store shows
			// neither, nor its name.
			child(track.button)->setVisible(!isBought && track.isThere(event_));
			child(track.bought)->setVisible(isBought);
			child<Button>(track.button)
				->setTitleText(gGameSDK->getProductPricrInfo(gift["paymentID"].toWhole(), gift["price"].toText()).text);
		}
		child("btnAll")->setVisible(bool(passes.getHasRewardIndex(event_)));
		auto scroll = child<ScrollView>("scrollTargets");
		std::vector<Value> rows;
		for (const Value &target : targets.items())
			rows.push_back(target);
		// scroll is captured by value so that the reference is still there whenever a cell is
		// filled.
		FillCell<TargetRow> fill = [this, scroll](TargetRow &row, const Value &target, int) { row.show(event_, target, scroll); };
		scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<TargetRow>(child("nodeTarget"), rows, fill),
															 {.paddingBottom = 90});
		// Sets the time at once, rather than leaving the label as it was until the next tick.
		showTime();
	}

	void showTime()
	{
		// A missing pass counts as no time left and closes the screen too. The end is measured
		// against server time, so the clock of the device does not matter: an end at 1000 leaves
		// 60 at 940 and closes at 1000.
		auto pass = ctrl<ActivityBattlePassCtrl>().getBattlePassData(event_);
		int64_t left = pass ? pass->endTime - ctrl<TimeCtrl>().getServerTime() : 0;
		if (left <= 0)
			return closePanel();
		setLocalString(child<Label>("labTime"), i18nt("pass_ends", {{"time", ZadaDGetRemainTimeString(double(left))}}));
	}

	int event_ = 0;
};

const Screen<ActivityBattlePassView> activityBattlePassViewScreen{"ActivityBattlePassView"};

} // namespace

} // namespace game
