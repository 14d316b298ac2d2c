/*
 * Finds the hero an item belongs to, by the server's lookup in two config tables, then adds what
 * the player has of both.
 */
#include "app/game/commonView/heads/heroShards.h"

#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"

namespace game {

HeroShards shardsOf(int64_t itemID)
{
	HeroShards hero = server::calledBy(itemID, gConfig->getServerTable("item_base"), gConfig->getServerTable("item_synthesis"));
	// Without a hero, the lookup's result goes back as it is.
	if (hero.heroID) {
		hero.owned = ctrl<PlayerBagCtrl>().getItemNum(itemID);
		hero.isHere = ctrl<heroCtrl>().isHeroHas(hero.heroID);
	}
	return hero;
}

} // namespace game
