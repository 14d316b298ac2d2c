#pragma once

#include "engine/draw/Texture.h"

#include <string_view>

namespace engine {

// For pictures that leave the game: albums and people's friends take these. "" when it can't be written.
std::string writeJpeg(const Pixels &pixels, int quality = 90);
bool saveJpeg(const std::string &path, const Pixels &pixels); // a name for files()

} // namespace engine
