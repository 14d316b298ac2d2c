/*
 * Draws random numbers from one generator per thread, seeded from the system's random device;
 * seeding therefore affects the calling thread alone.
 */
#include "engine/base/Random.h"

#include <random>

namespace engine {

static std::mt19937 &source()
{
	thread_local std::mt19937 generator(std::random_device{}());
	return generator;
}

double randomReal()
{
	// The generator's largest number is 4294967295, so the quotient stays below 1.
	return source()() / 4294967296.0;
}

int randomWhole(int from, int to)
{
	return from >= to ? from : std::uniform_int_distribution<int>(from, to)(source());
}

void seedRandom(uint32_t seed)
{
	source().seed(seed);
}

} // namespace engine
