#pragma once

#include <cstddef>
#include <vector>

namespace engine {

// How loud people find it, as broadcasters measure it (ITU-R BS.1770, EBU Tech 3342): in LUFS, where -23 is a calm speaker and 0
// the most that there is. What ears hardly notice counts little.
class Loudness {
public:
	Loudness(const std::vector<float> &samples, double rate); // both ears in turn
	double loudest() const;                                   // 0.4 s of it; what is shorter counts as if silence followed
	double whole() const;                                     // without its pauses
	double range() const;                                     // from the soft to the loud passages

	static constexpr double silence = -100;

private:
	double of(size_t begin, size_t count) const;                 // tenths of a second
	std::vector<double> gated(size_t count, double below) const; // each stretch that is no pause
	std::vector<double> tenths_;                                 // their energy
};

} // namespace engine
