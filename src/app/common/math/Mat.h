#pragma once

#include "app/common/math/Vec.h"

namespace game::math {

struct Quat;

// A square matrix of N columns, stored column by column. Points are columns on its right, so a * b applies b first.
template <class T, int N> class Matrix : public Numbers<T> {
public:
	static T &identity_s(T &out) { return out = {}; }
	static T &transpose_s(T &out, const T &a)
	{
		T turned;
		for (int c = 0; c < N; c++)
			for (int r = 0; r < N; r++)
				turned.at(c, r) = a.at(r, c);
		return out = turned;
	}
	static T &multiply_s(T &out, const T &a, const T &b)
	{
		T product;
		for (int c = 0; c < N; c++)
			for (int r = 0; r < N; r++) {
				double sum = 0;
				for (int k = 0; k < N; k++)
					sum += a.at(k, r) * b.at(c, k);
				product.at(c, r) = sum;
			}
		return out = product;
	}
	static T &multiplyScalarAndAdd_s(T &out, const T &a, const T &b, double scale) { return T::scaleAndAdd_s(out, a, b, scale); }
	static double determinant_s(const T &a) { return a.determinant(); }
	static T &invert_s(T &out, const T &a) // all 0 when there is no inverse
	{
		double determinant = a.determinant();
		T inverse;
		for (int c = 0; c < N; c++)
			for (int r = 0; r < N; r++)
				inverse.at(c, r) = determinant == 0 ? 0 : a.cofactor(r, c) / determinant;
		return out = inverse;
	}

	T &identity() { return this->self() = {}; }
	T &transpose() { return transpose_s(this->self(), this->self()); }
	T &multiply(const T &other) { return multiply_s(this->self(), this->self(), other); }
	T &invert() { return invert_s(this->self(), this->self()); }

	double &at(int column, int row) { return this->self().*T::parts[column * N + row]; }
	double at(int column, int row) const { return this->self().*T::parts[column * N + row]; }
};

struct Mat4;

// A 3D basis, or a transform of the plane with its translation in m06 and m07.
struct Mat3 : Matrix<Mat3, 3> {
	double m00 = 1, m01 = 0, m02 = 0, m03 = 0, m04 = 1, m05 = 0, m06 = 0, m07 = 0, m08 = 1;
	static constexpr double Mat3::*parts[] = {&Mat3::m00, &Mat3::m01, &Mat3::m02, &Mat3::m03, &Mat3::m04,
											  &Mat3::m05, &Mat3::m06, &Mat3::m07, &Mat3::m08};
	static const Mat3 IDENTITY;

	constexpr Mat3() = default;
	constexpr Mat3(double a, double b, double c, double d, double e, double f, double g, double h, double i)
		: m00(a), m01(b), m02(c), m03(d), m04(e), m05(f), m06(g), m07(h), m08(i)
	{
	}

	// Column by column.
	static Mat3 &set_s(Mat3 &out, double a, double b, double c, double d, double e, double f, double g, double h, double i)
	{
		return out = {a, b, c, d, e, f, g, h, i};
	}
	static Mat3 &multiplyMat4_s(Mat3 &out, const Mat3 &a, const Mat4 &b);

	// a times a move, a scaling or a turn of the plane, and these alone.
	static Mat3 &transform_s(Mat3 &out, const Mat3 &a, const Vec2 &v)
	{
		return multiply_s(out, a, {1, 0, 0, 0, 1, 0, v.x, v.y, 1});
	}
	static Mat3 &scale_s(Mat3 &out, const Mat3 &a, const Vec2 &v) { return multiply_s(out, a, {v.x, 0, 0, 0, v.y, 0, 0, 0, 1}); }
	static Mat3 &rotate_s(Mat3 &out, const Mat3 &a, double rad)
	{
		double c = std::cos(rad), s = std::sin(rad);
		return multiply_s(out, a, {c, s, 0, -s, c, 0, 0, 0, 1});
	}
	static Mat3 &fromTranslation_s(Mat3 &out, const Vec2 &v) { return transform_s(out, {}, v); }
	static Mat3 &fromScaling_s(Mat3 &out, const Vec2 &v) { return scale_s(out, {}, v); }
	static Mat3 &fromRotation_s(Mat3 &out, double rad) { return rotate_s(out, {}, rad); }

