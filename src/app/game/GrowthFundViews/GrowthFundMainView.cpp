/*
 * Shows the goals of the fund whose tab is chosen, and claims their rewards. A tab sets
 * curMainID_, and refresh() then reads that fund anew from GrowthFundCtrl and fills header,
 * buttons and goal list. Claims go out through claimReward(), from one goal or for the whole fund;
 * nothing changes on the screen until a message answers, which leads back to refresh(). While
 * curMainID_ is 0 there are no tabs, and refresh() does nothing.
 */
#include "app/game/GrowthFundViews/GrowthFundMainView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/game/GrowthFundViews/GrowthFundReward.h"
#include "app/game/GrowthFundViews/fund.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/figures/KingAppearChoose.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/TaskRow.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "engine/draw/Sprite.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"

namespace game {

const Screen<GrowthFundMainView> growthFundMainViewScreen{"GrowthFundMainView"};

namespace {

// Claims a goal, or all of a fund (id 0). Who has a dress to choose chooses first; who doesn't, claims nothing.
void claimReward(int mainId, int id, const GrowthFundCtrl::Goal *choice)
{
	auto &funds = ctrl<GrowthFundCtrl>();
	// choice is used only during this call; the callback keeps just the two ids, so the caller's
	// goal may be gone when the player has chosen.
	if (choice)
		gUIMgr->showBox<KingAppearChoose>(
			{.lookIDs = choice->lookIDs, .chooseCallback = {funds, [mainId, id](int chosen) {
																ctrl<GrowthFundCtrl>().reqGetGrowthFundReward(mainId, id, chosen);
															}}});
	else
		funds.reqGetGrowthFundReward(mainId, id);
}

// A goal. When its free reward has been taken and the fund would bring more, a button leads to the fund. It stands where the
// bar was: a finger that has claimed and taps on buys nothing.
class GrowthFundMainItem : public TaskRow {
public:
	using Record = GrowthFundCtrl::Goal;
	using TaskRow::TaskRow;
	void init(const Record &goal, int)
	{
		auto &funds = ctrl<GrowthFundCtrl>();
		goal_ = goal;
		// The free and the paid reward are taken separately, so each row gets its own mark below.
		bool isFreeOver = funds.getFreeItemIsReceived(goal.mainId, goal.id),
			 isPayOver = funds.getPayItemIsReceived(goal.mainId, goal.id);
		bool isReached = goal.aim <= funds.getProgress(goal.mainId), isWaiting = funds.canReceive(goal);
		// Example: aim 30, progress 45, free reward taken, fund on offer but not bought. The goal
		// is reached and nothing waits, so goesOn is true and btnGo replaces the bar. Once the
		// fund is bought the paid reward can wait, and the goal is claimable again.
		bool goesOn = isReached && !isWaiting && funds.hasGift(goal.mainId) && !funds.isSubUnlock(goal.mainId);
		// Progress is cut at the aim, so 45 of 30 shows as 30 of 30. REWARDED here means reached
		// with nothing to claim now; the paid reward may still be locked.
		show({.title = i18nt(growthFund::classRow(goal.mainId)["goal"], {{"num", goal.aim}}),
			  .reward = goal.free,
			  .progress = std::min(goal.aim, funds.getProgress(goal.mainId)),
			  .aim = goal.aim,
			  .state = isWaiting   ? QuestStateEnum::COMPLETE
					   : isReached ? QuestStateEnum::REWARDED
								   : QuestStateEnum::PROGRESS});
		btnGo->setVisible(goesOn);
		// At most one of btnGo, iconDone and labUnreached is visible; a goal with something to
		// claim shows none of them.
		child("iconDone")->setVisible(isReached && !isWaiting && !goesOn);
		for (const char *bar : {"progressBarTask", "numProgressTask"})
			child(bar)->setVisible(!goesOn);
		child("labUnreached")->setVisible(!isReached);
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(funds.getPayReward(goal)), .parent = child("rowPay"), .scale = 0.6});
		// Once the paid reward is taken the list of looks is empty, which makes showChoice() drop
		// the icon from the cell.
		for (const Ref<Node> &cell : child("rowPay")->getChildren())
			growthFund::showChoice(*cell->as<CommonItemBase>(), isPayOver ? std::vector<int64_t>() : goal.lookIDs);
		bool isBought = funds.isSubUnlock(goal.mainId);
		// The free reward belongs to everybody, the paid one only to the buyer.
		mark("rowReward", isReached, isFreeOver, true);
		mark("rowPay", isReached, isPayOver, isBought);
		// A goal without a paid reward has nothing to lock.
		child("iconPayLock")->setVisible(!isBought && !funds.getPayReward(goal).empty());
	}
	int id() const { return goal_.id; }

private:
	void mark(const char *row, bool isReached, bool isTaken, bool isHis)
	{
		using resItemFactory::Mark;
		constexpr double later = 190, full = 255;
		// Taken wins over glowing. A paid row that is reached but not bought gets no mark, yet
		// full opacity, so it looks within reach and not claimable.
		resItemFactory::markItems(*child(row), isTaken ? Mark::taken : isReached && isHis ? Mark::glows : Mark::none);
		// Without the cascade the row's opacity wouldn't reach the items in it.
		child(row)->setCascadeOpacityEnabledEx(true);
		child(row)->setOpacity(isReached ? full : later);
	}
	void onReceive() override
	{
		resetBtnReceive(); // the player may close the choice
		// Only a goal with a look still to choose is passed as choice; otherwise the claim goes
		// out at once.
		claimReward(goal_.mainId, goal_.id, ctrl<GrowthFundCtrl>().getIsNeedChooseSex(goal_) ? &goal_ : nullptr);
	}
	void onGo(int) override { gUIMgr->showBox<GrowthFundReward>({goal_.mainId}); }
	// A copy, so taps don't depend on the list that init() was given.
	GrowthFundCtrl::Goal goal_;
};

} // namespace

