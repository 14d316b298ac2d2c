#pragma once

#include "engine/draw/Texture.h"

#include <string_view>

namespace engine {

// Nothing when it is none, broken, or has a side of more pixels: no GPU takes larger ones, and a header may lie.
std::optional<Pixels> readPng(std::string_view bytes, uint32_t longestSide = 16384);
std::string writePng(const Pixels &pixels, bool alpha = true);
std::optional<Pixels> readPicture(std::string_view bytes, uint32_t longestSide = 16384); // a PNG or a JPEG
std::optional<Pixels> loadPicture(const std::string &path); // a name for files(), or an absolute one; a broken file is reported
bool savePng(const std::string &path, const Pixels &pixels, bool alpha = true);

} // namespace engine
