#pragma once

#include "engine/layout/Placing.h"

namespace engine {

// Layouts are written for languages that run from the left. In the others everything stands the other way round:
// places, rows, the sides at which texts and bars begin.
void mirror(Placing &placing, Node &node, double parentWidth);
void mirrorInside(Node &node);
void mirrorText(Node &node);

} // namespace engine