	static Mat3 &fromQuat_s(Mat3 &out, const Quat &q);
	static Mat3 &fromMat4_s(Mat3 &out, const Mat4 &a); // its upper left
	// Its third column is the view, its second leans towards up. The identity when view is too short or goes along up.
	static Mat3 &fromViewUp_s(Mat3 &out, const Vec3 &view, const Vec3 &up = Vec3::UNIT_Y);
	static Mat3 *inverseTransposeMat4_s(Mat3 &out, const Mat4 &a); // for normals; null, and out as it was, without an inverse

	Mat3 &set(const Mat3 &other) { return *this = other; }
	Mat3 &scale(const Vec2 &v) { return scale_s(*this, *this, v); }
	Mat3 &rotate(double rad) { return rotate_s(*this, *this, rad); }
	Mat3 &fromQuat(const Quat &q) { return fromQuat_s(*this, q); }
	double determinant() const
	{
		return m00 * (m08 * m04 - m05 * m07) + m01 * (m05 * m06 - m08 * m03) + m02 * (m07 * m03 - m04 * m06);
	}
	double cofactor(int column, int row) const
	{
		int c1 = (column + 1) % 3, c2 = (column + 2) % 3, r1 = (row + 1) % 3, r2 = (row + 2) % 3;
		return at(c1, r1) * at(c2, r2) - at(c2, r1) * at(c1, r2);
	}
	std::string toString() const; // a column a line
};

// A transform in space; m12, m13 and m14 move.
struct Mat4 : Matrix<Mat4, 4> {
	double m00 = 1, m01 = 0, m02 = 0, m03 = 0, m04 = 0, m05 = 1, m06 = 0, m07 = 0;
	double m08 = 0, m09 = 0, m10 = 1, m11 = 0, m12 = 0, m13 = 0, m14 = 0, m15 = 1;
	static constexpr double Mat4::*parts[] = {&Mat4::m00, &Mat4::m01, &Mat4::m02, &Mat4::m03, &Mat4::m04, &Mat4::m05,
											  &Mat4::m06, &Mat4::m07, &Mat4::m08, &Mat4::m09, &Mat4::m10, &Mat4::m11,
											  &Mat4::m12, &Mat4::m13, &Mat4::m14, &Mat4::m15};
	static const Mat4 IDENTITY;

	constexpr Mat4() = default;
	constexpr Mat4(double a, double b = 0, double c = 0, double d = 0, double e = 0, double f = 1, double g = 0, double h = 0,
				   double i = 0, double j = 0, double k = 1, double l = 0, double m = 0, double n = 0, double o = 0, double p = 1)
		: m00(a), m01(b), m02(c), m03(d), m04(e), m05(f), m06(g), m07(h), m08(i), m09(j), m10(k), m11(l), m12(m), m13(n), m14(o),
		  m15(p)
	{
	}

	static Mat4 &set_s(Mat4 &out, double a, double b, double c, double d, double e, double f, double g, double h, double i,
					   double j, double k, double l, double m, double n, double o, double p)
	{
		return out = {a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p};
	}
	static Mat4 *inverseTranspose_s(Mat4 &out, const Mat4 &a); // for normals; null, and out as it was, without an inverse

	static Mat4 &transform_s(Mat4 &out, const Mat4 &a, const Vec3 &v); // moves along a's own axes
	static Mat4 &translate_s(Mat4 &out, const Mat4 &a, const Vec3 &v); // along those outside
	static Mat4 &scale_s(Mat4 &out, const Mat4 &a, const Vec3 &v);
	static Mat4 *rotate_s(Mat4 &out, const Mat4 &a, double rad,
						  const Vec3 &axis); // null, and out as it was, for too short an axis
	static Mat4 &rotateX_s(Mat4 &out, const Mat4 &a, double rad);
	static Mat4 &rotateY_s(Mat4 &out, const Mat4 &a, double rad);
	static Mat4 &rotateZ_s(Mat4 &out, const Mat4 &a, double rad);

