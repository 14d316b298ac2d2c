/*
 * Makes rotations from axes, directions, matrices and Euler angles, reads them back, and joins or
 * blends them. Turning functions build a second quaternion with fromAxisAngle_s and combine it
 * through multiply_s, while those that start from axes or a view direction pass through a Mat3 and
 * fromMat3_s. The formulas for rotations expect length 1, and q and -q stand for the same
 * rotation.
 */
#include "app/common/math/Quat.h"

namespace game::math {

Quat &Quat::multiply_s(Quat &out, const Quat &a, const Quat &b)
{
	return out = {a.x * b.w + a.w * b.x + a.y * b.z - a.z * b.y, a.y * b.w + a.w * b.y + a.z * b.x - a.x * b.z,
				  a.z * b.w + a.w * b.z + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Quat &Quat::invert_s(Quat &out, const Quat &a)
{
	// The length is read before conjugate writes, since out may be a. A quaternion of all 0 stays
	// 0 instead of dividing by zero.
	double square = a.lengthSqr();
	return conjugate(out, a).multiplyScalar(square > 0 ? 1 / square : 0);
}

Quat &Quat::calculateW_s(Quat &out, const Quat &a)
{
	// The given w is ignored and the new one is not negative. abs keeps the root real when
	// rounding takes the squares just above 1.
	return out = {a.x, a.y, a.z, std::sqrt(std::abs(1 - a.x * a.x - a.y * a.y - a.z * a.z))};
}

Quat &Quat::rotateAroundLocal_s(Quat &out, const Quat &rot, const Vec3 &axis, double rad)
{
	Quat turn;
	return multiply_s(out, rot, fromAxisAngle_s(turn, axis, rad));
}

Quat &Quat::rotateAround_s(Quat &out, const Quat &rot, const Vec3 &axis, double rad)
{
	Quat back;
	Vec3 own;
	// Brings the world axis into the frame of rot, so that the local turn on the right has the
	// effect of a world turn on the left.
	return rotateAroundLocal_s(out, rot, Vec3::transformQuat_s(own, axis, invert_s(back, rot)), rad);
}

Quat &Quat::rotationTo_s(Quat &out, const Vec3 &a, const Vec3 &b)
{
	double d = a.dot(b);
	Vec3 axis;
	if (d > 0.999999)
		return identity(out);
	// Opposite vectors leave no axis, and 1 + d nears 0, so a half turn about some perpendicular
	// serves. The product with X fails if a lies along X; then Y is used.
	if (d < -0.999999) {
		if (Vec3::cross_s(axis, Vec3::UNIT_X, a).length() < EPSILON)
			Vec3::cross_s(axis, Vec3::UNIT_Y, a);
		return fromAxisAngle_s(out, axis.normalize(), PI);
	}
	Vec3::cross_s(axis, a, b);
	// Normalizing halves the angle: X to Y gives (0, 0, 1, 1), then z = w = 0.707, a quarter turn
	// about Z.
	return (out = {axis.x, axis.y, axis.z, 1 + d}).normalize();
}

Quat &Quat::fromAxisAngle_s(Quat &out, const Vec3 &axis, double rad)
{
	double s = std::sin(rad / 2);
	return out = {s * axis.x, s * axis.y, s * axis.z, std::cos(rad / 2)};
}

double Quat::getAxisAngle_s(Vec3 &outAxis, const Quat &q)
{
	// Rounding can take w just past 1, where acos gives NaN. Without a turn the axis is free, and
	// X is given.
	double angle = 2 * std::acos(std::clamp(q.w, -1.0, 1.0)), s = std::sin(angle / 2);
	outAxis = s != 0 ? Vec3(q.x / s, q.y / s, q.z / s) : Vec3::UNIT_X;
	return angle;
}

Quat &Quat::fromAxes_s(Quat &out, const Vec3 &xAxis, const Vec3 &yAxis, const Vec3 &zAxis)
{
	// The axes must be at right angles, of length 1 and right-handed.
	return fromMat3_s(out, {xAxis.x, xAxis.y, xAxis.z, yAxis.x, yAxis.y, yAxis.z, zAxis.x, zAxis.y, zAxis.z}).normalize();
}

Quat &Quat::fromViewUp_s(Quat &out, const Vec3 &view, const Vec3 &up)
{
	Mat3 basis;
	return fromMat3_s(out, Mat3::fromViewUp_s(basis, view, up)).normalize();
}

Quat &Quat::fromMat3_s(Quat &out, const Mat3 &m)
{
	// The trace is 4ww - 1. Each branch divides by a component that is large enough, w here or
	// else the largest of x, y and z, to keep precision. The identity has trace 3, so s = 0.25 and
	// w = 1.
	double trace = m.m00 + m.m04 + m.m08;
	if (trace > 0) {
		double s = 0.5 / std::sqrt(trace + 1);
		return out = {(m.m05 - m.m07) * s, (m.m06 - m.m02) * s, (m.m01 - m.m03) * s, 0.25 / s};
	}
	if (m.m04 < m.m00 && m.m08 < m.m00) {
		double s = 2 * std::sqrt(1 + m.m00 - m.m04 - m.m08);
		return out = {0.25 * s, (m.m03 + m.m01) / s, (m.m06 + m.m02) / s, (m.m05 - m.m07) / s};
	}
	if (m.m08 < m.m04) {
		double s = 2 * std::sqrt(1 + m.m04 - m.m00 - m.m08);
		return out = {(m.m03 + m.m01) / s, 0.25 * s, (m.m07 + m.m05) / s, (m.m06 - m.m02) / s};
	}
	double s = 2 * std::sqrt(1 + m.m08 - m.m00 - m.m04);
	return out = {(m.m06 + m.m02) / s, (m.m07 + m.m05) / s, 0.25 * s, (m.m01 - m.m03) / s};
}

Vec3 &Quat::toAxis(Vec3 &out, const Quat &q, int column)
{
	Mat3 m;
	m.fromQuat(q);
	// A column of the matrix is where the turn takes that axis.
	return out = {m.at(column, 0), m.at(column, 1), m.at(column, 2)};
}

// Degrees to radians and halved at once, as quaternions hold half angles.
static constexpr double HALF_DEGREE = PI / 360, TO_DEGREES = 180 / PI;

Quat &Quat::fromEuler_s(Quat &out, double x, double y, double z)
{
	double sx = std::sin(x * HALF_DEGREE), sy = std::sin(y * HALF_DEGREE), sz = std::sin(z * HALF_DEGREE);
	double cx = std::cos(x * HALF_DEGREE), cy = std::cos(y * HALF_DEGREE), cz = std::cos(z * HALF_DEGREE);
	return out = {sx * cy * cz + cx * sy * sz, cx * sy * cz + sx * cy * sz, cx * cy * sz - sx * sy * cz,
				  cx * cy * cz - sx * sy * sz};
}

Vec3 &Quat::toEuler_s(Vec3 &out, const Quat &q, bool outerZ)
{
	// Half the sine of the attitude. From about 89.9 degrees on, bank and heading turn about
	// nearly the same axis, so the bank is set to 0 and outerZ has no effect.
	double test = q.x * q.y + q.z * q.w;
	if (std::abs(test) > 0.499999)
		return out = {0, std::copysign(2, test) * std::atan2(q.x, q.w) * TO_DEGREES, std::copysign(90, test)};
	out = {std::atan2(2 * (q.x * q.w - q.y * q.z), 1 - 2 * (q.x * q.x + q.z * q.z)),
		   std::atan2(2 * (q.y * q.w - q.x * q.z), 1 - 2 * (q.y * q.y + q.z * q.z)), std::asin(2 * test)};
	out.multiplyScalar(TO_DEGREES);
	if (outerZ) {
		// (10, 20, 30) becomes (-170, -160, 150). The small addend makes a zero with rounding
		// noise count as positive.
		auto halfTurn = [](double angle) { return std::copysign(180, angle + 0.000001); };
		out = {out.x - halfTurn(out.x), out.y - halfTurn(out.y), halfTurn(out.z) - out.z};
	}
	return out;
}

Quat &Quat::slerp_s(Quat &out, const Quat &a, const Quat &b, double t)
{
	// A negative cosine means that -b, the same rotation, is nearer to a.
	double cosine = a.dot(b), side = cosine < 0 ? -1 : 1; // the shorter way round
	double fromA = 1 - t, fromB = t;
	cosine *= side;
	// For nearly equal rotations sin(omega) is close to 0, so the plain linear weights stay.
	if (1 - cosine > EPSILON) {
		double omega = std::acos(cosine);
		fromA = std::sin((1 - t) * omega) / std::sin(omega);
		fromB = std::sin(t * omega) / std::sin(omega);
	}
	return each(out, [&](double p, double q) { return fromA * p + fromB * side * q; }, a, b);
}

Quat &Quat::sqlerp_s(Quat &out, const Quat &a, const Quat &b, const Quat &c, const Quat &d, double t)
{
	Quat ends, middle;
	// The last weight is 0 at t = 0 and 1, and 0.5 halfway: the path starts at a, ends at d and is
	// only drawn towards b and c.
	return slerp_s(out, slerp_s(ends, a, d, t), slerp_s(middle, b, c, t), 2 * t * (1 - t));
}

} // namespace game::math
