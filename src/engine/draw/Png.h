#pragma once

#include "engine/draw/Texture.h"

#include <string_view>

namespace engine {

std::optional<Pixels> readPng(std::string_view bytes); // nothing when it is none or broken
std::string writePng(const Pixels &pixels, bool alpha = true);
std::optional<Pixels> loadPng(const std::string &path); // a name for files(), or an absolute one; a broken file is reported
bool savePng(const std::string &path, const Pixels &pixels, bool alpha = true);

} // namespace engine