	static Mat4 &fromTranslation_s(Mat4 &out, const Vec3 &v) { return translate_s(out, {}, v); }
	static Mat4 &fromScaling_s(Mat4 &out, const Vec3 &v) { return scale_s(out, {}, v); }
	static Mat4 *fromRotation_s(Mat4 &out, double rad, const Vec3 &axis) { return rotate_s(out, {}, rad, axis); }
	static Mat4 &fromXRotation_s(Mat4 &out, double rad) { return rotateX_s(out, {}, rad); }
	static Mat4 &fromYRotation_s(Mat4 &out, double rad) { return rotateY_s(out, {}, rad); }
	static Mat4 &fromZRotation_s(Mat4 &out, double rad) { return rotateZ_s(out, {}, rad); }
	static Mat4 &fromQuat_s(Mat4 &out, const Quat &q);
	static Mat4 &fromRT_s(Mat4 &out, const Quat &q, const Vec3 &v);
	static Mat4 &fromRTS_s(Mat4 &out, const Quat &q, const Vec3 &v, const Vec3 &s);                      // scales, turns, moves
	static Mat4 &fromRTSOrigin_s(Mat4 &out, const Quat &q, const Vec3 &v, const Vec3 &s, const Vec3 &o); // about o

	static Vec3 &getTranslation_s(Vec3 &out, const Mat4 &mat) { return out = {mat.m12, mat.m13, mat.m14}; }
	static Vec3 &getScaling_s(Vec3 &out, const Mat4 &mat);  // a mirrored matrix has x below 0
	static Quat &getRotation_s(Quat &out, const Mat4 &mat); // of one that doesn't scale
	static void toRTS_s(const Mat4 &m, Quat &q, Vec3 &v, Vec3 &s);

	// Projections. The camera looks along -z. minClipZ is the depth of the near plane (-1 or 0; the far one's is 1),
	// projectionSignY -1 turns y over, orientation 1 to 4 turns the picture by 0, 90, 180 and -90 degrees.
	static Mat4 &frustum_s(Mat4 &out, double left, double right, double bottom, double top, double near, double far);
	static Mat4 &perspective_s(Mat4 &out, double fov, double aspect, double near, double far, bool isFOVY = false,
							   double minClipZ = -1, double projectionSignY = 1, int orientation = 1);
	static Mat4 &ortho_s(Mat4 &out, double left, double right, double bottom, double top, double near, double far,
						 double minClipZ = -1, double projectionSignY = 1, int orientation = 1);
	static Mat4 &lookAt_s(Mat4 &out, const Vec3 &eye, const Vec3 &center, const Vec3 &up);

	Mat4 &set(const Mat4 &other) { return *this = other; }
	Mat4 &set() { return *this = {}; }
	Mat4 &zero() { return multiplyScalar_s(*this, {}, 0); }
	Mat4 &translate(const Vec3 &vec) { return translate_s(*this, *this, vec); }
	Mat4 &scale(const Vec3 &vec) { return scale_s(*this, *this, vec); }
	Mat4 *rotate(double rad, const Vec3 &axis) { return rotate_s(*this, *this, rad, axis); }
	Vec3 &getTranslation(Vec3 &out) const { return getTranslation_s(out, *this); }
	Vec3 &getScale(Vec3 &out) const { return getScaling_s(out, *this); }
	Quat &getRotation(Quat &out) const { return getRotation_s(out, *this); }
	Mat4 &fromRTS(const Quat &q, const Vec3 &v, const Vec3 &s) { return fromRTS_s(*this, q, v, s); }
	Mat4 &fromQuat(const Quat &q) { return fromQuat_s(*this, q); }
	double determinant() const;
	double cofactor(int column, int row) const;
	std::string toString() const; // a column a line
};

inline constexpr Mat3 Mat3::IDENTITY;
inline constexpr Mat4 Mat4::IDENTITY;

} // namespace game::math
