#pragma once

#include "app/common/math/Numbers.h"

#include <string_view>

namespace game::math {

struct Hsv {
	double h = 0, s = 0, v = 0; // of 0 to 1; the hue as a share of the circle from red
};

// A colour with room for sums: its channels go from 0 to 255, but nothing rounds or limits them.
struct Color : Numbers<Color> {
	double r = 0, g = 0, b = 0, a = 255;
	static constexpr double Color::*parts[] = {&Color::r, &Color::g, &Color::b, &Color::a};

	constexpr Color() = default;
	constexpr Color(double r_, double g_ = 0, double b_ = 0, double a_ = 255) : r(r_), g(g_), b(b_), a(a_) {}
	Color(const char *hex) { fromHEX(hex); }
	template <class Record>
		requires requires(Record c) { c.r + c.g + c.b; }
	constexpr Color(const Record &from) : r(from.r), g(from.g), b(from.b)
	{
		if constexpr (requires { from.a; })
			a = from.a;
	}

	static Color &set_s(Color &out, const Color &from) { return out = from; }
	static Color &set_s(Color &out, double r, double g, double b, double a) { return out = {r, g, b, a}; }
	static Color &multiply_s(Color &out, const Color &p, const Color &q); // two full channels give 255 x 255
	static Color &divide_s(Color &out, const Color &p, const Color &q);
	static Color &scale_s(Color &out, const Color &from, double s) { return multiplyScalar_s(out, from, s); }
	static Color &fromHEX_s(Color &out, std::string_view text) { return out.fromHEX(text); }
	// Channels of 0 to 1. A colour whose alpha is at most 1 is taken to have such already.
	static std::vector<double> &toArray_s(std::vector<double> &out, const Color &from, size_t ofs = 0);
	static Color &fromArray_s(const std::vector<double> &array, Color &out, size_t ofs = 0);

	Color &set(const Color &other) { return *this = other; }
	Color &set(double pr, double pg = 0, double pb = 0, double pa = 255) { return *this = {pr, pg, pb, pa}; }
	double getR() const { return r; }
	double getG() const { return g; }
	double getB() const { return b; }
	double getA() const { return a; }
	double getX() const { return r / 255; } // as a share
	double getY() const { return g / 255; }
	double getZ() const { return b / 255; }
	double getW() const { return a / 255; }
	void setX(double share) { r = share * 255; }
	void setY(double share) { g = share * 255; }
	void setZ(double share) { b = share * 255; }
	void setW(double share) { a = share * 255; }
	bool equals(const Color &other) const { return strictEquals(other); }
	Color &multiply(const Color &other) { return multiply_s(*this, *this, other); }

	Color &fromHEX(std::string_view text);                  // eight digits; without them it stays as it is
	std::string toHEX() const;                              // "#ff8000ff"
	std::string toString() const;                           // "rgba(255,128,0,255)"
	std::string toCSS(std::string_view opt = "rgba") const; // or "rgb", else as toHEX
	Color &fromHSV(double h, double s, double v);           // leaves alpha
	Hsv toHSV() const;
};

// "#ff8000", among other text too; the last one counts. Nothing gives white, anything else leaves the colour as it is.
Color htmlColor2RGB(std::string_view text, Color otherwise = {255, 255, 255});
Color htmlColor2RGBA(std::string_view text, Color otherwise = {255, 255, 255}); // with alpha last
std::string RGB2HtmlColor(const Color &color);
std::string RGBA2HtmlColor(const Color &color);

} // namespace game::math
