#pragma once

#include "engine/draw/Texture.h"

#include <string_view>

namespace engine {

// Nothing when it is none, broken, or has a side of more pixels.
std::optional<Pixels> readJpeg(std::string_view bytes, uint32_t longestSide = 16384);

// For pictures that leave the game: albums and people's friends take these. "" when it can't be written.
std::string writeJpeg(const Pixels &pixels, int quality = 90);
bool saveJpeg(const std::string &path, const Pixels &pixels); // a name for files()

} // namespace engine
