/*
 * Defines vectors of two, three and four doubles and the arithmetic they share. The template works
 * part by part through each() and hands every result back as the concrete type, while the structs
 * add storage and whatever depends on the number of parts. Static forms that yield a vector write
 * it into out and return it, so that calls can be nested or chained. Matrices and quaternions are
 * template parameters read by field name, which keeps this header free of their types. The vector
 * constants are declared in the structs and defined at the end.
 */
#pragma once

#include "app/common/math/Numbers.h"

namespace game::math {

// T is the struct that derives from this template, so results keep their own type without virtual
// calls. T is still incomplete when the base is instantiated; its members may therefore be used
// inside method bodies, but not in the class body itself.
template <class T> class Vector : public Directed<T> {
	using Numbers<T>::each;

public:
	static T &multiply_s(T &out, const T &a, const T &b)
	{
		return each(out, [](double p, double q) { return p * q; }, a, b);
	}
	static T &divide_s(T &out, const T &a, const T &b)
	{
		return each(out, [](double p, double q) { return p / q; }, a, b);
	}
	static T &ceil_s(T &out, const T &a)
	{
		return each(out, [](double p) { return std::ceil(p); }, a);
	}
	static T &floor_s(T &out, const T &a)
	{
		return each(out, [](double p) { return std::floor(p); }, a);
	}
	static T &round_s(T &out, const T &a)
	{
		// Halves go up, also below 0: -2.5 becomes -2, where std::round would give -3.
		return each(out, [](double p) { return std::floor(p + 0.5); }, a);
	}
	static T &min_s(T &out, const T &a, const T &b)
	{
		return each(out, [](double p, double q) { return std::min(p, q); }, a, b);
	}
	static T &max_s(T &out, const T &a, const T &b)
	{
		return each(out, [](double p, double q) { return std::max(p, q); }, a, b);
	}
	static T &negate_s(T &out, const T &a)
	{
		return each(out, [](double p) { return -p; }, a);
	}
	static T &inverse_s(T &out, const T &a)
	{
		// A part of 0 becomes infinity here; inverseSafe_s() is the form that avoids this.
		return each(out, [](double p) { return 1 / p; }, a);
	}
	static T &inverseSafe_s(T &out, const T &a) // 0 for what is nearly 0
	{
		return each(out, [](double p) { return std::abs(p) < EPSILON ? 0 : 1 / p; }, a);
	}
	static double squaredDistance_s(const T &a, const T &b)
	{
		T between;
		// Leaves out the root, which is enough for comparing distances: (0, 0) and (3, 4) give 25
		// here and 5 from distance_s().
		return T::lengthSqr_s(T::subtract_s(between, a, b));
	}
	static double distance_s(const T &a, const T &b) { return std::sqrt(squaredDistance_s(a, b)); }
	// Both vectors come by value, because they are normalized here and the caller's must stay as
	// they are.
	static double angle_s(T a, T b) // 0 when either has no direction
	{
		if (a.lengthSqr() == 0 || b.lengthSqr() == 0)
			return 0;
		// The clamp catches products such as 1.0000000000000002, which rounding can produce for
		// parallel vectors and for which acos gives NaN.
		return std::acos(std::clamp(T::dot_s(a.normalize(), b.normalize()), -1.0, 1.0));
	}

	T &multiply(const T &other) { return multiply_s(this->self(), this->self(), other); }
	T &divide(const T &other) { return divide_s(this->self(), this->self(), other); }
	T &negative() { return negate_s(this->self(), this->self()); }
	// Limits each part on its own. The upper limit is applied last and wins where the two cross: 1
	// with a minimum of 4 and a maximum of 2 first becomes 4, then 2.
	T &clampf(const T &minInclusive, const T &maxInclusive)
	{
		max_s(this->self(), this->self(), minInclusive);
		return min_s(this->self(), this->self(), maxInclusive);
	}
};

struct Vec2 : Vector<Vec2> {
	double x = 0, y = 0;
	// Member pointers in the order of the parts, so that generic code can reach a part by its
	// index. A new part has to be added here as well.
	static constexpr double Vec2::*parts[] = {&Vec2::x, &Vec2::y};
	static const Vec2 ZERO, ONE, NEG_ONE, UNIT_X, UNIT_Y;

