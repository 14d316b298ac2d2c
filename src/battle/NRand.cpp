#include "battle/NRand.h"

namespace battle {

void NRand::SetSeed(uint64_t seed)
{
	state_ = seed;
	times_ = 0;
}

int NRand::RandomInt(int min, int max)
{
	if (max <= min)
		return min;
	times_++;
	// splitmix64: every seed, also a small one, gives a sequence of its own at once
	uint64_t bits = state_ += 0x9e3779b97f4a7c15;
	bits = (bits ^ (bits >> 30)) * 0xbf58476d1ce4e5b9;
	bits = (bits ^ (bits >> 27)) * 0x94d049bb133111eb;
	bits ^= bits >> 31;
	uint64_t range = static_cast<uint64_t>(int64_t(max) - min) + 1;
	return static_cast<int>(min + static_cast<int64_t>(((bits >> 32) * range) >> 32));
}

} // namespace battle
