#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

// Points have their origin at the bottom left and y up. Angles are degrees, clockwise.

struct Point {
	double x = 0, y = 0;
	friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
	friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
	friend Point operator*(Point a, double f) { return {a.x * f, a.y * f}; }
	friend bool operator==(Point, Point) = default;
	double length() const { return std::hypot(x, y); }
};

struct Size {
	double width = 0, height = 0;
	friend Size operator*(Size a, double f) { return {a.width * f, a.height * f}; }
	friend bool operator==(Size, Size) = default;
};

struct Rect {
	double x = 0, y = 0, width = 0, height = 0;
	double right() const { return x + width; }
	double top() const { return y + height; }
	Point centre() const { return {x + width / 2, y + height / 2}; }
	// a point on the edge is inside
	bool contains(Point p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
	Rect unite(const Rect &other) const
	{
		double left = std::min(x, other.x), low = std::min(y, other.y);
		return {left, low, std::max(right(), other.right()) - left, std::max(top(), other.top()) - low};
	}
	Rect intersect(const Rect &other) const
	{
		double left = std::max(x, other.x), low = std::max(y, other.y);
		return {left, low, std::max(0.0, std::min(right(), other.right()) - left),
				std::max(0.0, std::min(top(), other.top()) - low)};
	}
	friend bool operator==(const Rect &, const Rect &) = default;
};

struct Insets {
	double left = 0, right = 0, top = 0, bottom = 0;
};

struct Vec3 {
	double x = 0, y = 0, z = 0;
	friend bool operator==(const Vec3 &, const Vec3 &) = default;
};

// {r, g, b, a} of 0 to 255, as on nodes and texts.
struct Color {
	uint8_t r = 255, g = 255, b = 255, a = 255;
	static Color of(uint32_t rrggbb) { return {uint8_t(rrggbb >> 16), uint8_t(rrggbb >> 8), uint8_t(rrggbb), 255}; }
	friend bool operator==(Color, Color) = default;
};

// A flat transform: x' = a x + c y + tx, y' = b x + d y + ty.
struct Affine {
	double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
	Point operator()(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
	friend Affine operator*(const Affine &outer, const Affine &in)
	{
		return {outer.a * in.a + outer.c * in.b,
				outer.b * in.a + outer.d * in.b,
				outer.a * in.c + outer.c * in.d,
				outer.b * in.c + outer.d * in.d,
				outer.a * in.tx + outer.c * in.ty + outer.tx,
				outer.b * in.tx + outer.d * in.ty + outer.ty};
	}
	Affine inverse() const // of a flattened one: everything on the origin
	{
		double area = a * d - b * c;
		if (area == 0)
			return {0, 0, 0, 0, 0, 0};
		return {d / area, -b / area, -c / area, a / area, (c * ty - d * tx) / area, (b * tx - a * ty) / area};
	}
	Rect box(const Rect &r) const // the upright rectangle around the transformed one
	{
		Point p[] = {(*this)({r.x, r.y}), (*this)({r.right(), r.y}), (*this)({r.x, r.top()}), (*this)({r.right(), r.top()})};
		double left = std::min(std::min(p[0].x, p[1].x), std::min(p[2].x, p[3].x));
		double right = std::max(std::max(p[0].x, p[1].x), std::max(p[2].x, p[3].x));
		double low = std::min(std::min(p[0].y, p[1].y), std::min(p[2].y, p[3].y));
		double top = std::max(std::max(p[0].y, p[1].y), std::max(p[2].y, p[3].y));
		return {left, low, right - left, top - low};
	}
};

} // namespace engine
