#include "app/common/helpers/itemAllocation.h"

#include <algorithm>
#include <numeric>

namespace game {

std::vector<CoinEntry> ZadaDKnapsackAllocation(int64_t need, std::vector<CoinEntry> coins)
{
	int64_t smaller = 0; // what all below the present one are worth
	for (CoinEntry &entry : coins) {
		entry.Cost = 0;
		smaller += entry.Coins * entry.Owned;
	}
	for (auto entry = coins.rbegin(); entry != coins.rend() && need > 0; ++entry) {
		smaller -= entry->Coins * entry->Owned;
		if (entry->Coins <= 0)
			continue;
		entry->Cost = std::min(need / entry->Coins, entry->Owned);
		need -= entry->Cost * entry->Coins;
		if (need > 0 && entry->Cost < entry->Owned && smaller < need) {
			entry->Cost++;
			need -= entry->Coins;
		}
	}
	return coins;
}

std::vector<int64_t> ZadaDItemUseAllocation(int64_t target, const std::vector<Face> &given)
{
	std::vector<Face> faces;
	int64_t all = 0, step = 0, largest = 0;
	for (const Face &face : given)
		if (face.value > 0 && face.owned > 0) {
			faces.push_back(face);
			all += face.value * face.owned;
			step = std::gcd(step, face.value);
			largest = std::max(largest, face.value);
		}
	if (target <= 0 || all < target)
		return {};
	std::sort(faces.begin(), faces.end(), [](const Face &a, const Face &b) { return a.value > b.value; });

	// Sums are counted in steps. For each that can be made: the face that came last, and how many of it, with the larger ones
	// tried first. No sum needs to be larger than the target and one more thing.
	constexpr int64_t most = 400000;
	int64_t size = (target + largest) / step + 1;
	if (size > most) { // too fine for that: the large ones first
		std::vector<CoinEntry> coins;
		for (auto face = faces.rbegin(); face != faces.rend(); ++face)
			coins.push_back({0, face->value, face->owned, 0});
		std::vector<int64_t> used;
		coins = ZadaDKnapsackAllocation(target, std::move(coins));
		for (auto coin = coins.rbegin(); coin != coins.rend(); ++coin)
			used.insert(used.end(), size_t(coin->Cost), coin->Coins);
		return used;
	}
	constexpr int none = -1, start = -2;
	std::vector<int> last(size_t(size), none); // the face that completes this sum
	std::vector<int64_t> count(size_t(size), 0);
	last[0] = start;
	for (int i = 0; i < int(faces.size()); i++) {
		int64_t width = faces[size_t(i)].value / step;
		std::fill(count.begin(), count.end(), 0);
		for (int64_t sum = width; sum < size; sum++) {
			auto before = size_t(sum - width), at = size_t(sum);
			if (last[at] == none && last[before] != none && count[before] < faces[size_t(i)].owned) {
				last[at] = i;
				count[at] = count[before] + 1;
			}
		}
	}
	for (int64_t sum = (target + step - 1) / step; sum < size; sum++) {
		if (last[size_t(sum)] == none)
			continue;
		std::vector<int64_t> used;
		for (int64_t left = sum; left > 0; left -= used.back() / step)
			used.push_back(faces[size_t(last[size_t(left)])].value);
		std::sort(used.rbegin(), used.rend());
		return used;
	}
	return {};
}

} // namespace game