	constexpr Vec2() = default;
	constexpr Vec2(double x_, double y_) : x(x_), y(y_) {}
	// Accepts any record whose x and y can be added, and does so implicitly: a Vec3 passed where a
	// Vec2 is expected silently loses its z. Copying a Vec2 still uses the ordinary copy
	// constructor, which is preferred to a template that fits equally well.
	template <class Record>
		requires requires(Record r) { r.x + r.y; }
	constexpr Vec2(const Record &from) : x(from.x), y(from.y)
	{
	}

	static Vec2 &set_s(Vec2 &out, double x, double y) { return out = {x, y}; }
	template <class Out> static Out &cross_s(Out &out, const Vec2 &a, const Vec2 &b) // into one of three parts
	{
		out.x = out.y = 0;
		// Two flat vectors have a cross product along z alone: (1, 0) and (0, 1) give (0, 0, 1).
		out.z = a.cross(b);
		return out;
	}
	static Vec2 &random_s(Vec2 &out, double scale = 1); // on a circle
	template <class M> static Vec2 &transformMat3_s(Vec2 &out, const Vec2 &a, const M &m)
	{
		// The matrix is stored column by column and a counts as a point with a third part of 1, so
		// m06 and m07 move it. The bottom row is not read, and nothing is divided.
		return out = {m.m00 * a.x + m.m03 * a.y + m.m06, m.m01 * a.x + m.m04 * a.y + m.m07};
	}
	template <class M> static Vec2 &transformMat4_s(Vec2 &out, const Vec2 &a, const M &m)
	{
		// Here a stands for (x, y, 0, 1): the third column drops out and m12 and m13 move the
		// point.
		return out = {m.m00 * a.x + m.m04 * a.y + m.m12, m.m01 * a.x + m.m05 * a.y + m.m13};
	}
	static std::string str_s(const Vec2 &a);

	void set(const Vec2 &other) { *this = other; }
	// Parts left out become 0 and do not keep their old value: set(5) gives (5, 0).
	void set(double px = 0, double py = 0) { *this = {px, py}; }
	// The signed area between the two vectors, above 0 when the other lies counter-clockwise with
	// y pointing up: (1, 0) and (0, 1) give 1. Swapping them flips the sign, which signAngle()
	// relies on.
	double cross(const Vec2 &other) const { return x * other.y - y * other.x; }
	double angle(const Vec2 &other) const;     // to the other, at most half a turn
	double signAngle(const Vec2 &other) const; // above 0 counter-clockwise
	Vec2 &rotate(double radians);
	Vec2 &project(const Vec2 &other); // onto the other; nothing onto a zero vector
	template <class M> Vec2 &transformMat4(const M &m) { return transformMat4_s(*this, *this, m); }
	std::string toString() const;

	Vec2 &add2f(double px, double py) { return add({px, py}); }
	Vec2 &subtract2f(double px, double py) { return subtract({px, py}); }
	Vec2 &multiply2f(double px, double py) { return multiply({px, py}); }
	Vec2 &divide2f(double px, double py) { return divide({px, py}); }
	bool equals2f(double px, double py, double epsilon = EPSILON) const { return equals({px, py}, epsilon); }
	bool strictEquals2f(double px, double py) const { return strictEquals({px, py}); }
};

struct Vec3 : Vector<Vec3> {
	double x = 0, y = 0, z = 0;
	static constexpr double Vec3::*parts[] = {&Vec3::x, &Vec3::y, &Vec3::z};
	static const Vec3 ZERO, ONE, NEG_ONE, UNIT_X, UNIT_Y, UNIT_Z, RIGHT, UP, FORWARD;

	constexpr Vec3() = default;
	constexpr Vec3(double x_, double y_, double z_ = 0) : x(x_), y(y_), z(z_) {}
	template <class Record>
		requires requires(Record r) { r.x + r.y; }
	constexpr Vec3(const Record &from) : x(from.x), y(from.y)
	{
		// A record without z leaves it at 0, so the Vec2 (1, 2) becomes (1, 2, 0). A Vec4 fits too
		// and loses its w.
		if constexpr (requires { from.z; })
			z = from.z;
	}

