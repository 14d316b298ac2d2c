#pragma once

#include <cstdint>

namespace battle {

// The battle's random numbers. Two generators with one seed draw the same sequence on every machine,
// which is what lets a battle be checked, replayed and moved to another thread.
class NRand {
public:
	explicit NRand(uint64_t seed = 0) { SetSeed(seed); }
	void SetSeed(uint64_t seed);
	int RandomInt(int min, int max); // a whole number from min to max, both included; min when there is none
	bool chance(int tenThousandths)
	{
		return tenThousandths > 0 && (tenThousandths >= 10000 || RandomInt(1, 10000) <= tenThousandths);
	}
	int64_t times() const { return times_; } // numbers drawn since the seed

private:
	uint64_t state_ = 0;
	int64_t times_ = 0;
};

} // namespace battle
