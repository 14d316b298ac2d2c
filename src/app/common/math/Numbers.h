#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>
#include <vector>

// Vectors, matrices, quaternions and colours for 3D work.
//
// Static forms end in _s, write into their first argument and return it; it may be one of the operands.
// Methods change the object and return it. Angles are radians unless a name says otherwise. Operands of
// another kind may be any record that has their fields.
namespace game::math {

inline constexpr double EPSILON = 0.000001;
inline constexpr double PI = std::numbers::pi;

// Near 0 the tolerance is absolute, above 1 a share of the larger number.
inline bool isNear(double p, double q, double epsilon = EPSILON)
{
	return std::abs(p - q) <= epsilon * std::max({1.0, std::abs(p), std::abs(q)});
}

// A row of numbers, of which T::parts lists the fields.
template <class T> class Numbers {
public:
	static T clone_s(const T &a) { return a; }
	static T &copy_s(T &out, const T &a) { return out = a; }
	static T &add_s(T &out, const T &a, const T &b)
	{
		return each(out, [](double p, double q) { return p + q; }, a, b);
	}
	static T &subtract_s(T &out, const T &a, const T &b)
	{
		return each(out, [](double p, double q) { return p - q; }, a, b);
	}
	static T &multiplyScalar_s(T &out, const T &a, double s)
	{
		return each(out, [s](double p) { return p * s; }, a);
	}
	static T &scaleAndAdd_s(T &out, const T &a, const T &b, double scale)
	{
		return each(out, [scale](double p, double q) { return p + q * scale; }, a, b);
	}
	static T &lerp_s(T &out, const T &a, const T &b, double t)
	{
		return each(out, [t](double p, double q) { return p + t * (q - p); }, a, b);
	}
	static bool strictEquals_s(const T &a, const T &b)
	{
		return std::all_of(std::begin(T::parts), std::end(T::parts), [&](auto part) { return a.*part == b.*part; });
	}
	static bool equals_s(const T &a, const T &b, double epsilon = EPSILON)
	{
		return std::all_of(std::begin(T::parts), std::end(T::parts),
						   [&](auto part) { return isNear(a.*part, b.*part, epsilon); });
	}
	// From the position on, which counts from 0. The array grows as needed; what it lacks stays as it was.
	static std::vector<double> &toArray_s(std::vector<double> &out, const T &a, size_t ofs = 0)
	{
		out.resize(std::max(out.size(), ofs + std::size(T::parts)));
		for (auto part : T::parts)
			out[ofs++] = a.*part;
		return out;
	}
	static T &fromArray_s(T &out, const std::vector<double> &array, size_t ofs = 0)
	{
		for (auto part : T::parts)
			if (ofs < array.size())
				out.*part = array[ofs++];
		return out;
	}

	T clone() const { return self(); }
	T &add(const T &other) { return add_s(self(), self(), other); }
	T &subtract(const T &other) { return subtract_s(self(), self(), other); }
	T &multiplyScalar(double scalar) { return multiplyScalar_s(self(), self(), scalar); }
	T &lerp(const T &to, double ratio) { return lerp_s(self(), self(), to, ratio); }
	bool equals(const T &other, double epsilon = EPSILON) const { return equals_s(self(), other, epsilon); }
	bool strictEquals(const T &other) const { return strictEquals_s(self(), other); }

protected:
	T &self() { return static_cast<T &>(*this); }
	const T &self() const { return static_cast<const T &>(*this); }

	template <class F, class... Operands> static T &each(T &out, F f, const Operands &...operands)
	{
		for (auto part : T::parts)
			out.*part = f(operands.*part...);
		return out;
	}
};

// One that has a length.
template <class T> class Directed : public Numbers<T> {
public:
	static double dot_s(const T &a, const T &b)
	{
		double sum = 0;
		for (auto part : T::parts)
			sum += a.*part * b.*part;
		return sum;
	}
	static double lengthSqr_s(const T &a) { return dot_s(a, a); }
	static double len_s(const T &a) { return std::sqrt(dot_s(a, a)); }
	static T &normalize_s(T &out, const T &a) // leaves `out` as it is when there is no direction
	{
		double square = dot_s(a, a);
		return square > 0 ? Numbers<T>::multiplyScalar_s(out, a, 1 / std::sqrt(square)) : out;
	}

	double dot(const T &other) const { return dot_s(this->self(), other); }
	double length() const { return len_s(this->self()); }
	double lengthSqr() const { return lengthSqr_s(this->self()); }
	T &normalize() { return normalize_s(this->self(), this->self()); }
};

} // namespace game::math
