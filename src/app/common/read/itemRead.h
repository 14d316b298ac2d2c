#pragma once

#include "app/common/ItemInfo.h"

#include <string>
#include <vector>

// The things of the bag. An unknown id has nothing, "" or 0.
namespace game::itemRead {

// itemName, itemSimpleDesc, itemDesc, itemProduceDesc, itemExtraDesc, jump (ways to more of it), icon, rarity 1 to 6,
// bagCategory, activeUse, countChoose, parameter, canStack, maxStack, maxUse, composeID, sellStyle, sellvalue...
Value getItemBase(int64_t itemID);
std::string getItemFrame(int64_t itemID); // by its rarity
std::string getItemIcon(int64_t itemID);
std::string getItemCornerMarker(int64_t itemID);
int getItemItemType(int64_t itemID);      // ItemDef::ItemType
int getItemCarryLimit(int64_t itemID);    // how many of it a party takes along
std::vector<int64_t> getAllBattleItems(); // what parties may take along

std::vector<ItemInfo> getContents(int64_t itemID); // of a pack; all from which the player may choose

struct BagOrder {
	int64_t group = 10000000, inGroup = 10000000;
};
BagOrder getItemBagOrder(int64_t itemID);

Value getItemSynthesisOfItem(const Value &parameter); // of a shard: {synthesisCount, product [type, id, count]}

// What becomes what: compositionFormula [[type, id, count]...] makes one of itemCfgID.
Value getComposeCfg(int composeID);
struct Compose {
	int64_t itemCfgID = 0;
	int composeID = 0;
	explicit operator bool() const { return itemCfgID; }
};
constexpr int composeSteps = 5, composeCells = 3;
std::vector<std::vector<Compose>> initComposeViewData(); // by step; the first ones are found, not made

} // namespace game::itemRead
