#include "app/common/read/itemRead.h"
#include "app/constdef/ItemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

namespace game {

namespace {

// Things of a tab that have come since the player looked last.
Hint::Count newOf(int category)
{
	return [category](const Value &) {
		auto &bag = ctrl<PlayerBagCtrl>();
		int count = 0;
		for (const Value &item : bag.filterItem(category))
			count += bag.isItemNew(item["itemCfgID"].toWhole());
		return count;
	};
}

const std::vector<const char *> changes{"MESSAGE_SERVER_ITEM_INFO_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE",
										"MESSAGE_SERVER_ITEM_CHECK_UPDATE"};

const Hint bag{gHintType::BAG, newOf(ItemDef::BagCategory::All), changes};
const Hint all{gHintType::BAG_ALL_TAB, newOf(ItemDef::BagCategory::All), changes};
const Hint props{gHintType::BAG_PROPS_TAB, newOf(ItemDef::BagCategory::Props), changes};
const Hint item{gHintType::BAG_ITEM, [](const Value &itemID) { return int(ctrl<PlayerBagCtrl>().isItemNew(itemID.toWhole())); },
				changes};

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
