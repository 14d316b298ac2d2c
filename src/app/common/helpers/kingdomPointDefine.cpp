#include "app/common/helpers/kingdomPointDefine.h"

#include <cstdlib>

namespace game::kingdomPointDefine {

namespace {

constexpr int side = 2 * CIRCLE + 1;
constexpr Point nowhere{10000, 10000};

std::array<Point, side * side + 1> pointsByID()
{
	std::array<Point, side * side + 1> points{nowhere};
	for (int x = -CIRCLE; x <= CIRCLE; x++)
		for (int y = -CIRCLE; y <= CIRCLE; y++)
			points[size_t(getKidBgPos(x, y))] = {double(x), double(y)};
	return points;
}

} // namespace

int getKidBgPos(int x, int y)
{
	int t = std::max(std::abs(x), std::abs(y)), m = (2 * t + 1) * (2 * t + 1);
	return y == -t ? m + 3 * y - x : x == -t ? m + x + y : x == t ? m - 5 * x - y : m - 7 * y + x;
}

Point getKingdomPointWithID(int kingdomID)
{
	static const auto points = pointsByID();
	return kingdomID > 0 && size_t(kingdomID) < points.size() ? points[size_t(kingdomID)] : nowhere;
}

int getKingdomIDWithPoint(Point point)
{
	bool isInside = std::abs(point.x) <= CIRCLE && std::abs(point.y) <= CIRCLE;
	return isInside && point.x == std::floor(point.x) && point.y == std::floor(point.y) ? getKidBgPos(int(point.x), int(point.y))
																						: 0;
}

int getDir(int kingdomID, int other)
{
	Point a = getKingdomPointWithID(kingdomID), b = getKingdomPointWithID(other);
	if (a == nowhere || b == nowhere)
		return 0;
	return a.x == b.x ? 3 : a.y == b.y ? 1 : 0;
}

std::array<int, 4> getNeighbourKingdoms(int kingdomID)
{
	Point at = getKingdomPointWithID(kingdomID);
	return {getKingdomIDWithPoint(at + Point{0, 1}), getKingdomIDWithPoint(at - Point{0, 1}),
			getKingdomIDWithPoint(at - Point{1, 0}), getKingdomIDWithPoint(at + Point{1, 0})};
}

} // namespace game::kingdomPointDefine
