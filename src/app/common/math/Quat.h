#pragma once

#include "app/common/math/Mat.h"

namespace game::math {

// A rotation in space: x, y and z are the axis times the sine of half the angle, w is its cosine. a * b turns by b first.
// A new one is all 0; identity() and set() give the one that doesn't turn.
struct Quat : Directed<Quat> {
	double x = 0, y = 0, z = 0, w = 0;
	static constexpr double Quat::*parts[] = {&Quat::x, &Quat::y, &Quat::z, &Quat::w};

	constexpr Quat() = default;
	constexpr Quat(double x_, double y_ = 0, double z_ = 0, double w_ = 0) : x(x_), y(y_), z(z_), w(w_) {}
	template <class Record>
		requires requires(Record r) { r.z + r.w; }
	constexpr Quat(const Record &from) : x(from.x), y(from.y), z(from.z), w(from.w)
	{
	}

	static Quat &identity(Quat &out) { return out = {0, 0, 0, 1}; }
	static Quat &multiply_s(Quat &out, const Quat &a, const Quat &b);
	static Quat &conjugate(Quat &out, const Quat &a) { return out = {-a.x, -a.y, -a.z, a.w}; }
	static Quat &invert_s(Quat &out, const Quat &a);
	static Quat &calculateW_s(Quat &out, const Quat &a); // the w that makes its length 1

	// Turned about its own axes, or about one of the world. Axes have the length 1.
	static Quat &rotateX(Quat &out, const Quat &a, double rad) { return rotateAroundLocal_s(out, a, {1, 0, 0}, rad); }
	static Quat &rotateY(Quat &out, const Quat &a, double rad) { return rotateAroundLocal_s(out, a, {0, 1, 0}, rad); }
	static Quat &rotateZ(Quat &out, const Quat &a, double rad) { return rotateAroundLocal_s(out, a, {0, 0, 1}, rad); }
	static Quat &rotateAroundLocal_s(Quat &out, const Quat &rot, const Vec3 &axis, double rad);
	static Quat &rotateAround_s(Quat &out, const Quat &rot, const Vec3 &axis, double rad);

	static Quat &rotationTo_s(Quat &out, const Vec3 &a, const Vec3 &b); // the shortest way from a to b, both of length 1
	static Quat &fromAxisAngle_s(Quat &out, const Vec3 &axis, double rad);
	static double getAxisAngle_s(Vec3 &outAxis, const Quat &q); // gives the angle
	static Quat &fromAxes_s(Quat &out, const Vec3 &xAxis, const Vec3 &yAxis, const Vec3 &zAxis);
	static Quat &fromViewUp_s(Quat &out, const Vec3 &view, const Vec3 &up = Vec3::UNIT_Y);
	static Quat &fromMat3_s(Quat &out, const Mat3 &m);
	static Vec3 &toAxisX_s(Vec3 &out, const Quat &q) { return toAxis(out, q, 0); }
	static Vec3 &toAxisY_s(Vec3 &out, const Quat &q) { return toAxis(out, q, 1); }
	static Vec3 &toAxisZ_s(Vec3 &out, const Quat &q) { return toAxis(out, q, 2); }

	// Degrees: x the bank, y the heading, z the attitude. A vector is turned about X first, then Z, then Y.
	static Quat &fromEuler_s(Quat &out, double x, double y, double z);
	static Quat &fromAngleZ_s(Quat &out, double z) { return fromEuler_s(out, 0, 0, z); }
	// outerZ: the equal triple whose attitude is beyond 90 degrees. At the poles the bank is part of the heading.
	static Vec3 &toEuler_s(Vec3 &out, const Quat &q, bool outerZ = false);

	static Quat &slerp_s(Quat &out, const Quat &a, const Quat &b, double t);
	static Quat &sqlerp_s(Quat &out, const Quat &a, const Quat &b, const Quat &c, const Quat &d, double t);

	Quat &set(const Quat &other) { return *this = other; }
	Quat &set(double px = 0, double py = 0, double pz = 0, double pw = 1) { return *this = {px, py, pz, pw}; }
	Quat &slerp(const Quat &to, double ratio) { return slerp_s(*this, *this, to, ratio); }
	Vec3 &getEulerAngles(Vec3 &out) const { return toEuler_s(out, *this); }

private:
	static Vec3 &toAxis(Vec3 &out, const Quat &q, int column);
};

} // namespace game::math
