/*
 * Does arithmetic on colours and converts them to and from arrays, hex text, CSS text and HSV. Hex
 * text is read by readHex() and written through byte(), which keeps each channel to two digits.
 * HSV goes in with shares from 0 to 1 and comes out as channels up to 255.
 */
#include "app/common/math/Color.h"

#include "engine/base/Format.h"

#include <cctype>

namespace game::math {

Color &Color::multiply_s(Color &out, const Color &p, const Color &q)
{
	return each(out, [](double x, double y) { return x * y; }, p, q);
}

Color &Color::divide_s(Color &out, const Color &p, const Color &q)
{
	return each(out, [](double x, double y) { return x / y; }, p, q);
}

std::vector<double> &Color::toArray_s(std::vector<double> &out, const Color &from, size_t ofs)
{
	// The alpha decides the scale: above 1 the colour is taken to count to 255 and is scaled down,
	// else it is copied as it is.
	Color shares = from;
	return Numbers::toArray_s(out, from.a > 1 ? shares.multiplyScalar(1 / 255.0) : shares, ofs);
}

Color &Color::fromArray_s(const std::vector<double> &array, Color &out, size_t ofs)
{
	return Numbers::fromArray_s(out, array, ofs).multiplyScalar(255);
}

// Reads runs of so many channels, two digits each.
static Color readHex(std::string_view text, size_t channels, Color color)
{
	if (text.empty())
		return {255, 255, 255};
	auto isDigit = [](unsigned char c) { return std::isxdigit(c) != 0; };
	// Slides along until a whole run is hex: in "#ff8000" the run at 0 fails on the "#", the one
	// at 1 gives 255, 128, 0. Of several runs the last wins; with none, the given colour stays.
	for (size_t at = 0; at + channels * 2 <= text.size();) {
		std::string_view run = text.substr(at, channels * 2);
		if (!std::all_of(run.begin(), run.end(), isDigit)) {
			at++;
			continue;
		}
		for (size_t i = 0; i < channels; i++)
			color.*Color::parts[i] = std::stoi(std::string(run.substr(i * 2, 2)), nullptr, 16);
		at += run.size();
	}
	return color;
}

Color htmlColor2RGB(std::string_view text, Color otherwise)
{
	return readHex(text, 3, otherwise);
}

Color htmlColor2RGBA(std::string_view text, Color otherwise)
{
	return readHex(text, 4, otherwise);
}

static int whole(double channel)
{
	// Clamped first, because casting a double beyond the range of int is undefined.
	return static_cast<int>(std::clamp(channel, -1e9, 1e9));
}

static int byte(double channel)
{
	return std::clamp(whole(channel), 0, 255);
}

std::string RGB2HtmlColor(const Color &color)
{
	return format("#%02x%02x%02x", {byte(color.r), byte(color.g), byte(color.b)});
}

std::string RGBA2HtmlColor(const Color &color)
{
	return RGB2HtmlColor(color) + format("%02x", {byte(color.a)});
}

Color &Color::fromHEX(std::string_view text)
{
	// Empty text changes nothing here, whereas readHex() would make it white. Six digits are too
	// few for four channels and change nothing either.
	return text.empty() ? *this : *this = htmlColor2RGBA(text, *this);
}

std::string Color::toHEX() const
{
	return RGBA2HtmlColor(*this);
}

std::string Color::toString() const
{
	return format("rgba(%d,%d,%d,%d)", {whole(r), whole(g), whole(b), whole(a)});
}

std::string Color::toCSS(std::string_view opt) const
{
	return opt == "rgba" ? toString() : opt == "rgb" ? format("rgb(%.14g,%.14g,%.14g)", {r, g, b}) : toHEX();
}

Color &Color::fromHSV(double h, double s, double v)
{
	// A hue of 1 is the same as 0. For h = 0.5, s = v = 1, h6 is 3 and f is 0, so sector 3 gives
	// 0, 255, 255.
	double h6 = 6 * (h == 1 ? 0 : h), f = h6 - std::floor(h6);
	double p = v * (1 - s), q = v * (1 - s * f), t = v * (1 - s * (1 - f));
	const double sectors[][3] = {{v, t, p}, {q, v, p}, {p, v, t}, {p, q, v}, {t, p, v}, {v, p, q}};
	const double grey[] = {v, v, v}, none[] = {0, 0, 0};
	// A hue outside 0 to 1 gives black, unless s is 0.
	const double *rgb = s == 0 ? grey : h6 >= 0 && h6 < 6 ? sectors[static_cast<int>(h6)] : none;
	return *this = {rgb[0] * 255, rgb[1] * 255, rgb[2] * 255, a};
}

Hsv Color::toHSV() const
{
	double top = std::max({getX(), getY(), getZ()}), delta = top - std::min({getX(), getY(), getZ()});
	if (delta == 0)
		return {0, 0, top};
	double h = getX() == top   ? (getY() - getZ()) / delta
			   : getY() == top ? 2 + (getZ() - getX()) / delta
							   : 4 + (getX() - getY()) / delta;
	// With red on top and more blue than green h is negative, so a full turn is added: -1 becomes
	// 5/6.
	return {h / 6 + (h < 0 ? 1 : 0), top != 0 ? delta / top : 0, top};
}

} // namespace game::math
