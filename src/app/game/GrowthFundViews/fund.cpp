#include "app/game/GrowthFundViews/fund.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/read/tradeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/GrowthFundViews/KingAppearChoose.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/text/Label.h"

#include <cmath>

namespace game::growthFund {

Value classRow(int mainId)
{
	return gConfig->getServerConfig("growth_fund_class", mainId, true);
}

void showPrice(const View &view, int mainId)
{
	Value gift = tradeRead::getGiftCfg(classRow(mainId)["giftConfigNewID"].toWhole());
	auto price = gGameSDK->getProductPricrInfo(gift["paymentID"].toWhole(), gift["price"].toText());
	double rate = gift["discountRate"].toReal(); // in percent of today's price
	view.child<Button>("btnBuy")->setTitleText(price.text);
	view.child("nodeOldPrice")->setVisible(rate > 0);
	view.child<Label>("labOldPrice")
		->setString(price.currency + ZadaDGetThousandsDivideStr(std::ceil(price.number * rate) / 100));
}

void showPaidReward(const PaidReward &reward)
{
	resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(reward.things),
										  .parent = reward.parent,
										  .scale = reward.scale,
										  .scrollView = reward.scroll});
	if (reward.lookIDs.empty())
		return;
	for (const Ref<Node> &cell : reward.parent->getChildren())
		if (auto item = cell->has<CommonItemBase>())
			item->setCustomTouchHandler(
				[looks = reward.lookIDs](const ItemInfo &) { gUIMgr->showBox<KingAppearChoose>({.lookIDs = looks}); });
}

} // namespace game::growthFund
