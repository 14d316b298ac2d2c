/*
 * Works out what a surface looks like at one of its points, before any light falls on it.
 * Surface::at() goes by the kind: masonry, boards and stripes are laid out in u and v, measured by
 * the material's size, while leaves, rock, water and grass take their noise from the place in the
 * world. It keeps no state, so the same point gives the same look each time.
 */
#include "engine/art/SolidLooks.h"

namespace engine::solids {

Look Surface::at(float u, float v, Vec p) const
{
	using Kind = Solids::Kind;
	// Stone, tiles, planks, thatch and cloth divide by it, so it must not be zero for them; for
	// alp it is a height.
	const float s = size;
	switch (kind) {
	case Kind::plain: return {color * (0.94f + 0.12f * noise(p.x * 0.2f, p.y * 0.2f, p.z * 0.2f))};
	case Kind::plaster: {
		float stain = noise(u * 0.09f, v * 0.12f + 7), fine = noise(u * 0.8f, v * 0.8f);
		return {color * (0.84f + 0.22f * stain + 0.06f * fine)};
	}
	case Kind::marble: {
		// Darkest where the noise passes 0.5, and at full brightness from a sixth away on either
		// side.
		float vein = std::abs(noise(u * 0.11f + v * 0.06f, v * 0.13f) - 0.5f);
		return {color * (0.92f + 0.1f * std::min(1.0f, vein * 6)), 0.12f};
	}
	case Kind::stone: {
		float row = v / s;
		int r = whole(row);
		// Odd rows start half a stone over, and chance adds up to 0.22, so that joints don't line
		// up. This goes on below zero because whole() rounds down.
		float column = u / (s * 1.9f) + (r & 1 ? 0.5f : 0.0f) + 0.22f * hashed(r, 3);
		int c = whole(column);
		float fx = column - float(c), fy = row - float(r), tone = hashed(c, r, 5);
		// In units: with size 10 a stone is 19 by 10, and a joint 1.1 wide.
		float joint = std::min(std::min(fx, 1 - fx) * 1.9f, std::min(fy, 1 - fy)) * s; // from the nearest joint
		float light = 0.86f + 0.26f * tone + (fy > 0.6f ? 0.05f : 0);
		Rgb stone = tone > 0.86f ? between(color, second, 0.4f) : color;
		return {stone * (joint < 0.55f ? 0.62f : light)};
	}
	case Kind::tiles: {
		float row = v / s;
		int r = whole(row);
		float column = u / (s * 0.95f) + (r & 1 ? 0.5f : 0.0f);
		int c = whole(column);
		float fx = column - float(c) - 0.5f, fy = row - float(r);
		// fx runs from -0.5 to 0.5, so the edge rises from 0 in the middle to 0.275 of a row at
		// the sides.
		float lip = fx * fx * 1.1f; // tiles are round below
		float tone = hashed(c, r, 9);
		float light = 0.74f + 0.34f * tone;
		if (fy < lip) { // the one below shows, in the shadow
			light *= 0.62f;
		} else {
			light *= 1.12f - 0.42f * fy;
			if (std::abs(fx) > 0.44f)
				light *= 0.78f;
		}
		return {between(color, second, tone > 0.8f ? 0.3f : 0) * light, 0.05f};
	}
	case Kind::planks: {
		float column = u / s;
		int c = whole(column);
		float fx = column - float(c), grain = noise(u * 1.4f, v * 0.12f + float(c) * 17);
		return {color * ((fx < 0.1f ? 0.55f : 1.0f) * (0.78f + 0.2f * hashed(c, 1) + 0.22f * grain))};
	}
	case Kind::thatch: {
		float straw = noise(u * 1.6f, v * 0.16f), layer = v / (s * 2) - float(whole(v / (s * 2)));
		return {between(second, color, straw) * (0.8f + 0.34f * (1 - layer))};
	}
	case Kind::leaf: {
		float clump = noise(p.x * 0.16f, p.y * 0.16f, p.z * 0.16f), leaf = noise(p.x * 0.55f, p.y * 0.6f, p.z * 0.55f);
		return {between(color, second, leaf * 0.75f) * (0.62f + 0.42f * clump + 0.34f * leaf), 0, 0, (leaf - 0.5f) * 1.1f};
	}
	case Kind::rock: {
		float layer = noise(p.x * 0.045f, p.y * 0.22f, p.z * 0.045f), fine = noise(p.x * 0.3f, p.y * 0.35f, p.z * 0.3f);
		return {between(color, second, layer) * (0.78f + 0.36f * fine), 0, 0, (fine - 0.5f) * 0.5f};
	}
	case Kind::alp: { // rock, and snow from a height on
		float fine = noise(p.x * 0.06f, p.y * 0.08f, p.z * 0.06f), line = noise(p.x * 0.03f, p.z * 0.03f) * 60 + fine * 40;
		// line runs from 0 to 100, so with size 200 the snow begins somewhere between 150 and 250.
		bool snow = p.y > s + line - 50;
		return {(snow ? second : color) * (0.82f + 0.3f * fine), 0, 0, (fine - 0.5f) * (snow ? 0.25f : 0.6f)};
	}
	case Kind::metal: return {color * (0.9f + 0.2f * noise(u * 0.3f, v * 0.3f)), 0.85f};
	case Kind::glow: return {between(second, color, 0.75f), 0, 1.6f};
	case Kind::cloth: {
		float column = u / s;
		return {(whole(column) & 1 ? second : color) * (0.94f + 0.1f * noise(u * 0.3f, v * 0.3f))};
	}
	case Kind::water: {
		float wave = noise(p.x * 0.09f, p.z * 0.3f), fine = noise(p.x * 0.3f, p.z * 0.9f);
		return {between(color, second, std::clamp((wave + fine * 0.5f - 0.75f) * 2.2f, 0.0f, 1.0f)), 0.3f};
	}
	case Kind::grass: {
		float wide = noise(p.x * 0.011f, p.z * 0.011f), patch = noise(p.x * 0.035f + 9, p.z * 0.035f),
			  fine = noise(p.x * 0.45f, p.z * 0.3f);
		float tuft = noise(p.x * 0.16f, p.z * 0.12f + 40);
		return {between(color, second, std::clamp(wide * 0.9f + patch * 0.6f - 0.25f, 0.0f, 1.0f)) *
				(0.9f + 0.14f * fine - (tuft > 0.78f ? 0.14f : 0))};
	}
	}
	return {color};
}

} // namespace engine::solids
