#pragma once

#include <cstdint>

namespace game {

// A hero who comes by shards, and how far the player has come with him.
struct HeroShards {
	int heroID = 0; // 0: the thing calls nobody
	int64_t owned = 0, needed = 0;
	bool isHere = false;                                                   // he is at court
	bool isMissing() const { return heroID && !isHere && owned < needed; } // shards of him are still wanted
};
HeroShards shardsOf(int64_t itemID); // of a thing in the bag

} // namespace game
