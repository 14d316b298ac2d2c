/*
 * Fills an answer's button from a choice, and colours the price by whether the player owns enough
 * to pay it.
 */
#include "app/game/government/AffairCard.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"

namespace game {

void AffairCard::show(const ReportCtrl::Choice &choice)
{
	constexpr double size = 0.84; // of the things
	setLocalString(child<Label>("labAnswer"), choice.text);
	child("nodeCost")->setVisible(!choice.cost.empty());
	for (const ItemInfo &price : choice.cost) { // there never are two
		// Owning exactly the price is enough: 100 of 100 stays white, 99 turns to the unaffordable
		// colour.
		bool canPay = getResourceOrItemNum(price.id) >= price.count;
		auto cell = child("itemCost")->as<CommonItemBase>();
		cell->refreshData({.tItemInfo = price,
						   .itemScale = size,
						   .itemSize = Size{96 * size, 96 * size},
						   .itemTextColor = canPay ? Color{255, 255, 255} : unaffordable,
						   .forceUpdate = true});
		// Without touches of its own the cell leaves the tap to the button on which it lies.
		cell->setItemTouchEnabled(false);
	}
	resItemFactory::createItemsWithParam(
		{.resCfgs = choice.reward, .parent = child("rowReward"), .scale = size, .isShowDesc = false});
	child("labLater")->setVisible(choice.hasSequel);
}

} // namespace game
