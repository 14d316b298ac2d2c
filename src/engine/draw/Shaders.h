#pragma once

#include <string>

// The texts of GPU programs. What every program has is declared before its own text, so that this need not:
//
//	vertex stage    attributes a_position (in world points), a_texCoord, a_color (premultiplied); u_projection;
//	                an empty text stands for the plain stage
//	fragment stage  u_texture, picture(): the texture's colour here, or white for things without a texture
//	both            varyings v_texCoord and v_color; u_time, seconds since the start; u_age, since the state was made
//
//	meshes in space besides a_normal, u_toEye; a_position is the mesh's own place, u_projection takes it into the picture.
//	                Both are where the joints of a figure with bones have taken them
//
// Gray, masks and stencils are added after the program's own work, so they reach whatever it draws.
namespace engine::shaders {

enum Variant : unsigned {
	adjusts = 1,
	masked = 2,
	threshold = 4,
	solid = 8,
	soft = 16,
	skinned = 32,
	counted = 64 // see Overdraw.h
};

std::string vertex(const std::string &own, unsigned variant);
std::string fragment(const std::string &own, unsigned variant);

} // namespace engine::shaders
