#pragma once

#include <algorithm>
#include <cstdint>

namespace game {

// A hero who comes by shards, and how far the player has come with him.
struct HeroShards {
	int heroID = 0; // 0: the thing calls nobody
	int64_t shardID = 0, owned = 0, needed = 0;
	bool isHere = false;                                                                // he is at court
	int64_t lacks() const { return isHere ? 0 : std::max<int64_t>(0, needed - owned); } // so many shards are still wanted
	bool isMissing() const { return lacks() > 0; }
	bool isComplete() const { return heroID && !isHere && owned >= needed; } // he comes as soon as he is called
};
HeroShards shardsOf(int64_t itemID); // of a thing in the bag

} // namespace game
