#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Value.h"

// Items and rewards.
namespace game::ItemDef {

// An item's tab in the bag. Shards are pieces of another item.
ENUM(BagCategory, All = 1, Props, Materials, NoShow, Activity, Other, Synthesis, Shard);
ENUM(ItemActiveUse, None = 0, Use, UseSell, Call, Sell, LimitSell, Synthesis, OnlyUse); // what its tip offers
ENUM(CountChooseType, Max = 1, One, Zero, PVEFull, PVPFull);                            // how many the use dialog begins with

ENUM(ItemType, PACKAGE_GOLD = 101, PACKAGE_WOOD, PACKAGE_HONOUR, PACKAGE_DIAMOND, PACKAGE_SPECIAL, PACKAGE_FASHION,
	 PACKAGE_TROOPS, BATTLE_MEDICINE = 201, BATTLE_SCROLL, BATTLE_STONE, PIECE_HERO = 301, PIECE_CHILD, ITEM_HEROUP = 401,
	 ITEM_SKILLUP, ITEM_HEROKNIGHT = 403, ITEM_CHILDUP, ITEM_CHILDTALEN, ITEM_INTIMACY, SYNTHESIS_MEDICINE = 501,
	 SYNTHESIS_SCROLL, SYNTHESIS_STONE = 503, FIND = 601, AFFAIR, TRIBUTE, COLLECTION, SKIP = 701, POOLCARD, EVENT, PVE_ENERGY,
	 PVP_ENERGY, OTHER = 706, Grial, SUBSCRIBE = 108, GUARD_TROOPS = 98);

// Puts a list of rewards into the order in which they are shown. An entry is {type, id, count}, as list or table.
void SortReward(Value &rewards);

} // namespace game::ItemDef
