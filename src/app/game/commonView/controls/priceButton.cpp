/*
 * Shows a price on a button, or hides the price row when there is none. The form with a Cost finds
 * the icon and compares what the player has with the count, then leaves the drawing to the other
 * form.
 */
#include "app/game/commonView/controls/priceButton.h"

#include "app/common/ItemInfo.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/read/ResourceHelper.h"
#include "app/game/commonView/items/purchase.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

void showPrice(Button &button, const Cost &cost)
{
	// Without a positive count no icon is looked up, as the other form returns before it uses one.
	std::string icon = cost.count > 0 ? ResourceHelper::GetResourceImg(ItemInfo::from(cost.toValue())) : std::string();
	showPrice(button, icon, cost.count, getResourceOrItemNum(cost.toValue()) >= cost.count);
}

void showPrice(Button &button, const std::string &icon, int64_t count, bool canPay)
{
	constexpr Color enough{255, 255, 255};
	Ref<Node> row = View::childOf<Node>(button, "rowPrice");
	row->setVisible(count > 0);
	// The title makes room for the price below it, and returns to the centre when a later call has
	// no price.
	button.getTitleRenderer()->setVAlign(count > 0 ? VAlign::top : VAlign::centre);
	if (count <= 0)
		return;
	View::childOf<Sprite>(button, "iconPrice")->setSpriteFrame(icon, false);
	auto number = View::childOf<Label>(button, "labPrice");
	number->setString(groupThousands(count));
	number->setTextColor(canPay ? enough : unaffordable);
	// Icon and number can change the widths in the row, so it is laid out after both are set.
	forceDoLayout(*row);
}

} // namespace game
