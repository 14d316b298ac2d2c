/*
 * Lists the growth funds as cards, each built from a Fund record and the fund's config row. The
 * panel keeps no data of its own: at opening, and whenever a purchase is delivered or the funds
 * are synced, it reads the list from GrowthFundCtrl again and refills the cards. Buying isn't done
 * here; a card opens GrowthFundReward for its fund.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/GrowthFundViews/GrowthFundReward.h"
#include "app/game/GrowthFundViews/fund.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/GrowthFundCtrl.h"
#include "engine/draw/Sprite.h"

namespace game {

namespace {

// A fund: what it pays in all, and its price, or that it has been bought.
class GrowthFundGuideItem : public View {
public:
	using Record = GrowthFundCtrl::Fund;
	explicit GrowthFundGuideItem(Node &card) : View(card)
	{
		// mainId_ is read at the tap, so the button follows the fund that init() put on the card
		// last.
		child<Button>("btnBuy")->setClickCallback([this] { gUIMgr->showBox<GrowthFundReward>({mainId_}); });
	}
	void init(const Record &fund, int)
	{
		mainId_ = fund.mainId;
		Value row = growthFund::classRow(mainId_);
		setLocalString(child<Label>("labFundName"), i18nt(row["classMainName"]));
		growthFund::showArt(*this, mainId_);
		child("labBought")->setVisible(fund.isUnlock);
		// A fund that isn't bought but has no gift to sell shows neither the button nor "bought".
		bool isOffered = !fund.isUnlock && ctrl<GrowthFundCtrl>().hasGift(mainId_);
		child("btnBuy")->setVisible(isOffered);
		child("rowPreview")->setVisible(isOffered);
		growthFund::showPrice(*this, mainId_);
		// Has to follow showPrice(), which shows the old price by the discount alone and knows
		// nothing of the purchase.
		if (!isOffered)
			child("nodeOldPrice")->setVisible(false);
		// The items are made even when rowPreview is hidden, since only the row's visibility tells
		// whether the fund is on offer.
		resItemFactory::createItemsWithParam(
			{.resCfgs = ctrl<GrowthFundCtrl>().getPreview(mainId_), .parent = child("rowPreview"), .scale = 0.7});
	}

private:
	int mainId_ = 0;
};

// All growth funds at a glance; a button leads to their goals.
class GrowthFundGuide : public touchPanel {
public:
	explicit GrowthFundGuide(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnJump")->setClickCallback([this] {
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::GROWTHFUND);
			closePanel();
		});
	}
	void onInit() { updateViewData(); }

private:
	void onMessageListener() override
	{
		// The first comes with a purchase, the second with new data; either may turn a price into
		// "bought".
		for (const char *changed : {"MESSAGE_GROWTH_FUND_GOOD_DELIVER", "MESSAGE_GROWTH_FUND_DATA_SYNC"})
			listen(changed, [this] { updateViewData(); });
	}
	void updateViewData()
	{
		child<ScrollView>("scrollFunds")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<GrowthFundGuideItem>(child("nodeFundCard"), ctrl<GrowthFundCtrl>().getFundList()));
	}
};

const Screen<GrowthFundGuide> growthFundGuideScreen{"GrowthFundGuide"};

} // namespace

} // namespace game
