#include "app/game/commonView/items/GoodsCard.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/ui/TapGuard.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "engine/widget/ScrollView.h"

namespace game {

GoodsCard::GoodsCard(Node &piece) : View(piece)
{
	child("btnBuy")->as<Pays>();
	child<Button>("btnBuy")->setClickCallback([this] {
		if (buy_)
			buy_();
	});
}

void GoodsCard::init(const Goods &goods, int)
{
	buy_ = goods.buy;
	resItemFactory::createItemsWithParam({.resCfgs = {goods.thing}, .parent = child("rowThing"), .scale = 0.8});
	resItemFactory::markItems(*child("rowThing"), goods.isGone ? resItemFactory::Mark::taken : resItemFactory::Mark::none);
	setLocalString(child<Label>("labName"), i18nt(ResourceHelper::getName(goods.thing)));
	setLocalString(child<Label>("labNote"), goods.note);
	child("btnBuy")->setVisible(!goods.isGone);
	child<Button>("btnBuy")->setLocalTitleText(goods.price.count ? Value("") : i18nt(160030));
	showPrice(*child<Button>("btnBuy"), goods.price);
}

void GoodsCard::setScroll(const Ref<ScrollView> &list)
{
	child<Button>("btnBuy")->setSwallowTouches(false);
	child<Button>("btnBuy")->setCheckScroll(list);
}

} // namespace game
