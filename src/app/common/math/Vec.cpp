/*
 * Computes those vector results that need trigonometry, random numbers or text. The static forms
 * that yield a vector fill the out they are given and return it, while rotate() and project()
 * replace the vector they are called on. The projections build on each other: what
 * projectOnPlane_s() leaves is the input less its project_s() part.
 */
#include "app/common/math/Vec.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"

namespace game::math {

Vec2 &Vec2::random_s(Vec2 &out, double scale)
{
	// A randomReal() of 0.25 makes a quarter turn, which gives (0, scale) but for rounding.
	double angle = randomReal() * 2 * PI;
	return out = {std::cos(angle) * scale, std::sin(angle) * scale};
}

double Vec2::angle(const Vec2 &other) const
{
	double squares = lengthSqr() * other.lengthSqr();
	if (lengthSqr() == 0 || other.lengthSqr() == 0) {
		log("Can't get angle between zero vector");
		return 0;
	}
	// Rounding can push the quotient just past 1, where acos gives NaN, hence the clamp.
	return std::acos(std::clamp(dot(other) / std::sqrt(squares), -1.0, 1.0));
}

double Vec2::signAngle(const Vec2 &other) const
{
	// Opposite vectors have a cross product of 0 and so give plus PI.
	return cross(other) < 0 ? -angle(other) : angle(other);
}

Vec2 &Vec2::rotate(double radians)
{
	double c = std::cos(radians), s = std::sin(radians);
	// Both parts are computed from the old x and y before the assignment replaces them.
	return *this = {c * x - s * y, s * x + c * y};
}

Vec2 &Vec2::project(const Vec2 &other)
{
	double square = other.lengthSqr();
	return *this = square > 0 ? other.clone().multiplyScalar(dot(other) / square) : ZERO;
}

std::string Vec2::str_s(const Vec2 &a)
{
	return format("Vec2(%f, %f)", {a.x, a.y});
}

std::string Vec2::toString() const
{
	return format("(%.2f, %.2f)", {x, y});
}

Vec3 &Vec3::random_s(Vec3 &out, double scale)
{
	double phi = randomReal() * 2 * PI, cosTheta = randomReal() * 2 - 1;
	// Taking the height evenly from -1 to 1, not the angle, keeps points from crowding at the
	// poles.
	double sinTheta = std::sqrt(1 - cosTheta * cosTheta);
	return out = {sinTheta * std::cos(phi) * scale, sinTheta * std::sin(phi) * scale, cosTheta * scale};
}

Vec3 &Vec3::project_s(Vec3 &out, const Vec3 &a, const Vec3 &b)
{
	double square = b.lengthSqr();
	// The limit applies to the squared length, so b counts as short below 0.001.
	return square < 0.000001 ? out = ZERO : multiplyScalar_s(out, b, dot_s(a, b) / square);
}

Vec3 &Vec3::projectOnPlane_s(Vec3 &out, const Vec3 &a, const Vec3 &n)
{
	Vec3 along;
	// The normal need not have length 1: for a = (1, 2, 3) and n = (0, 2, 0), along is (0, 2, 0)
	// and (1, 0, 3) remains.
	return subtract_s(out, a, project_s(along, a, n));
}

Vec3 &Vec3::rotateX_s(Vec3 &out, const Vec3 &v, const Vec3 &o, double angle)
{
	double c = std::cos(angle), s = std::sin(angle), y = v.y - o.y, z = v.z - o.z;
	return out = {v.x, y * c - z * s + o.y, y * s + z * c + o.z};
}

Vec3 &Vec3::rotateY_s(Vec3 &out, const Vec3 &v, const Vec3 &o, double angle)
{
	double c = std::cos(angle), s = std::sin(angle), x = v.x - o.x, z = v.z - o.z;
	return out = {z * s + x * c + o.x, v.y, z * c - x * s + o.z};
}

Vec3 &Vec3::rotateZ_s(Vec3 &out, const Vec3 &v, const Vec3 &o, double angle)
{
	double c = std::cos(angle), s = std::sin(angle), x = v.x - o.x, y = v.y - o.y;
	return out = {x * c - y * s + o.x, x * s + y * c + o.y, v.z};
}

std::string Vec3::toString() const
{
	return format("(%.2f,%.2f,%.2f)", {x, y, z});
}

Vec4 &Vec4::random(Vec4 &out, double scale)
{
	Vec3 point;
	// A Vec3 has no w, so the conversion leaves w at 0.
	return out = Vec3::random_s(point, scale);
}

std::string Vec4::toString() const
{
	return format("(%.2f,%.2f,%.2f,%.2f)", {x, y, z, w});
}

} // namespace game::math
