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
	constexpr Color enough{255, 255, 255}, missing{255, 176, 160};
	Ref<Node> row = View::childOf<Node>(button, "rowPrice");
	row->setVisible(cost.count > 0);
	button.getTitleRenderer()->setVAlign(cost.count > 0 ? VAlign::top : VAlign::centre);
	if (cost.count <= 0)
		return;
	View::childOf<Sprite>(button, "iconPrice")
		->setSpriteFrame(ResourceHelper::GetResourceImg(ItemInfo::from(cost.toValue())), false);
	auto number = View::childOf<Label>(button, "labPrice");
	number->setString(groupThousands(std::to_string(cost.count)));
	number->setTextColor(getResourceOrItemNum(cost.toValue()) >= cost.count ? enough : missing);
	forceDoLayout(*row);
}

} // namespace game
