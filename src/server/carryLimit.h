#pragma once

#include "engine/base/Value.h"

namespace server {

// How many of a battle item a party takes along, by its row of "item_base". With more, some kinds would decide an even fight.
inline int64_t carryLimit(const engine::Value &itemRow)
{
	constexpr int64_t usual = 10;
	return itemRow["carryLimit"].toWhole(usual);
}

} // namespace server
