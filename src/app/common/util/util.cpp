/*
 * Plain calculations without shared state: angles and points, a 3x3 matrix, number texts and
 * integer lists. The zero and sense of an angle differ between the functions, so check them before
 * combining two.
 */
#include "app/common/util/util.h"

#include <numeric>

namespace game::util {

using math::PI;

// Measured from the positive y axis towards positive x, hence x first in atan2: from (0, 0) to
// (-1, 0) gives -PI/2, lifted to 3/2 PI.
double getRadian(Point a, Point b)
{
	double radian = std::atan2(b.x - a.x, b.y - a.y);
	return radian < 0 ? radian + 2 * PI : radian;
}

double getAngle(Point a, Point b)
{
	return getRadian(a, b) * 180 / PI;
}

Point rotatePoint(Point point, Point anchor, double angle)
{
	Point from = point - anchor;
	// The turn is reversed, so with y up a positive angle goes clockwise: (1, 0) about the origin
	// by 90 gives (0, -1).
	double turn = 2 * PI - angle * PI / 180, c = std::cos(turn), s = std::sin(turn);
	return anchor + Point{from.x * c - from.y * s, from.x * s + from.y * c};
}

Point getEllipsePos(double angle, Point center, double a, double b)
{
	double radian = angle * PI / 180;
	return {center.x + a * std::cos(radian), center.y + b * std::sin(radian)};
}

// Here y grows downwards. The point's place relative to the corners picks the one edge to test,
// and a point on that edge is inside.
bool quadContainsPointGL(Point left, Point top, Point right, Point bottom, Point p)
{
	auto cross = [&](Point u, Point v) { return (u.x - p.x) * (v.y - p.y) - (u.y - p.y) * (v.x - p.x); };
	if (p.x >= top.x && p.y <= right.y)
		return cross(right, top) <= 0;
	if (p.x < top.x && p.y < left.y)
		return cross(top, left) <= 0;
	if (p.x <= bottom.x && p.y >= left.y)
		return cross(left, bottom) <= 0;
	if (p.x > bottom.x && p.y > right.y)
		return cross(bottom, right) <= 0;
	return false;
}

// Each row adds up to 1, so three equal components stay unchanged; radian 0 gives the identity.
std::vector<double> hueMatrix(double radian)
{
	double third = (1 - std::cos(radian)) / 3, side = std::sin(radian) / std::sqrt(3.0);
	double d = std::cos(radian) + third, p = third + side, q = third - side;
	return {d, p, q, q, d, p, p, q, d};
}

static constexpr std::string_view Digits = "0123456789ABCDEFG";

std::string ConvertDecimalToX(uint64_t dec, int base)
{
	if (base < 2 || base > static_cast<int>(Digits.size()))
		return {};
	std::string text;
	// Runs once even for 0, which gives "0".
	do
		text.insert(text.begin(), Digits[dec % static_cast<uint64_t>(base)]);
	while (dec /= static_cast<uint64_t>(base));
	return text;
}

uint64_t ConvertXString2Decimal(std::string_view text, int base)
{
	uint64_t value = 0;
	for (char c : text) {
		size_t digit = Digits.find(c);
		value = value * static_cast<uint64_t>(base) + (digit == Digits.npos ? 0 : digit);
	}
	return value;
}

int64_t gcd(int64_t a, int64_t b)
{
	return b <= 0 ? a : std::gcd(a, b);
}

int64_t gcdTable(const std::vector<int64_t> &list)
{
	// After the first entry, gcd passes over those of 0 or less: {12, 0, 18} gives 6.
	return list.empty() ? 0 : std::accumulate(list.begin() + 1, list.end(), list.front(), gcd);
}

std::vector<std::vector<int64_t>> combination(const std::vector<int64_t> &list)
{
	std::vector<std::vector<int64_t>> lists;
	for (auto from = list.begin(); from != list.end(); ++from)
		for (auto last = from; last != list.end(); ++last) {
			lists.emplace_back(from, last + 1);
			// Neighbours already came as a run, so {1, 2, 3} adds only {1, 3} here.
			if (last > from + 1)
				lists.push_back({*from, *last});
		}
	return lists;
}

int64_t sumArray(const std::vector<int64_t> &list)
{
	return std::accumulate(list.begin(), list.end(), int64_t(0));
}

} // namespace game::util
