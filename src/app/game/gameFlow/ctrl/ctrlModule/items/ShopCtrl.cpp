#include "app/game/gameFlow/ctrl/ctrlModule/items/ShopCtrl.h"

#include "app/common/read/ResourceHelper.h"
#include "app/common/read/itemRead.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/heads/heroShards.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "server/ResourceEnum.h"
#include "server/shop.h"

#include <algorithm>

namespace game {

const Controller<ShopCtrl> shopCtrlEntry{"ShopCtrl", Stage::EARLY};

ShopCtrl::Shelf ShopCtrl::getShelf(int shelf) const
{
	auto found = std::ranges::find(shelves_, shelf, &Shelf::shelf);
	return found == shelves_.end() ? Shelf{.shelf = shelf} : *found;
}

int ShopCtrl::getShelfWith(int64_t thingID) const
{
	auto isIt = [thingID](const Goods &one) {
		ItemInfo thing = ItemInfo::from(one.thing);
		return thing.id == thingID && one.bought < one.limit && isWanted(thing);
	};
	auto found = std::ranges::find_if(shelves_, [&](const Shelf &shelf) { return std::ranges::any_of(shelf.goods, isIt); });
	return found == shelves_.end() ? 0 : found->shelf;
}

bool ShopCtrl::isWanted(const ItemInfo &thing)
{
	if (thing.type != ResourceTypeEnum::ITEM)
		return true;
	if (HeroShards hero = shardsOf(thing.id); hero.heroID)
		return hero.isMissing();
	auto isHis = [](const ItemInfo &look) { return ResourceHelper::haveResource(int(look.type), look.id); };
	return server::isPackWanted(itemRead::getContents(thing.id), ctrl<PlayerBagCtrl>().getItemNum(thing.id), isHis);
}

int ShopCtrl::countFree(int shelf, int goodsID) const
{
	int count = 0;
	for (const Shelf &one : shelves_)
		for (const Goods &goods : one.goods)
			count += (!shelf || one.shelf == shelf) && (!goodsID || goods.goodsID == goodsID) && goods.isFree() &&
					 goods.bought < goods.limit;
	return count;
}

void ShopCtrl::reqBuy(const Shelf &seen, const Goods &goods)
{
	request("shopBuy",
			Value::table({{"shelf", seen.shelf}, {"day", seen.day}, {"goodsID", goods.goodsID}, {"bought", goods.bought}}),
			[this](const Value &content) {
				for (Shelf &shelf : shelves_)
					for (Goods &one : shelf.goods)
						if (content["goodsID"] == one.goodsID)
							one.bought = content["bought"].toWhole();
				send("MESSAGE_SHOP_GOODS_BUY_RET", {{"goodsID", content["goodsID"]}, {"reward", content["reward"]}});
			});
}

void ShopCtrl::reqRefresh(const Shelf &seen)
{
	request("shopRefresh", Value::table({{"shelf", seen.shelf}, {"day", seen.day}}), [this](const Value &content) {
		auto told = fromRecord<Shelf>(content["shelf"]);
		std::ranges::replace_if(shelves_, [&](const Shelf &one) { return one.shelf == told.shelf; }, told);
		send("MESSAGE_SHOP_REFRESH_RET", {{"shelf", told.shelf}});
	});
}

void ShopCtrl::onMessageRegister()
{
	push("shopSync", [this](const Value &content) {
		shelves_ = fromRecord<std::vector<Shelf>>(content["shelves"]);
		send("MESSAGE_SHOP_DATA_RET");
	});
}

// --- red dots: what is free today. Neither new goods nor a full purse lights one.

static int freeThings(int shelf, int goodsID = 0)
{
	return ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::SHOP) ? ctrl<ShopCtrl>().countFree(shelf, goodsID) : 0;
}
static const std::vector<const char *> shopChanges{"MESSAGE_SHOP_DATA_RET", "MESSAGE_SHOP_GOODS_BUY_RET",
												   "MESSAGE_SYSTEM_UNLOCK"};
const Hint shopHint{gHintType::SHOP_MAIN, [](const Value &) { return freeThings(0); }, shopChanges};
const Hint shopTabHint{gHintType::SHOP_TAB, [](const Value &shelf) { return freeThings(shelf.toInt()); }, shopChanges};
const Hint shopItemHint{gHintType::SHOP_ITEM, [](const Value &goodsID) { return freeThings(0, goodsID.toInt()); }, shopChanges};

} // namespace game
