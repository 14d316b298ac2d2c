#pragma once

#include <cstdint>
#include <vector>

namespace battle {

// Where a duel's rival stands. His power is a list of segments that are emptied one after another; of an endless rival the
// last one comes again and again.
struct DuelPower {
	int64_t powerIdx = 1;                // the segment, from 1
	int64_t leftPower = 0, maxPower = 0; // what is left of it, and what it had

	static DuelPower fresh(const std::vector<int64_t> &segments); // untouched
	void place(const std::vector<int64_t> &segments, int64_t index, int64_t left);
	void hit(const std::vector<int64_t> &segments, bool isEndless, int64_t damage);
	bool isBeaten() const { return leftPower <= 0; }
	bool operator==(const DuelPower &) const = default;
};

} // namespace battle
