#pragma once

#include "engine/base/Value.h"

#include <algorithm>
#include <vector>

// Heroes who come by shards. Both sides count by this.
namespace server {

class Player;

// One of them, and how far a lord has come with him.
struct HeroShards {
	int heroID = 0; // 0: the thing calls nobody
	int64_t shardID = 0, owned = 0, needed = 0;
	bool isHere = false;                                                                // he is at court
	int64_t lacks() const { return isHere ? 0 : std::max<int64_t>(0, needed - owned); } // so many shards are still wanted
	bool isMissing() const { return lacks() > 0; }
	bool isComplete() const { return heroID && !isHere && owned >= needed; } // he comes as soon as he is called
};

// Whom a thing calls, by the tables item_base and item_synthesis. What a lord has of him is for the caller to add.
HeroShards calledBy(int64_t itemID, const engine::Value &things, const engine::Value &wholes);

// Whom a lord wishes for, of those who are missing at a table of the tavern; once that has come true, or without a wish, it is
// who lacks fewest shards.
HeroShards &wishedOf(std::vector<HeroShards> &missing, int wishID);

// All of whom shards are still wanted, in the table's order. Whoever gives away or sells shards asks here, so that nobody pays
// for those of a hero whom he has, or can call already.
std::vector<HeroShards> missingHeroes(const Player &player);

} // namespace server
