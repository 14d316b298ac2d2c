/*
 * Builds the picture paths and table names of a world from one suffix, which word() chooses.
 */
#include "app/constdef/ChapterDef.h"

namespace game::ChapterDef {

static std::string word(int world)
{
	// Any number but s2, not just s1, gives the names without a suffix.
	return world == WorldType::s2 ? "2" : "";
}

static std::string folder(int world, const char *name)
{
	// For s2 and "tiledMap" this gives "chapterMap2/tiledMap/".
	return "chapterMap" + word(world) + "/" + name + "/";
}

std::string getThumbnailPath(int world)
{
	// The suffix comes twice: "chapterMap2/map_battlechapter2".
	return "chapterMap" + word(world) + "/map_battlechapter" + word(world);
}

std::string getDecidePath(int world)
{
	return folder(world, "decideMap");
}

std::string getTiledPath(int world)
{
	return folder(world, "tiledMap");
}

std::string getShadePath(int world)
{
	return folder(world, "shadeMap");
}

std::string getBrightPath(int world)
{
	return folder(world, "brightMap");
}

std::string getMapPex(int world)
{
	return "chaptermap" + word(world);
}

std::string getTiledPex(int world)
{
	return "chapterTiledMap" + word(world);
}

} // namespace game::ChapterDef
