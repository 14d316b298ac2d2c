#pragma once

#include "engine/draw/Texture.h"

namespace engine {

Pixels resized(const Pixels &from, int width, int height); // smooth, up to half as large without losing a pixel

} // namespace engine
