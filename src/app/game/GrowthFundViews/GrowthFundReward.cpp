/*
 * Presents one fund's purchase: price, discount and the rewards split by the player's progress.
 * onInit() fills everything once from the config and GrowthFundCtrl. A tap on btnBuy only starts
 * the purchase; messages then show or remove the loading overlay, and the delivery closes the box.
 */
#include "app/game/GrowthFundViews/GrowthFundReward.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/tradeRead.h"
#include "app/common/ui/overlays.h"
#include "app/common/ui/scrollColumn.h"
#include "app/game/GrowthFundViews/fund.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/GrowthFundCtrl.h"
#include "engine/draw/Sprite.h"

namespace game {

const Screen<GrowthFundReward> growthFundRewardScreen{"GrowthFundReward"};

GrowthFundReward::GrowthFundReward(Node &layout) : touchPanel(layout)
{
	child<Button>("btnBuy")->setClickCallback([this] { ctrl<GrowthFundCtrl>().buy(mainId_); });
}

void GrowthFundReward::onInit(const Args &args)
{
	mainId_ = args.mainId;
	Value row = growthFund::classRow(mainId_);
	setLocalString(child<Label>("txtTitle"), i18nt(row["classMainName"]));
	setLocalString(child<Label>("labBuyTips"), i18nt(row["buyTips"]));
	growthFund::showArt(*this, mainId_);
	growthFund::showPrice(*this, mainId_);
	// Taken as ready text from the gift's config; without one the whole badge is hidden.
	Value discount = tradeRead::getGiftCfg(row["giftConfigNewID"].toWhole())["discount"];
	child("nodeDiscount")->setVisible(!discount.toText().empty());
	child<Label>("labDiscount")->setString(discount.toText());
	UIUtil::updateTotalPayPoint(*child("btnBuy"), row["giftConfigNewID"].toWhole());
	showRewards();
	ctrl<DiamondCtrl>().postGiftUIOpen(row["giftConfigNewID"].toWhole());
}

void GrowthFundReward::onMessageListener()
{
	// Only a state with isLoad set puts up the overlay; the others leave it as it is.
	listen("MESSAGE_TRADE_DIAMOND_PAY_STATE", [this](const Value &message) {
		if (message["isLoad"].toBool())
			ZadaDShowCustomizedLoading(*child("nodeLoading"), {.isHideColor = true});
	});
	// A result other than 0 takes the overlay away, so the player can try again. With 0 it stays
	// until the delivery closes the box.
	listen("MESSAGE_TRADE_SDK_PURCHASE_RESULT", [this](const Value &message) {
		if (message["purchaseState"] != 0) // else the fund is on its way
			ZadaDCloseCustomizedLoading(*child("nodeLoading"));
	});
	listen("MESSAGE_GROWTH_FUND_GOOD_DELIVER", [this] { closePanel(); });
	listen("MESSAGE_ACTIVITY_PAYTOTAL_UPDATE_BTNPOINT",
		   [this] { UIUtil::updateTotalPayPoint(*child("btnBuy"), growthFund::classRow(mainId_)["giftConfigNewID"].toWhole()); });
}

void GrowthFundReward::showRewards()
{
	struct Entry {
		ItemInfo thing;
		std::vector<int64_t> lookIDs;
	};
	std::vector<Entry> now, later;
	int64_t goodsID = growthFund::classRow(mainId_)["giftConfigNewID"].toWhole(),
			progress = ctrl<GrowthFundCtrl>().getProgress(mainId_);
	// What the gift itself contains needs no goal, so it stands first in now. It carries no looks,
	// so its cells get no choice icon.
	for (const Value &thing : tradeRead::getGiftCfg(goodsID)["content"].items())
		now.push_back({ItemInfo::from(thing), {}});
	// With progress 25 and aims 10, 20, 30 the things of the first two goals go to now, the
	// third's to later. An aim equal to the progress counts as reached. Each thing carries its
	// goal's looks.
	for (const auto &goal : ctrl<GrowthFundCtrl>().getGoals(mainId_))
		for (const Value &thing : goal.pay.items())
			(goal.aim <= progress ? now : later).push_back({ItemInfo::from(thing), goal.lookIDs});
	auto scroll = child<ScrollView>("scrollReward");
	auto fill = [&](const char *title, const char *grid, const std::vector<Entry> &entries) {
		// A title goes together with its grid, so a player who has reached every goal sees no
		// empty heading for later.
		child(title)->setVisible(!entries.empty());
		child(grid)->setVisible(!entries.empty());
		for (const Entry &entry : entries) {
			auto cell = CommonItemBase::create();
			child(grid)->addChild(Ref<Node>(&cell->node));
			cell->refreshData({.tItemInfo = entry.thing, .nodeScroll = scroll});
			growthFund::showChoice(*cell, entry.lookIDs);
		}
	};
	// fill() only adds cells, so the grids are emptied first.
	child("gridNow")->removeAllChildren();
	child("gridLater")->removeAllChildren();
	fill("labNow", "gridNow", now);
	fill("labLater", "gridLater", later);
	// Must follow both fills, since the height of the column depends on the cells in it.
	UIUtil::fitColumn(*scroll, *child<Container>("columnRewards"));
	scroll->jumpToTop();
}

} // namespace game
