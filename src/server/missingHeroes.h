#pragma once

#include "server/Player.h"

#include <vector>

namespace server {

// A hero who isn't at court yet, and of whom shards are still wanted. Whoever gives away or sells shards asks here, so that
// nobody pays for those of a hero whom he has, or can call already.
struct MissingHero {
	int heroID = 0;
	int64_t shardID = 0;           // the thing in the bag
	int64_t owned = 0, needed = 0; // shards: fewer than needed
};
std::vector<MissingHero> missingHeroes(const Player &player); // whoever comes by shards, in the table's order

} // namespace server
