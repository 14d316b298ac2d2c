#pragma once

#include "engine/base/Value.h"

#include <string>

// The file with the lines that a hand draws for who plays the line game: {map id: {playTime, points, isClosed, space,
// controlMode, autoControlLength, perAnchorNormalsAngle, globalNormalsAngle, flipNormals}}.
namespace game::developer::guideLines {

std::string write(const Value &lines); // its text, maps in their order

} // namespace game::developer::guideLines
