#pragma once

#include "engine/base/Geometry.h"

#include <array>
#include <utility>

namespace engine {

// A transform in space, stored column by column. Points are columns on its right, so a * b applies b first.
struct Matrix {
	std::array<double, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

	double &at(int column, int row) { return m[size_t(column * 4 + row)]; }
	double at(int column, int row) const { return m[size_t(column * 4 + row)]; }

	friend Matrix operator*(const Matrix &a, const Matrix &b)
	{
		Matrix product;
		for (int c = 0; c < 4; c++)
			for (int r = 0; r < 4; r++)
				product.at(c, r) =
					a.at(0, r) * b.at(c, 0) + a.at(1, r) * b.at(c, 1) + a.at(2, r) * b.at(c, 2) + a.at(3, r) * b.at(c, 3);
		return product;
	}
	// Where a point comes to, and what it is still to be divided by when the matrix has a perspective.
	std::pair<Vec3, double> homogeneous(Vec3 p) const
	{
		auto row = [&](int r) { return at(0, r) * p.x + at(1, r) * p.y + at(2, r) * p.z + at(3, r); };
		return {{row(0), row(1), row(2)}, row(3)};
	}
	Vec3 operator()(Vec3 p) const { return homogeneous(p).first; }
	Vec3 origin() const { return {m[12], m[13], m[14]}; }

	static Matrix moving(Vec3 by)
	{
		Matrix out;
		out.m[12] = by.x, out.m[13] = by.y, out.m[14] = by.z;
		return out;
	}
	static Matrix scaling(Vec3 by)
	{
		Matrix out;
		out.m[0] = by.x, out.m[5] = by.y, out.m[10] = by.z;
		return out;
	}
	static Matrix of(const Affine &flat)
	{
		Matrix out;
		out.m = {flat.a, flat.b, 0, 0, flat.c, flat.d, 0, 0, 0, 0, 1, 0, flat.tx, flat.ty, 0, 1};
		return out;
	}
	static Matrix turning(Vec3 degrees);              // as nodes turn: about x, y, and clockwise about z
	static Matrix turning(Vec3 axis, double radians); // counter-clockwise seen from the axis' end
	static Matrix perspective(double degrees, double aspect, double near, double far); // degrees: the vertical field of view
	static Matrix looking(Vec3 from, Vec3 to, Vec3 up = {0, 1, 0});                    // its -z points there

	Vec3 degrees() const; // what turning() makes this turn of; scales don't count
	Vec3 scale() const;
	Matrix inverse() const; // of a flattened one: all 0
};

} // namespace engine