GrowthFundMainView::GrowthFundMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(981033));
	setTopBarResType({ResourceIDEnum::CRYSTAL});
	child<Button>("btnBuy")->setClickCallback([this] { gUIMgr->showBox<GrowthFundReward>({curMainID_}); });
	child<Button>("btnOneComplete")->setClickCallback([this] { claimAll(); });
}

void GrowthFundMainView::onInit(const Args &)
{
	buildTabs();
}

void GrowthFundMainView::onMessageListener()
{
	listen("MESSAGE_GROWTH_FUND_DATA_SYNC", [this] {
		// 0 means that buildTabs() has found no fund so far, so the tabs are still to be made.
		if (curMainID_)
			refresh();
		else
			buildTabs(); // there was no fund before
	});
	listen("MESSAGE_GROWTH_FUND_DATA_UPDATE", [this] { refresh(); });
	for (const char *taken : {"MESSAGE_GROWTH_FUND_GET_REWARD", "MESSAGE_GROWTH_FUND_GET_ALL_REWARD"})
		listen(taken, [this](const Value &message) {
			gameUtil::commonShowReward({.rewards = message["reward"]});
			refresh();
			// Comes after refresh(), so that it scrolls the list as it stands after the claim.
			scrollToOpen();
		});
	listen("MESSAGE_ACTIVITY_PAYTOTAL_UPDATE_BTNPOINT", [this] { refresh(); });
}

void GrowthFundMainView::buildTabs()
{
	constexpr double tabWidth = 152;
	std::vector<commonTagNode::Tag> tags;
	for (const auto &fund : ctrl<GrowthFundCtrl>().getFundList())
		tags.push_back(
			{fund.mainId, i18nt(growthFund::classRow(fund.mainId)["classMainName"]), gHintType::GROWTHFUND_TAB, fund.mainId});
	// Leaves curMainID_ at 0; the next MESSAGE_GROWTH_FUND_DATA_SYNC tries again.
	if (tags.empty())
		return;
	bar_ = child("nodeTagParent")->as<commonTagNode>();
	bar_->initTagData({.tagList = tags,
					   .tagCallBack =
						   [this](const Value &mainId) {
							   // The only place that sets curMainID_. It must precede refresh()
							   // and scrollToOpen(), which both work on it.
							   curMainID_ = mainId.toInt();
							   native::logEvent(growthFund::classRow(curMainID_)["log"].toText());
							   refresh();
							   scrollToOpen();
						   },
					   .iconWidth = tabWidth,
					   .normalShift = -26, // names of two lines
					   .isAdaptWidth = false,
					   .isCenter = true});
	// Relies on the bar keeping its tab nodes in the order of tags: icon i goes to node i.
	for (size_t i = 0; i < tags.size(); i++) {
		constexpr double size = 44;
		auto icon = make<Sprite>(growthFund::classRow(tags[i].signTag.toInt())["classMainPic"].toText());
		icon->setContentSize({size, size});
		icon->setPosition(tabWidth / 2, 78); // it stands on the tab
		bar_->getNodeTagNormalList()[i]->addChild(icon);
	}
	// onInit() doesn't fill the screen itself; choosing the first tab does, through tagCallBack.
	bar_->changeCurrentTag(tags.front().signTag);
}

// How far he is; in the campaign that is "chapter - stage", of the first world: the second one has chapters 1 and 2, too.
static Value progressText(int mainId)
{
	auto &funds = ctrl<GrowthFundCtrl>();
	// The other funds count in plain numbers.
	if (mainId != GrowthFundCtrl::chapterFund)
		return funds.getProgress(mainId);
	// The loops don't stop at the first hit: the last finished stage in the order of chapters and
	// stages wins. If that is stage 5 of chapter 3 the text is "3 - 5"; with none finished section
	// stays 0, and the text is "0 - 0".
	int section = 0;
	for (int chapterID : mainChapterRead::getChaptersByWorld(1))
		for (int id : mainChapterRead::getSectionPrg(chapterID))
			if (ctrl<ChapterBattleCtrl>().isFinishSection(chapterID, id))
				section = id;
	int chapter = section ? mainChapterRead::getChapterNumber(mainSectionRead::getChapter(section)) : 0;
	return std::to_string(chapter) + " - " + std::to_string(section ? mainSectionRead::getNumber(section) : 0);
}

