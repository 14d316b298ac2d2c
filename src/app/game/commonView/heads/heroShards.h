#pragma once

#include "server/heroShards.h"

namespace game {

using server::HeroShards;
HeroShards shardsOf(int64_t itemID); // of a thing in the bag: its hero, and how far the player has come with him

} // namespace game
