#pragma once

#include "engine/draw/Program.h"

namespace engine {

// Small devices keep a picture's colours and its alpha in textures of their own. The alpha of "hero.png" is the red of
// "hero@alpha.png" beside it, or of a texture added under that name. Plain sprites don't look for it; who gives his
// picture a program of its own may.
Ref<Texture> alphaTextureOf(const Ref<Texture> &texture); // nothing for the many that have all in one

// Draws such a picture whole: a program that takes the alpha from there. Nothing where there is no such texture.
Ref<ProgramState> withSeparateAlpha(const Ref<Texture> &texture);

} // namespace engine
