#pragma once

#include "engine/base/Value.h"

#include <string>

namespace game::publicResourceRead {

Value getResourceCfg(int64_t id);         // a countable resource (ids 10001 and up): {icon, name, desc}; nothing for others
std::string getResourceIcon(int64_t id);  // "" for others
std::string getResourceFrame(int64_t id); // the slot it stands in, by its rarity

} // namespace game::publicResourceRead
