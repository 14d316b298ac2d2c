#pragma once

#include <cstdint>

namespace engine {

// Random numbers for what is only looked at: shakes, particles, who speaks first. Another sequence at every start.
// The battle draws its own, seeded ones.
double randomReal();               // at least 0, below 1
int randomWhole(int from, int to); // both may come
void seedRandom(uint32_t seed);    // for tests

} // namespace engine
