/*
 * Gives the path code its vector, a plain value of three doubles, and the few number helpers it
 * needs to blend and clamp. The operators with a number widen it to a vector and go through those
 * for two vectors, so the arithmetic is written once. Nothing here keeps state; results are
 * returned as new values, except that normalize changes its own vector.
 */
#pragma once

#include "engine/base/Value.h"

#include <cmath>

namespace game::spline {

// A point of a path. Operators work on each coordinate; a number counts for all three.
struct Vector3 {
	double x = 0, y = 0, z = 0;

	Vector3() = default;
	constexpr Vector3(double px, double py, double pz = 0) : x(px), y(py), z(pz) {}
	static Vector3 of(const engine::Value &record) // {x, y, z} or a list of up to three numbers
	{
		if (record.isList())
			return {record.at(1).toReal(), record.at(2).toReal(), record.at(3).toReal()};
		return {record["x"].toReal(), record["y"].toReal(), record["z"].toReal()};
	}

	friend Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
	friend Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
	// Neither a dot nor a cross product: (1, 2, 3) * (4, 5, 6) is (4, 10, 18).
	friend Vector3 operator*(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
	friend Vector3 operator/(Vector3 a, Vector3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
	friend Vector3 operator+(Vector3 a, double f) { return a + Vector3(f, f, f); }
	friend Vector3 operator-(Vector3 a, double f) { return a - Vector3(f, f, f); }
	friend Vector3 operator*(Vector3 a, double f) { return a * Vector3(f, f, f); }
	friend Vector3 operator/(Vector3 a, double f) { return a / Vector3(f, f, f); }
	friend Vector3 operator+(double f, Vector3 a) { return Vector3(f, f, f) + a; }
	friend Vector3 operator-(double f, Vector3 a) { return Vector3(f, f, f) - a; }
	friend Vector3 operator*(double f, Vector3 a) { return Vector3(f, f, f) * a; }
	friend Vector3 operator/(double f, Vector3 a) { return Vector3(f, f, f) / a; }
	// Compares exactly, without tolerance, so results that differ by rounding are unequal.
	friend bool operator==(const Vector3 &, const Vector3 &) = default;

	double magnitude() const { return std::sqrt(x * x + y * y + z * z); }
	Vector3 normalized() const // what is too short has no direction and gives zero
	{
		double length = magnitude();
		// The limit avoids dividing by almost nothing. Path code relies on the zero when two
		// points coincide.
		return length > 1e-5f ? *this / length : Vector3();
	}
	void normalize() { *this = normalized(); }
	static Vector3 Lerp(Vector3 a, Vector3 b, double t);
	// The order counts: right with up gives forward, up with right gives back.
	static Vector3 Cross(Vector3 a, Vector3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

	static const Vector3 zero, one, up, down, left, right, forward, back;
};

// Defined out here because the type is still incomplete within its own body.
inline constexpr Vector3 Vector3::zero{0, 0, 0}, Vector3::one{1, 1, 1}, Vector3::up{0, 1, 0}, Vector3::down{0, -1, 0},
	Vector3::left{-1, 0, 0}, Vector3::right{1, 0, 0}, Vector3::forward{0, 0, 1}, Vector3::back{0, 0, -1};

namespace Mathf {
inline double Clamp(double value, double min, double max)
{
	return value < min ? min : value > max ? max : value;
}
inline double Clamp01(double value)
{
	return Clamp(value, 0, 1);
}
inline double Repeat(double t, double length)
{
	// Rounds down, so negative numbers come out positive too: -20 with a length of 360 gives 340.
	// The clamp catches rounding at the edges.
	return Clamp(t - std::floor(t / length) * length, 0, length);
}
inline double LerpAngle(double a, double b, double t) // degrees, the short way round
{
	// From 10 to 350 the way is 340, taken as -20. The result isn't brought back into one turn:
	// 350 to 10 ends at 370.
	double way = Repeat(b - a, 360);
	return a + (way > 180 ? way - 360 : way) * Clamp01(t);
}
} // namespace Mathf

inline Vector3 Vector3::Lerp(Vector3 a, Vector3 b, double t)
{
	// Doesn't go beyond the ends: t = 1.5 gives b.
	return a + (b - a) * Mathf::Clamp01(t);
}

} // namespace game::spline
