#pragma once

#include "app/game/commonView/lists/Cells.h"
#include "engine/base/Value.h"

namespace game {

// Cells that are whole screens, made by the name with which they have entered themselves. Each is opened anew with its record.
//
//	list->updateScrollView(cellsOfScreen("HeroRelationList", records));
Cells cellsOfScreen(const std::string &screenName, std::vector<Value> records);

} // namespace game
