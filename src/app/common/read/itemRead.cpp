/*
 * Reads items from item_base and fills gaps with defaults, so that an item with an incomplete row
 * can still be drawn and sorted. It also unpacks the contents of packs and sorts the recipes of
 * item_exchange by step.
 */
#include "app/common/read/itemRead.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/ItemDef.h"
#include "server/carryLimit.h"

#include <algorithm>

namespace game::itemRead {

Value getItemBase(int64_t itemID)
{
	return gConfig->getServerTable("item_base")[Value(itemID)];
}

std::string getItemFrame(int64_t itemID)
{
	// Pictures exist by these names for 1 to 6 only, so other rarities take the nearest: 0 gives
	// frame_item_01 and 9 gives frame_item_06.
	return "frame_item_0" + std::to_string(std::clamp(getItemBase(itemID)["rarity"].toInt(), 1, 6));
}

std::string getItemIcon(int64_t itemID)
{
	std::string icon = getItemBase(itemID)["icon"].toText();
	// A row needs an icon only where its name differs from the usual one: item 1203 without one
	// has icon_item_1203.
	return icon.empty() ? "icon_item_" + std::to_string(itemID) : icon;
}

std::string getItemCornerMarker(int64_t itemID)
{
	return getItemBase(itemID)["activeUse"] == ItemDef::ItemActiveUse::Call ? "item_mark_shard" : "";
}

int getItemItemType(int64_t itemID)
{
	return getItemBase(itemID)["itemType"].toInt();
}

int getItemCarryLimit(int64_t itemID)
{
	return int(server::carryLimit(getItemBase(itemID)));
}

std::vector<int64_t> getAllBattleItems()
{
	std::vector<int64_t> ids;
	for (auto [id, row] : gConfig->getServerTable("item_base").entries())
		if (int type = row["itemType"].toInt();
			type >= ItemDef::ItemType::BATTLE_MEDICINE && type <= ItemDef::ItemType::BATTLE_STONE)
			ids.push_back(id.toWhole());
	return ids;
}

std::vector<ItemInfo> getContents(int64_t itemID)
{
	// The parameter has two forms: [[type, id, count]...], or [[[type, id, count]...], how many].
	// Only in the second is the first entry of the first entry a list itself, and then the options
	// lie one level deeper.
	Value held = getItemBase(itemID)["parameter"];
	if (held.at(1).at(1).isList()) // [options, how many of them]
		held = held.at(1);
	std::vector<ItemInfo> things;
	// Entries that are no lists are plain numbers or words, not things, and are left out.
	for (const Value &entry : held.items())
		if (entry.isList())
			things.push_back(ItemInfo::from(entry));
	return things;
}

BagOrder getItemBagOrder(int64_t itemID)
{
	Value order = getItemBase(itemID)["bagOrder"];
	// Each part falls back on its own to the large default, so an item can have a group without a
	// place in it.
	return {order.at(1).toWhole(BagOrder().group), order.at(2).toWhole(BagOrder().inGroup)};
}

Value getItemSynthesisOfItem(const Value &parameter)
{
	return gConfig->getServerTable("item_synthesis")[parameter];
}
Value getComposeCfg(int composeID)
{
	return gConfig->getServerTable("item_exchange")[Value(composeID)];
}

std::vector<std::vector<Compose>> initComposeViewData()
{
	// All five lists are there from the start, also those that stay empty, so callers can index by
	// step - 1. A recipe with a step outside 1 to 5 appears nowhere.
	std::vector<std::vector<Compose>> steps(composeSteps);
	for (auto [composeID, row] : gConfig->getServerTable("item_exchange").entries())
		if (int step = row["step"].toInt(); step >= 1 && step <= composeSteps)
			steps[static_cast<size_t>(step) - 1].push_back({row["itemCfgID"].toWhole(), composeID.toInt()});
	return steps;
}

} // namespace game::itemRead
