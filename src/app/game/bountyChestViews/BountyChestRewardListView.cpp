/*
 * Builds one row per pool from a model node in the layout, with the pool's texts and a grid of its
 * rewards. The arguments are kept at opening, because the two data messages rebuild the whole
 * column from them later. The pools come from the configuration that was handed in, or else from
 * the chest's.
 */
#include "app/game/bountyChestViews/BountyChestRewardListView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/bountyChestRead.h"
#include "app/common/ui/scrollColumn.h"
#include "app/game/commonView/items/resItemFactory.h"

namespace game {

const Screen<BountyChestRewardListView> bountyChestRewardListViewScreen{"BountyChestRewardListView"};

void bountyChestRewardListItem::init(const Pool &pool)
{
	setLocalString(child<Label>("labTitle"), i18nt(pool.poolsName));
	setLocalString(child<Label>("labDesc"), i18nt(pool.poolsDesc));
	resItemFactory::createItemsWithParam(
		{.resCfgs = resItemFactory::thingsOf(pool.poolsReward), .parent = child("gridReward"), .scale = 0.8});
}

void BountyChestRewardListView::onInit(const Args &args)
{
	shown_ = args;
	fill();
}

void BountyChestRewardListView::onMessageListener()
{
	for (const char *changed : {"MESSAGE_BOUNTYCHEST_DATA", "MESSAGE_BOUNTYCHEST_BATTLESTAGE_DATAUP"})
		listen(changed, [this] { fill(); }); // some hold more with the owner's rank, or with the lands he has freed
}

void BountyChestRewardListView::fill()
{
	Value cfg = shown_.cfg ? shown_.cfg : bountyChestRead::getRewardCfg(shown_.chestID);
	Ref<Container> column = child<Container>("columnPools");
	Ref<Node> model = child("nodeChest");
	column->removeAllChildren();
	// Pools count from 1: with pools = 2, entries 1 and 2 of the three parallel lists make two
	// rows.
	for (int i = 1; i <= cfg["pools"].toInt(); i++) {
		Ref<Node> pool = model->clone();
		// From the second fill on the model is hidden already, so a clone has to be shown
		// explicitly.
		pool->setVisible(true);
		column->addChild(pool);
		pool->as<bountyChestRewardListItem>()->init({cfg["poolsName"].at(i), cfg["poolsDesc"].at(i), cfg["poolsReward"].at(i)});
	}
	model->setVisible(false);
	auto scroll = child<ScrollView>("scrollView");
	UIUtil::fitColumn(*scroll, *column);
	scroll->jumpToTop();
}

} // namespace game
