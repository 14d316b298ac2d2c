/*
 * Answers where things stand on the map of one world, from two config tables chosen in the
 * constructor. One table holds places, areas and shades by chapter, the other the tiles of the
 * background. Heights count from the lower edge; getPieces() and getViewOf() convert where they
 * count from the top. A place missing from the tables comes back as an empty optional, which
 * callers have to check.
 */
#include "app/game/commonView/stages/MapMgr.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/ChapterDef.h"

#include <cmath>

namespace game {

namespace {

Point pointOf(const Value &entry)
{
	return {entry["x"].toReal(), entry["y"].toReal()};
}
Size sizeOf(const Value &entry)
{
	return {entry["width"].toReal(), entry["height"].toReal()};
}
MapMgr::Shade shadeOf(const Value &entry)
{
	return {{entry["spriteFrame"].toText(), pointOf(entry["position"])}, sizeOf(entry["size"])};
}

} // namespace

MapMgr::MapMgr(int world)
	: map_(gConfig->getCustomTable(ChapterDef::getMapPex(world))), tiles_(gConfig->getCustomTable(ChapterDef::getTiledPex(world)))
{
}

Size MapMgr::getMapSize() const
{
	return sizeOf(map_["content"]["size"]);
}

std::vector<MapMgr::Piece> MapMgr::getPieces() const
{
	Size whole = sizeOf(tiles_["contentSize"]), piece = sizeOf(tiles_["tiledImageSize"]);
	std::vector<Piece> pieces;
	// Without a tile size the divisions below would have no usable result.
	if (piece.width <= 0 || piece.height <= 0)
		return pieces;
	int columns = int(std::ceil(whole.width / piece.width)), rows = int(std::ceil(whole.height / piece.height));
	// Tiles are numbered from 1, row by row from the top left. For a map of 1000 x 600 with tiles
	// of 512 there are 2 x 2; number 4 has its centre at (768, -168), as tiles at the edge keep
	// their full size and reach beyond the map.
	for (int row = 0; row < rows; row++)
		for (int column = 0; column < columns; column++)
			pieces.push_back({tiles_["spriteFrame"].toText() + std::to_string(row * columns + column + 1),
							  {(column + 0.5) * piece.width, whole.height - (row + 0.5) * piece.height}});
	return pieces;
}

std::string MapMgr::getThumbnail() const
{
	return tiles_["thumbnail"].toText();
}

std::optional<Point> MapMgr::place(const char *kind, int chapterID) const
{
	const Value &entry = map_[kind][std::to_string(chapterID)];
	return entry ? std::optional(pointOf(entry["position"])) : std::nullopt;
}

std::optional<Point> MapMgr::getChapterProperty(int chapterID) const
{
	return place("chapterNode", chapterID);
}
std::optional<Point> MapMgr::getRegionProperty(int chapterID) const
{
	return place("regionNode", chapterID);
}

std::optional<Point> MapMgr::getSectionPropery(int chapterID, int index) const
{
	const Value &entry = map_["sectionNode"][std::to_string(chapterID)]["section"][std::to_string(index)];
	return entry ? std::optional(pointOf(entry["position"])) : std::nullopt;
}

// The way bends as the road in the picture does: through the stages before and after.
std::vector<Point> MapMgr::getSectionBGPointProperty(int chapterID, int index) const
{
	constexpr double apart = 34, aroundStage = 44;
	auto from = getSectionPropery(chapterID, index), to = getSectionPropery(chapterID, index + 1);
	std::vector<Point> dots;
	if (!from || !to)
		return dots;
	// At either end of the chapter a neighbour is missing; the stage itself then stands in for it.
	Point p = getSectionPropery(chapterID, index - 1).value_or(*from), q = *from, r = *to,
		  s = getSectionPropery(chapterID, index + 2).value_or(*to);
	double length = (r - q).length();
	// Dots keep 44 away from both stages. A length of 224 gives (224 - 88) / 34 = 4, so five dots
	// at 44, 78, 112, 146 and 180 of it. At 100 the count is 0 and one dot lies in the middle; at
	// 54 or less there is none.
	int count = int((length - 2 * aroundStage) / apart);
	for (int i = 0; i <= count; i++) {
		double t = (aroundStage + (length - 2 * aroundStage) * (count ? double(i) / count : 0.5)) / length;
		// A Catmull-Rom curve: it passes through q at t = 0 and r at t = 1, and p and s only bend
		// it.
		dots.push_back((q * 2 + (r - p) * t + (p * 2 - q * 5 + r * 4 - s) * (t * t) + (q * 3 - p - r * 3 + s) * (t * t * t)) *
					   0.5);
	}
	return dots;
}

std::optional<Point> MapMgr::getBossProperty(int bossID) const
{
	const Value &landings = map_["bossNode"];
	// Bosses share the landings in turn, counted from 1: with 5 of them, boss 7 gets the third and
	// boss 10 the first.
	return landings.empty() ? std::nullopt : std::optional(pointOf(landings.at(bossID % int64_t(landings.size()) + 1)));
}

std::optional<MapMgr::Shade> MapMgr::getChapterShadeProperty(int chapterID) const
{
	const Value &entry = map_["shadeNode"][std::to_string(chapterID)];
	return entry ? std::optional(shadeOf(entry)) : std::nullopt;
}

std::vector<MapMgr::Shade> MapMgr::getChapterDecorateProperty() const
{
	std::vector<Shade> pictures;
	for (const Value &entry : map_["decorateNode"].items())
		pictures.push_back(shadeOf(entry));
	return pictures;
}
std::optional<Point> MapMgr::getChapterCloudProperty(int chapterID) const
{
	return place("cloudNode", chapterID);
}
std::optional<Point> MapMgr::getResSectionPropery(int chapterID) const
{
	const Value &entry = map_["sectionNode"][std::to_string(chapterID)]["resSection"];
	return entry ? std::optional(pointOf(entry["position"])) : std::nullopt;
}

std::optional<MapMgr::Shade> MapMgr::getChapterBrightProperty(int chapterID) const // the same land, painted as light
{
	auto entry = getChapterShadeProperty(chapterID);
	if (entry)
		entry->picture.replace(entry->picture.find("shade"), 5, "bright");
	return entry;
}

std::string MapMgr::getViewOf(Point place) const
{
	constexpr double beside = 280, above = 100; // nothing is painted beyond the edges
	Size all = getMapSize();
	auto inside = [](double at, double room, double whole) {
		// The map must be at least 560 x 200 for these limits. On one of 2000 x 1000, the place
		// (100, 900) gives "280_100" after the prefix.
		return std::to_string(std::lround(std::clamp(at, room, whole - room)));
	};
	return map_["view"].toText() + inside(place.x, beside, all.width) + "_" + inside(all.height - place.y, above, all.height);
}

int MapMgr::getChapterAt(Point place) const
{
	for (auto [chapterID, area] : map_["area"].entries()) {
		bool isInside = false;
		// Starting with the last corner counts the edge that closes the area too.
		Value last = area.at(int64_t(area.size()));
		for (const Value &corner : area.items()) {
			Point a{corner.at(1).toReal(), corner.at(2).toReal()}, b{last.at(1).toReal(), last.at(2).toReal()};
			// Counts the edges to the right of the place: an odd number means inside. In a square
			// from 0 to 10 the place (5, 5) meets only the edge at x = 10. The first test also
			// leaves out level edges, whose height of 0 would be the divisor.
			if ((a.y > place.y) != (b.y > place.y) && place.x < (b.x - a.x) * (place.y - a.y) / (b.y - a.y) + a.x)
				isInside = !isInside;
			last = corner;
		}
		if (isInside)
			return chapterID.toInt();
	}
	// In no chapter's area. Where areas overlap, the first one in the table's order has won above.
	return 0;
}

} // namespace game
