#include "app/game/workshop/recipePieces.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/constdef/produceDef.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game::workshop {

void Ingredient::init(const Value &cost)
{
	ItemInfo thing = ItemInfo::from(cost);
	int64_t owned = getResourceOrItemNum(cost);
	child<Sprite>("iconIngredient")->setSpriteFrame(ResourceHelper::GetResourceImg(thing), false);
	auto label = child<Label>("labIngredient");
	if (thing.type == ResourceTypeEnum::ITEM)
		setLocalString(label, i18nt(140032, {{"num1", owned}, {"num2", thing.count}}));
	else
		label->setString(groupThousands(thing.count));
	label->setTextColor(owned < thing.count ? paperUnaffordable : paperPrice);
	if (auto explain = node.find<Button>("btnExplain"))
		resItemFactory::onBtnItem(explain, {{thing.type, thing.id, 0}});
}

std::vector<Value> costsOf(const Value &cost, int64_t pieces)
{
	std::vector<Value> all;
	for (const Value &one : cost.items())
		all.push_back(Value::list({one.at(1), one.at(2), one.at(3).toWhole() * pieces}));
	return all;
}

void showIngredients(const Ref<Node> &first, const Value &cost, int64_t pieces)
{
	showRows<Ingredient>(first, costsOf(cost, pieces));
}

int64_t countAffordable(const Value &cost)
{
	return produceDef::countMinResCostCount(cost,
											[](int type, int id) { return getResourceOrItemNum(Value::list({type, id, 0})); })
		.value_or(0);
}

bool canPay(const Value &cost, int64_t pieces)
{
	for (const Value &one : costsOf(cost, pieces))
		if (getResourceOrItemNum(one) < one.at(3).toWhole()) {
			ZadaDShowInsufficientTips(one.at(2).toWhole(), one.at(3).toWhole());
			return false;
		}
	return true;
}

} // namespace game::workshop
