/*
 * Derives the name of a picture's alpha texture from the picture's own name, then binds what is
 * loaded under it to a program state as the mask.
 */
#include "engine/draw/alphaTexture.h"

#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"

namespace engine {

Ref<Texture> alphaTextureOf(const Ref<Texture> &texture)
{
	if (!texture || texture->name().empty())
		return {};
	std::string name = texture->name();
	size_t ending = name.ends_with(".png") ? name.size() - 4 : name.size();
	return director().pictures().load(name.substr(0, ending) + "@alpha.png");
}

Ref<ProgramState> withSeparateAlpha(const Ref<Texture> &texture)
{
	Ref<Texture> alpha = alphaTextureOf(texture);
	if (!alpha)
		return {};
	auto state = make<ProgramState>(director().pictures().programNamed("normal_pkm"));
	state->set("mask_texture", alpha);
	return state;
}

} // namespace engine
