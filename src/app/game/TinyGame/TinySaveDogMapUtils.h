#pragma once

#include "engine/base/Value.h"
#include "engine/physics/PhysicsWorld.h"

#include <string>

// Reads the line game's data files and makes nodes and bodies of them.
namespace game::TinySaveDogMapUtils {

using namespace engine;

// The files are read once, and everybody gets the same tables: clone what is to be changed. Nothing: there is no such file, or it
// is faulty, which has been told.
Value safeRequireMapData(int mapID);
Value safeRequirePhysicsConfigs(bool forceLoadFromFile = false);
Value safeRequireGuidePathLineData(bool forceLoadFromFile = false);
std::string gameMapsFullPath(); // the maps' folder
std::string gamePhysicsConfigsFullPath();
std::string guidePathLineDataFileFullPath(); // where the guide lines are written to

struct StageNodes { // as they stand in the data; children before their parents
	std::vector<Point> dogPosList, waspCombPosList;
	std::vector<Ref<Node>> dogNodeList, waspCombNodeList;
};
StageNodes loadMapStage(const Value &mapData, Node &nodeStageRoot, const Value &physicsConfigs);

void setBodyBitmask(PhysicsBody &body, const Value &physicsConfigs); // of the group that its tag names

} // namespace game::TinySaveDogMapUtils
