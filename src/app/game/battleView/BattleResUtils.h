#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// Which modules of finer art (GameHDRes) a stage shows: those of its landscapes, and of the story around it.
namespace game::BattleResUtils {

std::vector<std::string> estimateResModules_PVE_Section(int sectionID);
std::vector<std::string> estimateResModules_PVE(const Value &battleData); // with a sectionID
std::vector<std::string> estimateResModules_plot(int sectionID);

} // namespace game::BattleResUtils
