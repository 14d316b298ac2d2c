#include "app/game/GrowthFundViews/GrowthFundMainView.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/constdef/HintDef.h"
#include "app/game/MultipleTaskViews/TaskRow.h"
#include "app/game/commonView/commonAutoScrollList.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/GrowthFundCtrl.h"
#include "server/ServerEnum.h"

namespace game {

const Screen<GrowthFundMainView> guide{"GrowthFundGuide", "GrowthFundMainView"};
const Screen<GrowthFundMainView> screen{"GrowthFundMainView"};

static Value classRow(int mainId)
{
	return gConfig->getServerConfig("growth_fund_class", mainId, true);
}

namespace {

class GoalItem : public TaskRow {
public:
	using Record = GrowthFundCtrl::Goal;
	using TaskRow::TaskRow;
	void init(const Record &goal, int)
	{
		constexpr double taken = 110, full = 255;
		auto &funds = ctrl<GrowthFundCtrl>();
		goal_ = goal;
		bool isFreeOver = funds.getFreeItemIsReceived(goal.mainId, goal.id),
			 isPayOver = funds.getPayItemIsReceived(goal.mainId, goal.id);
		bool isOver = isPayOver && isFreeOver;
		show({.title = i18nt(classRow(goal.mainId)["goal"], {{"num", goal.aim}}),
			  .reward = goal.free,
			  .progress = std::min(goal.aim, funds.getProgress(goal.mainId)),
			  .aim = goal.aim,
			  .state = funds.canReceive(goal) ? QuestStateEnum::COMPLETE
					   : isOver               ? QuestStateEnum::REWARDED
											  : QuestStateEnum::PROGRESS});
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(goal.pay), .parent = child("rowPay"), .scale = 0.6});
		child("rowReward")->setOpacity(isFreeOver ? taken : full);
		child("rowPay")->setOpacity(isPayOver ? taken : full);
		child("iconPayLock")->setVisible(!funds.isSubUnlock(goal.mainId));
	}

private:
	void onReceive() override { ctrl<GrowthFundCtrl>().reqGetGrowthFundReward(goal_.mainId, goal_.id); }
	GrowthFundCtrl::Goal goal_;
};

} // namespace

GrowthFundMainView::GrowthFundMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(981033));
	setTopBarResType({ResourceIDEnum::CRYSTAL});
	child<Button>("btnBuy")->setClickCallback([this] { ctrl<GrowthFundCtrl>().buy(curMainID_); });
	child<Button>("btnOneComplete")->setClickCallback([this] { ctrl<GrowthFundCtrl>().reqGetAllGrowthFundReward(curMainID_); });
}

void GrowthFundMainView::onInit(const Args &)
{
	buildTabs();
}

void GrowthFundMainView::onMessageListener()
{
	listen("MESSAGE_GROWTH_FUND_DATA_SYNC", [this] { refresh(); });
	listen("MESSAGE_GROWTH_FUND_DATA_UPDATE", [this] { refresh(); });
	listen("MESSAGE_GROWTH_FUND_GET_REWARD", [this](const Value &message) {
		gameUtil::commonShowReward({.rewards = message["reward"]});
		refresh();
	});
}

void GrowthFundMainView::buildTabs()
{
	std::vector<commonTagNode::Tag> tags;
	for (const auto &fund : ctrl<GrowthFundCtrl>().getFundList())
		tags.push_back({fund.mainId, i18nt(classRow(fund.mainId)["classMainName"]), gHintType::GROWTHFUND_TAB, fund.mainId});
	if (tags.empty())
		return;
	bar_ = child("nodeTagParent")->as<commonTagNode>();
	bar_->initTagData({.tagList = tags,
					   .tagCallBack =
						   [this](const Value &mainId) {
							   curMainID_ = mainId.toInt();
							   refresh();
						   },
					   .iconWidth = 170,
					   .isAdaptWidth = false,
					   .isCenter = true});
	bar_->changeCurrentTag(tags.front().signTag);
}

void GrowthFundMainView::refresh()
{
	auto &funds = ctrl<GrowthFundCtrl>();
	if (!curMainID_)
		return;
	Value row = classRow(curMainID_), gift = gConfig->getServerConfig("gift_config_new", row["giftConfigNewID"], true);
	setLocalString(child<Label>("labBuyTips"), i18nt(row["buyTips"]));
	setLocalString(child<Label>("labProgress"), i18nt(849500, {{"num", funds.getProgress(curMainID_)}}));
	child<Button>("btnBuy")->setTitleText(gift["price"].toText());
	child("btnBuy")->setVisible(!funds.isSubUnlock(curMainID_));
	child("labBought")->setVisible(funds.isSubUnlock(curMainID_));
	child("btnOneComplete")->setVisible(funds.getWaitingCount(curMainID_) > 0);
	auto scroll = child<ScrollView>("rewardScrollView");
	scroll->as<commonAutoScrollList>()->updateScrollView(
		cellsOf<GoalItem>(child("nodeGoal"), funds.getGoals(curMainID_),
						  [scroll](GoalItem &item, const auto &, int) { item.setScroll(scroll); }),
		{.paddingTop = 10, .paddingBottom = 10});
}

} // namespace game
