/*
 * Loads the stage tables by path and keeps them in the MiniGameDogCtrl, so a file is normally read
 * once and later games share the result.
 */
#include "app/common/util/serialize.h"
#include "app/game/TinyGame/TinySaveDogMapUtils.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MiniGameDogCtrl.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

// The data files of the line game.
namespace game::TinySaveDogMapUtils {

namespace {

constexpr const char *mapsPath = "stages/tinySaveDogMaps", *physicsConfigsPath = "stages/tinySaveDogPhysicsConfigs.txt",
					 *guideLinesPath = "stages/tinySaveDogGuidePathLineData.txt";

// A missing file gives an empty value silently, while a load or parse error is logged with the
// file's name. Text is parsed only if loading reported no error.
Value read(const std::string &file)
{
	auto content = files().load(file);
	if (!content.isThere)
		return {};
	std::string error = content.error;
	Value table = error.empty() ? util::readTableText(content.text, &error) : Value();
	if (!error.empty())
		log("----------------------------------------\n" + file + ": " + error + "\n----------------------------------------");
	return table;
}

// Hands out the kept table, so callers that mean to change it should clone it first. Forcing reads
// the file again and replaces what was kept.
Value require(const std::string &file, bool isForced)
{
	Value &kept = ctrl<MiniGameDogCtrl>().stageFiles;
	if (isForced || !kept.has(file))
		kept.set(file, read(file));
	return kept[file];
}

} // namespace

Value safeRequireMapData(int mapID)
{
	// Map 12 is stages/tinySaveDogMaps/tinySaveDog_12.txt. Maps are not forced, so an edited file
	// goes unnoticed while its table is kept.
	return require(mapsPath + ("/tinySaveDog_" + std::to_string(mapID)) + ".txt", false);
}
Value safeRequirePhysicsConfigs(bool forceLoadFromFile)
{
	return require(physicsConfigsPath, forceLoadFromFile);
}
Value safeRequireGuidePathLineData(bool forceLoadFromFile)
{
	return require(guideLinesPath, forceLoadFromFile);
}
std::string gameMapsFullPath()
{
	return files().fullPath(mapsPath);
}
std::string gamePhysicsConfigsFullPath()
{
	return files().fullPath(physicsConfigsPath);
}
std::string guidePathLineDataFileFullPath()
{
	return files().fullPath(guideLinesPath);
}

} // namespace game::TinySaveDogMapUtils
