/*
 * Helpers that the fund screens share, so a fund looks and costs the same everywhere. All start
 * from the fund's config row; the views passed in must have the nodes named here.
 */
#include "app/game/GrowthFundViews/fund.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/tradeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/figures/KingAppearChoose.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

#include <cmath>

namespace game::growthFund {

Value classRow(int mainId)
{
	return gConfig->getServerConfig("growth_fund_class", mainId, true);
}

void showArt(const View &view, int mainId)
{
	Value row = classRow(mainId);
	std::string own = resourceRead::getAvatarMinisterAvatar(ctrl<PlayerDressCtr>().getMyAvatarID()); // the crown's
	// A fund without a role picture of its own shows the player's present avatar.
	view.child<Sprite>("iconRole")->setSpriteFrame(row["classMainRole"].toText(own), false);
	view.child<Sprite>("iconFund")->setSpriteFrame(row["classMainPic"].toText(), false);
}

void showPrice(const View &view, int mainId)
{
	Value gift = tradeRead::getGiftCfg(classRow(mainId)["giftConfigNewID"].toWhole());
	auto price = gGameSDK->getProductPricrInfo(gift["paymentID"].toWhole(), gift["price"].toText());
	// Example: a price of 9.99 and a rate of 250 give 2497.5, rounded up to 2498 and divided by
	// 100: 24.98. Rounding before the division keeps two decimals. A rate of 0 hides the old
	// price.
	double rate = gift["discountRate"].toReal(); // in percent of today's price
	view.child<Button>("btnBuy")->setTitleText(price.text);
	view.child("nodeOldPrice")->setVisible(rate > 0);
	view.child<Label>("labOldPrice")
		->setString(price.currency + ZadaDGetThousandsDivideStr(std::ceil(price.number * rate) / 100));
}

void showChoice(CommonItemBase &cell, const std::vector<int64_t> &lookIDs)
{
	constexpr const char *mirror = "iconChoice";
	constexpr double size = 40;
	// A cell may be marked again, so the former icon goes first; an empty list thus just removes
	// it.
	if (auto before = cell.node.find(mirror))
		before->removeFromParent();
	if (lookIDs.empty())
		return;
	auto icon = make<Sprite>("btn_round_dress", Size{size, size});
	// The icon's position is the cell's lower right corner.
	icon->setPosition(cell.node.getContentSize().width, 0);
	cell.node.addChild(icon, 1, mirror);
	// The handler holds its own copy of lookIDs, since the caller's list may be gone by the time
	// of the tap.
	cell.setCustomTouchHandler([lookIDs](const ItemInfo &) { gUIMgr->showBox<KingAppearChoose>({.lookIDs = lookIDs}); });
}

} // namespace game::growthFund
