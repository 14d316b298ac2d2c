#include "app/common/read/itemRead.h"
#include "app/constdef/ItemDef.h"
#include "app/game/commonView/heads/heroShards.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

namespace game {

namespace {

// It has come since the player looked last, or is enough to call a hero, who is easily forgotten among other things.
bool isNews(int64_t itemID)
{
	return ctrl<PlayerBagCtrl>().isItemNew(itemID) || shardsOf(itemID).isComplete();
}

Hint::Count newsOf(int category)
{
	return [category](const Value &) {
		int count = 0;
		for (const Value &item : ctrl<PlayerBagCtrl>().filterItem(category))
			count += isNews(item["itemCfgID"].toWhole());
		return count;
	};
}

const std::vector<const char *> changes{"MESSAGE_SERVER_ITEM_INFO_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE",
										"MESSAGE_SERVER_ITEM_CHECK_UPDATE", "MESSAGE_NEW_HERO_SYNC"};

const Hint bag{gHintType::BAG, newsOf(ItemDef::BagCategory::All), changes};
const Hint all{gHintType::BAG_ALL_TAB, newsOf(ItemDef::BagCategory::All), changes};
const Hint props{gHintType::BAG_PROPS_TAB, newsOf(ItemDef::BagCategory::Props), changes};
const Hint heroes{gHintType::BAG_SHARD_TAB,
				  [](const Value &) {
					  std::vector<Value> things = ctrl<PlayerBagCtrl>().filterItem(ItemDef::BagCategory::Materials);
					  return int(std::ranges::count_if(
						  things, [](const Value &item) { return shardsOf(item["itemCfgID"].toWhole()).isComplete(); }));
				  },
				  changes};
const Hint item{gHintType::BAG_ITEM, [](const Value &itemID) { return int(isNews(itemID.toWhole())); }, changes};

// There is enough to make it; without an id, how many can be made.
const Hint synthesis{gHintType::BAG_SYNTHESIS,
					 [](const Value &composeID) {
						 int count = 0;
						 for (auto &step : itemRead::initComposeViewData())
							 for (auto &entry : step)
								 count += (!composeID || composeID == entry.composeID) &&
										  ctrl<PlayerBagCtrl>().getComposeMax(entry.composeID) > 0;
						 return count;
					 },
					 changes};

} // namespace

} // namespace game
