/*
 * Measures loudness from interleaved stereo samples. The constructor sends each ear through two
 * filters and sums the energy of both into tenths of a second; all later answers come from these
 * tenths alone. of() turns a stretch of them into a loudness, gated() slides such a stretch along
 * and drops the pauses, and whole() and range() sum up what is left.
 */
#include "engine/media/Loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

namespace engine {

namespace {

// z1 and z2 carry over from sample to sample, so each ear needs filters of its own.
struct Filter {
	double b0, b1, b2, a1, a2, z1 = 0, z2 = 0;
	double operator()(double in)
	{
		double out = b0 * in + z1;
		z1 = b1 * in - a1 * out + z2;
		z2 = b2 * in - a2 * out;
		return out;
	}
};

// Ears and head make heights louder...
Filter shelf(double rate)
{
	double k = std::tan(std::numbers::pi * 1681.974450955533 / rate), q = 0.7071752369554196;
	double high = std::pow(10, 3.999843853973347 / 20), band = std::pow(high, 0.4996667741545416), a0 = 1 + k / q + k * k;
	return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0, 2 * (k * k - 1) / a0,
			(1 - k / q + k * k) / a0};
}

// ...and hardly hear the lowest.
Filter highPass(double rate)
{
	double k = std::tan(std::numbers::pi * 38.13547087602444 / rate), q = 0.5003270373238773, a0 = 1 + k / q + k * k;
	return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

double toLoudness(double energy)
{
	return energy > 0 ? std::max(-0.691 + 10 * std::log10(energy), Loudness::silence) : Loudness::silence;
}

double energyOf(double loudness)
{
	return std::pow(10, (loudness + 0.691) / 10);
}

double meanLoudness(const std::vector<double> &all)
{
	// Averages energies, not decibels: -20 and -30 give about -22.6, not -25.
	double sum = 0;
	for (double one : all)
		sum += energyOf(one);
	return all.empty() ? Loudness::silence : toLoudness(sum / static_cast<double>(all.size()));
}

} // namespace

Loudness::Loudness(const std::vector<float> &samples, double rate)
{
	auto tenth = static_cast<size_t>(rate / 10);
	// The extra tenth takes the samples left over at the end. The rate must be at least 10, or a
	// tenth would hold no samples.
	tenths_.assign(samples.size() / 2 / tenth + 1, 0);
	for (size_t ear = 0; ear < 2; ear++) {
		Filter first = shelf(rate), second = highPass(rate);
		for (size_t at = 0; 2 * at + ear < samples.size(); at++) {
			double heard = second(first(samples[2 * at + ear]));
			tenths_[at / tenth] += heard * heard / static_cast<double>(tenth);
		}
	}
}

double Loudness::of(size_t begin, size_t count) const
{
	auto from = tenths_.begin() + static_cast<std::ptrdiff_t>(begin);
	auto to = tenths_.begin() + static_cast<std::ptrdiff_t>(std::min(begin + count, tenths_.size()));
	// Divides by the full count even where the end cuts the stretch short.
	return toLoudness(std::accumulate(from, to, 0.0) / static_cast<double>(count));
}

double Loudness::loudest() const
{
	double most = silence;
	for (size_t i = 0; i < tenths_.size(); i++)
		most = std::max(most, of(i, 4));
	return most;
}

std::vector<double> Loudness::gated(size_t count, double below) const
{
	std::vector<double> all;
	for (size_t i = 0; i + count <= tenths_.size(); i++)
		if (double one = of(i, count); one > -70)
			all.push_back(one);
	// The second gate depends on the first: the mean is taken without the near silence, then
	// whatever lies too far below it goes too.
	double least = meanLoudness(all) - below;
	std::erase_if(all, [least](double one) { return one < least; });
	return all;
}

double Loudness::whole() const
{
	return meanLoudness(gated(4, 10));
}

double Loudness::range() const
{
	auto all = gated(30, 20);
	if (all.empty())
		return 0;
	std::sort(all.begin(), all.end());
	// Takes the nearest one in sorted order: of 21 values, 0.95 picks index 19 and 0.1 index 2.
	auto at = [&](double part) { return all[static_cast<size_t>(part * static_cast<double>(all.size() - 1) + 0.5)]; };
	return at(0.95) - at(0.1);
}

} // namespace engine
