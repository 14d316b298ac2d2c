#pragma once

#include "engine/base/Geometry.h"

#include <array>

// The kingdoms of the world lie on a square spiral about the first one: 2 above it, then clockwise. There are 441, ten rings.
namespace game::kingdomPointDefine {

constexpr int CIRCLE = 10;

int getKidBgPos(int x, int y);                          // the kingdom at that place, also beyond the last ring
Point getKingdomPointWithID(int kingdomID);             // {10000, 10000}: there is no such kingdom
int getKingdomIDWithPoint(Point point);                 // 0: there is none
int getDir(int kingdomID, int other);                   // 3: in one column; 1: in one row; 0: neither
std::array<int, 4> getNeighbourKingdoms(int kingdomID); // above, below, at the left, at the right; 0: there is none

} // namespace game::kingdomPointDefine
