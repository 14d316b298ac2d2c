/*
 * Builds turns, perspectives and viewpoints as 4 by 4 matrices, and takes matrices apart again
 * into scales and angles. The arrays are written column by column, so each group of four numbers
 * below is one column. degrees() undoes turning(Vec3) and relies on its order of axes and its
 * signs; change them together.
 */
#include "engine/draw/Matrix.h"

namespace engine {

static constexpr double radians = M_PI / 180;

Matrix Matrix::turning(Vec3 axis, double angle)
{
	double length = std::hypot(axis.x, axis.y, axis.z);
	// An axis without length has no direction, so nothing turns.
	if (length == 0)
		return {};
	double x = axis.x / length, y = axis.y / length, z = axis.z / length, c = std::cos(angle), s = std::sin(angle), k = 1 - c;
	Matrix out;
	out.m = {x * x * k + c,
			 y * x * k + z * s,
			 z * x * k - y * s,
			 0,
			 x * y * k - z * s,
			 y * y * k + c,
			 z * y * k + x * s,
			 0,
			 x * z * k + y * s,
			 y * z * k - x * s,
			 z * z * k + c,
			 0,
			 0,
			 0,
			 0,
			 1};
	return out;
}

Matrix Matrix::turning(Vec3 degrees)
{
	if (degrees == Vec3())
		return {};
	// Applied from the right: x, then y, then z. The minus makes z clockwise: 90 degrees take (1,
	// 0, 0) to (0, -1, 0).
	return turning({0, 0, 1}, -degrees.z * radians) * turning({0, 1, 0}, degrees.y * radians) *
		   turning({1, 0, 0}, degrees.x * radians);
}

Matrix Matrix::perspective(double degrees, double aspect, double near, double far)
{
	double f = 1 / std::tan(degrees * radians / 2);
	Matrix out;
	// The -1 puts -z into the divisor, so what is farther gets smaller. After dividing, z = -near
	// comes to -1 and z = -far to 1. With 90 degrees f is 1.
	out.m = {f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / (near - far), -1, 0, 0, 2 * far * near / (near - far), 0};
	return out;
}

Matrix Matrix::looking(Vec3 from, Vec3 to, Vec3 up)
{
	auto cross = [](Vec3 a, Vec3 b) { return Vec3{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; };
	auto unit = [](Vec3 v) {
		double length = std::hypot(v.x, v.y, v.z);
		return length > 0 ? Vec3{v.x / length, v.y / length, v.z / length} : Vec3{0, 0, 1};
	};
	// The viewer looks along -z, so its z axis points back from the target. The result places the
	// viewer in the world; its inverse brings the world before the eye.
	Vec3 back = unit({from.x - to.x, from.y - to.y, from.z - to.z}), right = unit(cross(up, back)), above = cross(back, right);
	Matrix out;
	out.m = {right.x, right.y, right.z, 0, above.x, above.y, above.z, 0, back.x, back.y, back.z, 0, from.x, from.y, from.z, 1};
	return out;
}

Vec3 Matrix::scale() const
{
	// Lengths of the first three columns, so a mirrored axis still gives a positive number.
	return {std::hypot(m[0], m[1], m[2]), std::hypot(m[4], m[5], m[6]), std::hypot(m[8], m[9], m[10])};
}

Vec3 Matrix::degrees() const
{
	Vec3 by = scale();
	if (by.x == 0 || by.y == 0 || by.z == 0)
		return {};
	// In the product z * y * x the first column's third number is minus the sine of y, times the
	// scale. Rounding may push it past 1, where asin gives NaN, hence the clamp.
	double sine = std::clamp(-m[2] / by.x, -1.0, 1.0), x = 0, z = 0;
	if (std::abs(sine) < 0.999999) {
		x = std::atan2(m[6] / by.y, m[10] / by.z);
		z = std::atan2(m[1], m[0]);
	} else { // x and z turn about the same line
		// With y at 90 degrees either way, the numbers used above all vanish. x stays 0 and z
		// takes the whole turn.
		z = std::atan2(-m[4], m[5]);
	}
	return {x / radians, std::asin(sine) / radians, -z / radians};
}

Matrix Matrix::inverse() const
{
	// by the determinants of the upper and lower two rows
	auto two = [&](int a, int b, int row) { return at(a, row) * at(b, row + 1) - at(b, row) * at(a, row + 1); };
	double s0 = two(0, 1, 0), s1 = two(0, 2, 0), s2 = two(0, 3, 0), s3 = two(1, 2, 0), s4 = two(1, 3, 0), s5 = two(2, 3, 0);
	double c0 = two(0, 1, 2), c1 = two(0, 2, 2), c2 = two(0, 3, 2), c3 = two(1, 2, 2), c4 = two(1, 3, 2), c5 = two(2, 3, 2);
	// The determinant. When it is 0 the factor is 0 as well, which clears all numbers instead of
	// dividing by zero. For scaling by (2, 4, 1) it is 8, and the first number becomes 4 / 8 =
	// 0.5.
	double all = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0, f = all == 0 ? 0 : 1 / all;
	auto a = [&](int row, int column) { return at(column, row); };
	Matrix out;
	auto set = [&](int row, int column, double value) { out.at(column, row) = value * f; };
	set(0, 0, a(1, 1) * c5 - a(1, 2) * c4 + a(1, 3) * c3);
	set(0, 1, -a(0, 1) * c5 + a(0, 2) * c4 - a(0, 3) * c3);
	set(0, 2, a(3, 1) * s5 - a(3, 2) * s4 + a(3, 3) * s3);
	set(0, 3, -a(2, 1) * s5 + a(2, 2) * s4 - a(2, 3) * s3);
	set(1, 0, -a(1, 0) * c5 + a(1, 2) * c2 - a(1, 3) * c1);
	set(1, 1, a(0, 0) * c5 - a(0, 2) * c2 + a(0, 3) * c1);
	set(1, 2, -a(3, 0) * s5 + a(3, 2) * s2 - a(3, 3) * s1);
	set(1, 3, a(2, 0) * s5 - a(2, 2) * s2 + a(2, 3) * s1);
	set(2, 0, a(1, 0) * c4 - a(1, 1) * c2 + a(1, 3) * c0);
	set(2, 1, -a(0, 0) * c4 + a(0, 1) * c2 - a(0, 3) * c0);
	set(2, 2, a(3, 0) * s4 - a(3, 1) * s2 + a(3, 3) * s0);
	set(2, 3, -a(2, 0) * s4 + a(2, 1) * s2 - a(2, 3) * s0);
	set(3, 0, -a(1, 0) * c3 + a(1, 1) * c1 - a(1, 2) * c0);
	set(3, 1, a(0, 0) * c3 - a(0, 1) * c1 + a(0, 2) * c0);
	set(3, 2, -a(3, 0) * s3 + a(3, 1) * s1 - a(3, 2) * s0);
	set(3, 3, a(2, 0) * s3 - a(2, 1) * s1 + a(2, 2) * s0);
	return out;
}

} // namespace engine
