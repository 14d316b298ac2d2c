/*
 * Vector helpers, and noise that can be repeated. hashed() turns whole numbers into one value, and
 * noise() blends neighbours from a table that mixed() fills once, so equal input gives equal
 * output.
 */
#pragma once

#include "engine/art/Solids.h"

// What the shapes and the painting of solids both reckon with.
namespace engine::solids {

using Vec = Solids::Vec;

inline float dot(Vec a, Vec b)
{
	return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Vec cross(Vec a, Vec b)
{
	return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline Vec normalized(Vec v)
{
	float length = std::sqrt(dot(v, v));
	// A vector without length becomes straight up instead of a division by zero.
	return length > 0 ? v * (1 / length) : Vec{0, 1, 0};
}
inline float radians(float degrees)
{
	return degrees * float(M_PI) / 180;
}

inline uint32_t mixed(uint32_t x)
{
	x ^= x >> 16;
	x *= 0x7feb352d;
	x ^= x >> 15;
	x *= 0x846ca68b;
	return x ^ x >> 16;
}
inline float hashed(int x, int y, int z = 0)
{
	return float(mixed(uint32_t(x) * 73856093u ^ uint32_t(y) * 19349663u ^ uint32_t(z) * 83492791u) & 0xffff) / 65535.0f;
}

inline int whole(float v)
{
	// int() cuts towards zero, so values below it need one less: -0.5 gives 0, then -1, while -2
	// stays -2.
	int i = int(v);
	return i - (v < float(i));
}
inline float smooth(float f)
{
	return f * f * (3 - 2 * f);
}

// Uneven values 0 to 1, a unit apart. They repeat after 256 units.
struct Lattice {
	uint8_t value[256 * 256];
	Lattice()
	{
		for (uint32_t i = 0; i < std::size(value); i++)
			value[i] = uint8_t(mixed(i + 77));
	}
	// The masks wrap negative places as well: -1 reads 255.
	float at(int x, int y) const { return float(value[(y & 255) << 8 | (x & 255)]); }
};
inline const Lattice lattice;

inline float noise(float x, float y)
{
	int ix = whole(x), iy = whole(y);
	float fx = smooth(x - float(ix)), fy = smooth(y - float(iy));
	float a = lattice.at(ix, iy), b = lattice.at(ix + 1, iy), c = lattice.at(ix, iy + 1), d = lattice.at(ix + 1, iy + 1);
	float low = a + (b - a) * fx, high = c + (d - c) * fx;
	return (low + (high - low) * fy) * (1 / 255.0f);
}
inline float noise(float x, float y, float z)
{
	int iz = whole(z);
	float fz = smooth(z - float(iz)), shiftX = float(iz * 37),
		  shiftY = float(iz * 101); // each layer is another part of the lattice
	// The second layer has the shift that the first gets at iz + 1, so nothing jumps where z
	// passes a whole number.
	float front = noise(x + shiftX, y + shiftY);
	return front + (noise(x + shiftX + 37, y + shiftY + 101) - front) * fz;
}

} // namespace engine::solids
