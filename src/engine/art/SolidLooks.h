#pragma once

#include "engine/art/SolidMath.h"

namespace engine::solids {

struct Rgb {
	float r = 0, g = 0, b = 0;
	Rgb operator*(float f) const { return {r * f, g * f, b * f}; }
	Rgb operator*(Rgb o) const { return {r * o.r, g * o.g, b * o.b}; }
	Rgb operator+(Rgb o) const { return {r + o.r, g + o.g, b + o.b}; }
};
inline Rgb between(Rgb a, Rgb b, float f)
{
	return a * (1 - f) + b * f;
}
// Light adds up in squares of what a screen shows.
inline Rgb lightOf(Color c)
{
	return Rgb{float(c.r) * float(c.r), float(c.g) * float(c.g), float(c.b) * float(c.b)} * (1 / 65025.0f);
}

// What a surface is like at one of its points, before the light falls on it.
struct Look {
	Rgb color;
	float shine = 0, glow = 0;
	float bump = 0; // turns towards the sun, or away
};

struct Surface {
	Solids::Kind kind;
	float size;
	Rgb color, second;
	explicit Surface(const Solids::Material &m) : kind(m.kind), size(m.size), color(lightOf(m.color)), second(lightOf(m.second))
	{
	}
	Look at(float u, float v, Vec p) const; // u, v: on the surface, along it and up; p: in the world
};

} // namespace engine::solids
