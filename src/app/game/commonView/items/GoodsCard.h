#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"

#include <functional>

namespace engine {
class ScrollView;
}

namespace game {

// A card of goods: the thing, which explains itself when tapped, its name, how many are left, and a button with the price. What
// is sold out is pale and ticked off. A shop shows them in a list or a grid:
//
//	cellsOf<GoodsCard>(child("itemGoods"), goods, [list](GoodsCard &card, const Goods &, int) { card.setScroll(list); })
struct Goods {
	ItemInfo thing;
	Value note; // below the name: "2 left today"
	Cost price; // none: it is free
	bool isGone = false;
	std::function<void()> buy;
};
class GoodsCard : public View {
public:
	using Record = Goods;
	explicit GoodsCard(Node &piece);
	void init(const Goods &goods, int index = 0);
	void setScroll(const Ref<engine::ScrollView> &list); // the one around it can be dragged by its button, too

private:
	std::function<void()> buy_;
};

} // namespace game
