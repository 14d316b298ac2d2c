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

	// Sums are counted in steps. No sum needs to be larger than the target and one more thing.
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
	// made[i]: the sums that face i and the smaller ones can make.
	std::vector<std::vector<bool>> made(faces.size() + 1, std::vector<bool>(size_t(size)));
	made.back()[0] = true;
	for (size_t i = faces.size(); i-- > 0;) {
		made[i] = made[i + 1];
		std::vector<int64_t> count(size_t(size), 0); // of this face
		for (auto width = size_t(faces[i].value / step), sum = width; sum < size_t(size); sum++)
			if (!made[i][sum] && made[i][sum - width] && count[sum - width] < faces[i].owned) {
				made[i][sum] = true;
				count[sum] = count[sum - width] + 1;
			}
	}
	for (int64_t sum = (target + step - 1) / step; sum < size; sum++) {
		if (!made[0][size_t(sum)])
			continue;
		std::vector<int64_t> used;
		int64_t left = sum;
		for (size_t i = 0; i < faces.size(); i++) { // as many of it as the smaller ones can still complete
			int64_t width = faces[i].value / step, count = std::min(left / width, faces[i].owned);
			while (!made[i + 1][size_t(left - count * width)])
				count--;
			used.insert(used.end(), size_t(count), faces[i].value);
			left -= count * width;
		}
		return used;
	}
	return {};
}

} // namespace game
