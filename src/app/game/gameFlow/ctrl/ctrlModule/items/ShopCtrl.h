#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The shop for coins: what stands on its shelves today, and the requests to buy it and to have other goods brought.
//
// MESSAGE_SHOP_DATA_RET: all shelves are new; MESSAGE_SHOP_GOODS_BUY_RET {goodsID, reward}; MESSAGE_SHOP_REFRESH_RET {shelf}.
class ShopCtrl : public CtrlBase {
public:
	struct Goods {
		int goodsID = 0;
		Value thing, price;
		int64_t limit = 0, bought = 0; // a day
		FIELDS(goodsID, thing, price, limit, bought)
		bool isFree() const { return Cost::from(price).count == 0; }
	};
	struct Shelf {
		int shelf = 0;
		int64_t day = 0;
		std::vector<Goods> goods;
		Value renewal; // what other goods cost; nothing: there are none today, or none any more
		FIELDS(shelf, day, goods, renewal)
	};
	Shelf getShelf(int shelf) const;                 // empty before the server has told of it
	int getShelfWith(int64_t thingID) const;         // where he can still buy that today; 0: nowhere
	static bool isWanted(const ItemInfo &thing);     // false: shards of a hero whom he has, or looks that are his already
	int countFree(int shelf, int goodsID = 0) const; // that he may still take today; 0: of all

	// With the shelf as the player sees it: if midnight has brought another one meanwhile, he pays nothing.
	void reqBuy(const Shelf &seen, const Goods &goods);
	void reqRefresh(const Shelf &seen);

	void onMessageRegister() override;
	void resetData(bool) override { shelves_.clear(); }

private:
	std::vector<Shelf> shelves_;
};

} // namespace game
