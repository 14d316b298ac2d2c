#pragma once

#include "engine/draw/Texture.h"

namespace engine {

int64_t textureBytes();                               // that all living textures take
bool isOpaque(const Texture &texture);                // nothing can be seen through any pixel of it
std::vector<PixelRect> takeChanges(Texture &texture); // the parts of Texture::changed that have been written since the last time

} // namespace engine