	static Vec3 &set_s(Vec3 &out, double x, double y, double z) { return out = {x, y, z}; }
	static Vec3 &zero_s(Vec3 &out) { return out = {}; }
	static Vec3 &invert_s(Vec3 &out, const Vec3 &a) { return inverse_s(out, a); }
	static Vec3 &invertSafe_s(Vec3 &out, const Vec3 &a) { return inverseSafe_s(out, a); }
	static Vec3 &cross_s(Vec3 &out, const Vec3 &a, const Vec3 &b)
	{
		// Right-handed: UNIT_X and UNIT_Y give UNIT_Z, and swapping them gives its negative. The
		// whole result exists before it is assigned, so out may be a or b, as it is in cross().
		return out = {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
	}
	static Vec3 &random_s(Vec3 &out, double scale = 1);                     // on a sphere
	static Vec3 &project_s(Vec3 &out, const Vec3 &a, const Vec3 &b);        // onto b's direction; 0 when b is short
	static Vec3 &projectOnPlane_s(Vec3 &out, const Vec3 &a, const Vec3 &n); // with that normal

	template <class M> static Vec3 &transformMat3_s(Vec3 &out, const Vec3 &a, const M &m)
	{
		// The columns are m00 to m02, m03 to m05 and m06 to m08, so UNIT_X turns into (m00, m01,
		// m02).
		return out = {m.m00 * a.x + m.m03 * a.y + m.m06 * a.z, m.m01 * a.x + m.m04 * a.y + m.m07 * a.z,
					  m.m02 * a.x + m.m05 * a.y + m.m08 * a.z};
	}
	// Divided by the size of w, which may be below 0, and by nothing when it is 0.
	template <class M> static Vec3 &transformMat4_s(Vec3 &out, const Vec3 &a, const M &m)
	{
		// Has to be computed before out is written, since transformMat4() passes the same vector
		// as out and a. A w of 2 or of -2 halves the result alike, without mirroring it.
		double w = m.m03 * a.x + m.m07 * a.y + m.m11 * a.z + m.m15;
		return transformAffine_s(out, a, m).multiplyScalar(w != 0 ? std::abs(1 / w) : 1);
	}
	template <class M> static Vec3 &transformMat4Normal_s(Vec3 &out, const Vec3 &a, const M &m) // a direction: nothing moves it
	{
		// Leaves out m15 along with the move in m12 to m14. With a bottom row of (0, 0, 0, 1) w is
		// therefore 0 and the factor 1. The length is not restored: a matrix that doubles sizes
		// doubles the direction too.
		double w = m.m03 * a.x + m.m07 * a.y + m.m11 * a.z, f = w != 0 ? std::abs(1 / w) : 1;
		return out = {(m.m00 * a.x + m.m04 * a.y + m.m08 * a.z) * f, (m.m01 * a.x + m.m05 * a.y + m.m09 * a.z) * f,
					  (m.m02 * a.x + m.m06 * a.y + m.m10 * a.z) * f};
	}
	template <class M> static Vec3 &transformAffine_s(Vec3 &out, const Vec3 &a, const M &m)
	{
		// Treats a as a point with w 1 and ignores the bottom row, so it suits matrices without
		// perspective; transformMat4_s() adds the division.
		return out = {m.m00 * a.x + m.m04 * a.y + m.m08 * a.z + m.m12, m.m01 * a.x + m.m05 * a.y + m.m09 * a.z + m.m13,
					  m.m02 * a.x + m.m06 * a.y + m.m10 * a.z + m.m14};
	}
	template <class Q> static Vec3 &transformQuat_s(Vec3 &out, const Vec3 &a, const Q &q)
	{
		// The product of q and a, with a taken as a quaternion whose w is 0. The return line
		// multiplies this by the conjugate of q. Nothing normalizes q, so its squared length
		// scales the result: (0, 0, 0, 2) makes the vector four times as long.
		double ix = q.w * a.x + q.y * a.z - q.z * a.y, iy = q.w * a.y + q.z * a.x - q.x * a.z;
		double iz = q.w * a.z + q.x * a.y - q.y * a.x, iw = -q.x * a.x - q.y * a.y - q.z * a.z;
		return out = {ix * q.w - iw * q.x - iy * q.z + iz * q.y, iy * q.w - iw * q.y - iz * q.x + ix * q.z,
					  iz * q.w - iw * q.z - ix * q.y + iy * q.x};
	}
	// Scales by s, turns by r, moves by t; and back.
	template <class Q> static Vec3 &transformRTS_s(Vec3 &out, const Vec3 &a, const Q &r, const Vec3 &t, const Vec3 &s)
	{
		Vec3 move = t; // out may be t
		// The clone takes the scaling, because multiply() changes the vector it is called on and a
		// belongs to the caller.
		return transformQuat_s(out, a.clone().multiply(s), r).add(move);
	}
	template <class Q> static Vec3 &transformInverseRTS_s(Vec3 &out, const Vec3 &a, const Q &r, const Vec3 &t, const Vec3 &s)
	{
		struct {
			// The conjugate, which is the inverse turn only if r has length 1. The local struct
			// needs just the four fields that transformQuat_s() reads.
			double x, y, z, w;
		} back{-r.x, -r.y, -r.z, r.w};
		Vec3 scale = s; // out may be s
		// Undoes the steps of transformRTS_s() in reverse order. With a scale of 2, a move of 1
		// along x and no turn, an x of 1 went to 3; here it becomes 2, then 1 again. A scale part
		// of 0 cannot be undone and gives infinity or NaN.
		return transformQuat_s(out, a.clone().subtract(t), back).divide(scale);
	}
	// About an axis through o; counter-clockwise seen from its positive end.
	static Vec3 &rotateX_s(Vec3 &out, const Vec3 &v, const Vec3 &o, double angle);
	static Vec3 &rotateY_s(Vec3 &out, const Vec3 &v, const Vec3 &o, double angle);
	static Vec3 &rotateZ_s(Vec3 &out, const Vec3 &v, const Vec3 &o, double angle);

	Vec3 &set(const Vec3 &other) { return *this = other; }
	Vec3 &set(double px = 0, double py = 0, double pz = 0) { return *this = {px, py, pz}; }
	Vec3 &cross(const Vec3 &other) { return cross_s(*this, *this, other); }
	template <class M> Vec3 &transformMat4(const M &m) { return transformMat4_s(*this, *this, m); }
	std::string toString() const;

	Vec3 &add3f(double px, double py, double pz) { return add({px, py, pz}); }
	Vec3 &subtract3f(double px, double py, double pz) { return subtract({px, py, pz}); }
	Vec3 &multiply3f(double px, double py, double pz) { return multiply({px, py, pz}); }
	Vec3 &divide3f(double px, double py, double pz) { return divide({px, py, pz}); }
	bool equals3f(double px, double py, double pz, double epsilon = EPSILON) const { return equals({px, py, pz}, epsilon); }
	bool strictEquals3f(double px, double py, double pz) const { return strictEquals({px, py, pz}); }
};

struct Vec4 : Vector<Vec4> {
	double x = 0, y = 0, z = 0, w = 0;
	static constexpr double Vec4::*parts[] = {&Vec4::x, &Vec4::y, &Vec4::z, &Vec4::w};
	static const Vec4 ZERO, ONE, NEG_ONE;

