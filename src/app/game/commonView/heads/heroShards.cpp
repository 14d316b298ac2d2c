#include "app/game/commonView/heads/heroShards.h"

#include "app/common/ItemInfo.h"
#include "app/common/read/itemRead.h"
#include "app/constdef/ItemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "server/ResourceEnum.h"

namespace game {

HeroShards shardsOf(int64_t itemID)
{
	Value row = itemRead::getItemBase(itemID);
	Value whole =
		row["activeUse"] == int(ItemDef::ItemActiveUse::Call) ? itemRead::getItemSynthesisOfItem(row["parameter"]) : Value();
	ItemInfo hero = ItemInfo::from(whole["product"]);
	if (hero.type != ResourceTypeEnum::HERO)
		return {};
	return {int(hero.id), itemID, ctrl<PlayerBagCtrl>().getItemNum(itemID), whole["synthesisCount"].toWhole(),
			ctrl<heroCtrl>().isHeroHas(int(hero.id))};
}

} // namespace game
