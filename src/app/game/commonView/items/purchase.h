#pragma once

#include "app/common/Cost.h"
#include "engine/base/Owner.h"

#include <functional>
#include <optional>

namespace game {

int64_t getResourceOrItemNum(const Value &entry); // how much of it the player has
int64_t getResourceOrItemNum(int64_t id);
void ZadaDShowInsufficientTips(int64_t id, int64_t needed = 0); // where to get more of it; 0: how much isn't told

// Whoever is about to spend asks these first. A shortage opens the ways to more, and the action doesn't run; nor does it
// once its owner has gone.

// Crystals are always asked about, other costs only checked. An empty cost is free.
struct BuyLimit {
	std::optional<Value> cost = {}; // [type, id, count]; or the two below
	std::optional<int64_t> id = {};
	int64_t count = 0;
	std::function<void()> handler = {}, cancelHandler = {};
	Value titleID = {}, msg = {};
};
void ZadaDShowConditionBuyLimit(const Owner &owner, BuyLimit data);

// Asks when the cost is one that the settings name as large; options are those of the message box, as data.
void ZadaDBuyLimitConfirm(const Owner &owner, const Value &costTab, std::function<void()> callBack,
						  const Value &options = Value::table());

Value JudgeItemType(int64_t id);      // a gIDType; nothing for an id outside all ranges
bool ZadaDJudgeResOrItem(int64_t id); // true: an item of the bag

// Lists of numbers from tables, taken in pairs, or in threes.
struct IdNum {
	int64_t id = 0, num = 0;
	std::optional<int64_t> weight = {};
	bool operator==(const IdNum &) const = default;
};
std::vector<IdNum> ZadaDArrary2Table(std::string_view text); // "101,5,102,7"
std::vector<IdNum> ZadaDIntArr2FormatTable(const Value &list, bool threePerHit = false);

} // namespace game