	constexpr Vec4() = default;
	constexpr Vec4(double x_, double y_, double z_ = 0, double w_ = 0) : x(x_), y(y_), z(z_), w(w_) {}
	template <class Record>
		requires requires(Record r) { r.x + r.y; }
	constexpr Vec4(const Record &from) : x(from.x), y(from.y)
	{
		if constexpr (requires { from.z; })
			z = from.z;
		// A Vec3 becomes a Vec4 with w 0, which transformMat4() turns but does not move; a point
		// needs its w set to 1.
		if constexpr (requires { from.w; })
			w = from.w;
	}

	// This type's static forms go without the ending.
	static Vec4 &copy(Vec4 &out, const Vec4 &a) { return out = a; }
	// These shorter names only pass on to the inherited forms, which remain callable on Vec4 as
	// well, so shared behaviour is changed in Vector.
	static Vec4 &ceil(Vec4 &out, const Vec4 &a) { return ceil_s(out, a); }
	static Vec4 &floor(Vec4 &out, const Vec4 &a) { return floor_s(out, a); }
	static Vec4 &round(Vec4 &out, const Vec4 &a) { return round_s(out, a); }
	static Vec4 &min(Vec4 &out, const Vec4 &a, const Vec4 &b) { return min_s(out, a, b); }
	static Vec4 &max(Vec4 &out, const Vec4 &a, const Vec4 &b) { return max_s(out, a, b); }
	static Vec4 &scaleAndAdd(Vec4 &out, const Vec4 &a, const Vec4 &b, double scale) { return scaleAndAdd_s(out, a, b, scale); }
	static double distance(const Vec4 &a, const Vec4 &b) { return distance_s(a, b); }
	static double squaredDistance(const Vec4 &a, const Vec4 &b) { return squaredDistance_s(a, b); }
	static double len(const Vec4 &a) { return len_s(a); }
	static Vec4 &negate(Vec4 &out, const Vec4 &a) { return negate_s(out, a); }
	static Vec4 &inverse(Vec4 &out, const Vec4 &a) { return inverse_s(out, a); }
	static Vec4 &inverseSafe(Vec4 &out, const Vec4 &a) { return inverseSafe_s(out, a); }
	static Vec4 &random(Vec4 &out, double scale = 1); // on a sphere, w 0
	static std::vector<double> &toArray(std::vector<double> &out, const Vec4 &a, size_t ofs = 0)
	{
		return toArray_s(out, a, ofs);
	}
	static Vec4 &fromArray(Vec4 &out, const std::vector<double> &array, size_t ofs = 0) { return fromArray_s(out, array, ofs); }
	// Reads the matrix row by row, unlike all others, and leaves w.
	template <class M> static Vec4 &transformAffine(Vec4 &out, const Vec4 &v, const M &m)
	{
		// The moving parts are m03, m07 and m11 here, multiplied by v.w: they shift a point with w
		// 1 and leave a direction with w 0 in place.
		return out = {m.m00 * v.x + m.m01 * v.y + m.m02 * v.z + m.m03 * v.w,
					  m.m04 * v.x + m.m05 * v.y + m.m06 * v.z + m.m07 * v.w,
					  m.m08 * v.x + m.m09 * v.y + m.m10 * v.z + m.m11 * v.w, v.w};
	}
	template <class Q> static Vec4 &transformQuat(Vec4 &out, const Vec4 &a, const Q &q)
	{
		Vec3 turned;
		// The call converts a to a Vec3, which drops w; it is put back from a below.
		Vec3::transformQuat_s(turned, a, q);
		return out = {turned.x, turned.y, turned.z, a.w};
	}

