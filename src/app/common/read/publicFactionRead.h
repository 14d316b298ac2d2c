#pragma once

#include "engine/base/Value.h"

#include <string>

// The elements of heroes, partners and guards (GemFactionTypeEnum), as players are told of them.
namespace game::publicFactionRead {

std::string getBackgroundImage(int element); // a land that fits it
Value getFactionText(int element);           // its name, a deferred text

} // namespace game::publicFactionRead
