#include "server/luck.h"

#include <algorithm>
#include <numeric>

namespace server {

battle::NRand luckOf(const Player &player, std::string_view what, int64_t count)
{
	uint64_t seed = 0xcbf29ce484222325; // FNV-1a, the same on every machine
	auto add = [&seed](uint8_t byte) { seed = (seed ^ byte) * 0x100000001b3; };
	for (char letter : what)
		add(static_cast<uint8_t>(letter));
	for (int64_t number : {player.uid(), player.lord().createTime, count})
		for (int shift = 0; shift < 64; shift += 8)
			add(static_cast<uint8_t>(number >> shift));
	return battle::NRand(seed);
}

size_t drawByWeight(battle::NRand &luck, std::span<const int> weights)
{
	int left = luck.RandomInt(1, std::max(1, std::accumulate(weights.begin(), weights.end(), 0)));
	for (size_t i = 0; i < weights.size(); i++)
		if ((left -= weights[i]) <= 0)
			return i;
	return 0;
}

} // namespace server
