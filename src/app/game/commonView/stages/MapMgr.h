#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Value.h"

#include <optional>
#include <string>
#include <vector>

namespace game {

// Where everything lies on one world's campaign map: its picture's pieces, chapters, stages and the ways between them. It
// reads the tables chaptermap and chapterTiledMap, for the second world those with a 2.
//
// Places are points of the map from its lower-left corner; what a table doesn't tell is nothing.
class MapMgr {
public:
	explicit MapMgr(int world);

	struct Piece {
		std::string picture;
		Point position; // its middle
	};
	Size getMapSize() const;
	std::vector<Piece> getPieces() const;
	std::string getThumbnail() const; // all of it, less sharp

	std::optional<Point> getChapterProperty(int chapterID) const;           // of its marker
	std::optional<Point> getRegionProperty(int chapterID) const;            // what is in the middle while its stages are seen
	std::optional<Point> getSectionPropery(int chapterID, int index) const; // the chapter's stages count from 1
	std::vector<Point> getSectionBGPointProperty(int chapterID, int index) const; // dots from that stage to the next one

	std::optional<Point>
	getBossProperty(int bossID) const; // where the alliance's raid boss has landed; nothing: not in this world

	std::string getViewOf(Point place) const; // a picture of the land around it

	struct Shade : Piece {
		Size size;
	};
	std::optional<Shade> getChapterShadeProperty(int chapterID) const;  // over a land that isn't open
	std::optional<Shade> getChapterBrightProperty(int chapterID) const; // over the one that the player wins now
	int getChapterAt(Point place) const;                                // whose land that is; 0: nobody's

	// What no player's map shows: pictures anywhere, clouds over a chapter, its stage for what it yields (mapSigns.h).
	std::vector<Shade> getChapterDecorateProperty() const;
	std::optional<Point> getChapterCloudProperty(int chapterID) const;
	std::optional<Point> getResSectionPropery(int chapterID) const;

private:
	std::optional<Point> place(const char *kind, int chapterID) const;
	Value map_, tiles_;
};

} // namespace game