void GrowthFundMainView::refresh()
{
	auto &funds = ctrl<GrowthFundCtrl>();
	if (!curMainID_)
		return;
	Value row = growthFund::classRow(curMainID_);
	bool isOffered = funds.hasGift(curMainID_) && !funds.isSubUnlock(curMainID_);
	setLocalString(child<Label>("labBuyTips"), i18nt(row["buyTips"]));
	setLocalString(child<Label>("labProgress"), i18nt(849500, {{"num", progressText(curMainID_)}}));
	growthFund::showArt(*this, curMainID_);
	growthFund::showPrice(*this, curMainID_);
	child("btnBuy")->setVisible(isOffered);
	// showPrice() has just set nodeOldPrice by the discount alone, so this must come after it.
	if (!isOffered)
		child("nodeOldPrice")->setVisible(false);
	child("labBuyTips")->setVisible(isOffered);
	// Stays after the purchase as well, unlike the tips and the button.
	child("labPaid")->setVisible(funds.hasGift(curMainID_));
	child("labBought")->setVisible(funds.isSubUnlock(curMainID_));
	UIUtil::updateTotalPayPoint(*child("btnBuy"), row["giftConfigNewID"].toWhole());
	showClaimAll();
	constexpr double footer = 96; // room for what lies over the last goals
	// The row needs the scroll view to tell taps from drags, so each cell gets it when it is made.
	auto scroll = child<ScrollView>("rewardScrollView");
	scroll->as<commonAutoScrollList>()->updateScrollView(
		cellsOf<GrowthFundMainItem>(child("nodeGoal"), funds.getGoals(curMainID_),
									[scroll](GrowthFundMainItem &item, const auto &, int) { item.setScroll(scroll); }),
		{.paddingTop = 10, .paddingBottom = funds.isSubUnlock(curMainID_) ? footer : 10});
}

// Who has bought the fund claims all at once. A gray button tells that more will come, a line that this was all.
void GrowthFundMainView::showClaimAll()
{
	auto &funds = ctrl<GrowthFundCtrl>();
	auto goals = funds.getGoals(curMainID_);
	bool isBought = funds.isSubUnlock(curMainID_), isWaiting = funds.getWaitingCount(curMainID_) > 0;
	bool isAll = std::all_of(goals.begin(), goals.end(), [&](auto &goal) { return goal.aim <= funds.getProgress(curMainID_); });
	// For a buyer exactly one of btnOneComplete and nodeAllOver is visible, which is why refresh()
	// adds the footer whenever the fund is bought. Example: aims 10, 20, 30 and progress 20 with
	// all claimed so far give a gray button; at progress 30 with all claimed, the line.
	child("btnOneComplete")->setVisible(isBought && (isWaiting || !isAll));
	child<Button>("btnOneComplete")->setEnabled(isWaiting);
	child("nodeAllOver")->setVisible(isBought && !isWaiting && isAll);
}

void GrowthFundMainView::claimAll()
{
	auto goals = ctrl<GrowthFundCtrl>().getGoals(curMainID_);
	// The first goal that needs a choice supplies the looks, and the chosen one goes along with
	// the claim for the whole fund.
	auto choice =
		std::find_if(goals.begin(), goals.end(), [](auto &goal) { return ctrl<GrowthFundCtrl>().getIsNeedChooseSex(goal); });
	// The pointer leads into the local goals, which outlive the call.
	claimReward(curMainID_, 0, choice == goals.end() ? nullptr : &*choice);
}

// To the first goal with something to claim, else to the last that has been reached.
void GrowthFundMainView::scrollToOpen()
{
	constexpr double seconds = 0.5;
	auto &funds = ctrl<GrowthFundCtrl>();
	// Positions count from 1, so a target of 0 means that no goal is reached. With aims 10, 20,
	// 30, 40 and progress 30, target climbs to 3; if goal 2 has something to claim, it stops at 2.
	int target = 0, position = 0;
	bool isFound = false;
	for (const auto &goal : funds.getGoals(curMainID_)) {
		position++;
		if (!isFound && goal.aim <= funds.getProgress(curMainID_))
			target = position;
		// Set after target, so the goal that is found still becomes the target itself, and later
		// ones don't.
		isFound = isFound || funds.canReceive(goal);
	}
	auto scroll = child<ScrollView>("rewardScrollView");
	if (target)
		scroll->as<commonAutoScrollList>()->scrollIndexToContent(target, seconds);
	else
		scroll->jumpToTop();
}

} // namespace game
