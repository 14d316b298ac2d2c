#pragma once

#include <cstdint>
#include <vector>

// Which of the things that hold some of a resource are opened to have enough of it.
namespace game {

struct CoinEntry {
	int64_t ID = 0;
	int64_t Coins = 0;           // in each
	int64_t Owned = 0, Cost = 0; // Cost: so many are opened
	bool operator==(const CoinEntry &) const = default;
};
// The large ones first, and as little too much as that allows. The entries come with the smallest first.
std::vector<CoinEntry> ZadaDKnapsackAllocation(int64_t need, std::vector<CoinEntry> coins);

// Those that make up the smallest sum from the target on: their values, one a thing, the largest first. Empty: all together
// aren't enough.
struct Face {
	int64_t value = 0, owned = 999;
};
std::vector<int64_t> ZadaDItemUseAllocation(int64_t target, const std::vector<Face> &faces);

} // namespace game
