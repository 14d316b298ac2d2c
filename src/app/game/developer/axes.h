#pragma once

#include "engine/draw/DrawNode.h"

namespace game::developer {

// Shows where the origin of a stage lies: a red dot, a red line along x and a green one upwards.
inline void addAxes(Node &stage)
{
	auto axes = make<DrawNode>();
	axes->point({0, 0}, 10, {255, 0, 0, 128});
	axes->line({-10000, 0}, {10000, 0}, {255, 0, 0});
	axes->line({0, 0}, {0, 10000}, {0, 255, 0});
	stage.addChild(axes, -100, "aixsDrawNode");
}

} // namespace game::developer
