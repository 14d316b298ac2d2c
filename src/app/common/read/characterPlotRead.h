#pragma once

#include "engine/base/Value.h"

#include <vector>

// The stories that heroes and partners tell of themselves. A row: {plotID, roleID, type (PlotRoleTypeEnum), order, name, picture,
// chapterID, chapterID1 as a man tells it, need: the hero's level or how close the partner is, reward}.
namespace game::characterPlotRead {

Value getCfg(int64_t roleID, int order);     // nothing: there is none
std::vector<Value> getPlots(int64_t roleID); // all of somebody's, in their order
Value getPlot(int64_t plotID);

} // namespace game::characterPlotRead
