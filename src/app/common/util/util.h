#pragma once

#include "app/common/math/Color.h"
#include "engine/base/Geometry.h"

#include <cstdint>

// Numbers, points and angles. Nothing here changes its arguments.
namespace game::util {
using engine::Vec3; // not that of game::math

// If min is above max, min counts.
inline double clampf(double value, double min, double max)
{
	return std::max(std::min(value, max), min);
}
// Halves go up, also below 0.
inline double round(double v)
{
	return std::floor(v + 0.5);
}
inline double mod(double v, double m) // a place that goes round from 1 to m
{
	double rest = v - std::floor(v / m) * m;
	return rest == 0 ? m : rest;
}
inline double correctZero(double x)
{
	return std::abs(x) <= 1e-14 ? 0 : x;
}

inline bool vec2Equal(Point a, Point b)
{
	return a == b;
}
inline Vec3 vec3(double x, double y, double z)
{
	return {x, y, z};
}
inline Vec3 vec3Add(Vec3 a, Vec3 b)
{
	return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline Vec3 vec3Sub(Vec3 a, Vec3 b)
{
	return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Vec3 vec3Mul(Vec3 v, double factor)
{
	return {v.x * factor, v.y * factor, v.z * factor};
}
// Red, green and blue; fractions and what is beyond 255 stay.
inline math::Color c3bAdd(const math::Color &a, const math::Color &b)
{
	return {a.r + b.r, a.g + b.g, a.b + b.b};
}
inline math::Color c3bSub(const math::Color &a, const math::Color &b)
{
	return {a.r - b.r, a.g - b.g, a.b - b.b};
}
inline math::Color c3bMul(const math::Color &c, double factor)
{
	return {c.r * factor, c.g * factor, c.b * factor};
}

// The way from a to b, clockwise from straight up: right is a quarter turn.
double getRadian(Point a, Point b);
double getAngle(Point a, Point b);                          // in degrees, below 360
Point rotatePoint(Point point, Point anchor, double angle); // clockwise by degrees
Point getEllipsePos(double angle, Point center, double a, double b);
// Whether a point lies in the shape of four corners, where y runs down.
bool quadContainsPointGL(Point left, Point top, Point right, Point bottom, Point point);

// Turns colours about the grey axis: three rows of three.
std::vector<double> hueMatrix(double radian);

// Whole numbers from 0 in bases from 2 to 17, with the digits 0 to 9 and A to G. What is no digit counts 0.
std::string ConvertDecimalToX(uint64_t dec, int base);
uint64_t ConvertXString2Decimal(std::string_view text, int base);

int64_t gcd(int64_t a, int64_t b);
int64_t gcdTable(const std::vector<int64_t> &list); // 0 for none
// Every run of neighbours, each longer one followed by its two ends alone.
std::vector<std::vector<int64_t>> combination(const std::vector<int64_t> &list);
int64_t sumArray(const std::vector<int64_t> &list);

} // namespace game::util

namespace game {

inline Size CCSizeAdd(Size size, double w, double h)
{
	return {size.width + w, size.height + h};
}
inline Size CCSizeMul(Size size, double w, double h)
{
	return {size.width * w, size.height * h};
}

} // namespace game