	Vec4 &set(const Vec4 &other) { return *this = other; }
	Vec4 &set(double px = 0, double py = 0, double pz = 0, double pw = 0) { return *this = {px, py, pz, pw}; }
	Vec4 &cross(const Vec4 &other) // of the first three
	{
		Vec3 product;
		Vec3::cross_s(product, *this, other);
		// Keeps the w of the left vector and ignores the other's.
		return *this = {product.x, product.y, product.z, w};
	}
	template <class M> Vec4 &transformMat4(const M &m)
	{
		// A full product in which w takes part and gets a new value. Unlike the Vec3 form it does
		// not divide by w, so a caller who wants a projected point has to do that.
		return *this = {m.m00 * x + m.m04 * y + m.m08 * z + m.m12 * w, m.m01 * x + m.m05 * y + m.m09 * z + m.m13 * w,
						m.m02 * x + m.m06 * y + m.m10 * z + m.m14 * w, m.m03 * x + m.m07 * y + m.m11 * z + m.m15 * w};
	}
	std::string toString() const;

	Vec4 &add4f(double px, double py, double pz, double pw) { return add({px, py, pz, pw}); }
	Vec4 &subtract4f(double px, double py, double pz, double pw) { return subtract({px, py, pz, pw}); }
	Vec4 &multiply4f(double px, double py, double pz, double pw) { return multiply({px, py, pz, pw}); }
	Vec4 &divide4f(double px, double py, double pz, double pw) { return divide({px, py, pz, pw}); }
	bool equals4f(double px, double py, double pz, double pw, double epsilon = EPSILON) const
	{
		return equals({px, py, pz, pw}, epsilon);
	}
	bool strictEquals4f(double px, double py, double pz, double pw) const { return strictEquals({px, py, pz, pw}); }
};

// A struct is incomplete within its own body, so constants of its own type can only be declared
// there and get their values here. Being inline, they may be defined in a header that many sources
// include.
inline constexpr Vec2 Vec2::ZERO, Vec2::ONE{1, 1}, Vec2::NEG_ONE{-1, -1}, Vec2::UNIT_X{1, 0}, Vec2::UNIT_Y{0, 1};
// FORWARD points along -z and is the opposite of UNIT_Z, whereas RIGHT and UP equal UNIT_X and
// UNIT_Y.
inline constexpr Vec3 Vec3::ZERO, Vec3::ONE{1, 1, 1}, Vec3::NEG_ONE{-1, -1, -1}, Vec3::UNIT_X{1, 0, 0}, Vec3::UNIT_Y{0, 1, 0},
	Vec3::UNIT_Z{0, 0, 1}, Vec3::RIGHT{1, 0, 0}, Vec3::UP{0, 1, 0}, Vec3::FORWARD{0, 0, -1};
inline constexpr Vec4 Vec4::ZERO, Vec4::ONE{1, 1, 1, 1}, Vec4::NEG_ONE{-1, -1, -1, -1};

} // namespace game::math
