#pragma once

#include <cstdint>
#include <vector>

namespace engine {

// Softens coverage: three running means, close to a bell curve that fades over "radius" pixels.
void blur(std::vector<uint8_t> &cover, int width, int height, double radius);

} // namespace engine
