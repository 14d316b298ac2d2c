#pragma once

#include "server/World.h"

namespace server {

// Who stands where: {uid, value} in any order. The highest values come first, who is equal stands by his uid; who has 0 has no
// rank.
struct Rank {
	int64_t uid = 0, value = 0;
	int rank = 0; // from 1; set by ranked()
};
std::vector<Rank> ranked(std::vector<Rank> all);
int64_t powerOf(const World &world, const Lord &lord); // as others see it: a person's is the number in his city

Value rankEntries(World &world, const std::vector<Rank> &ranks,
				  size_t most = 100); // the first of them, as the protocol's RankEntry
Value allianceEntries(World &world, const std::vector<Rank> &ranks,
					  size_t most = 100); // the same of alliances, whose aid is the uid

} // namespace server
