#pragma once

#include "engine/node/Node.h"

#include <algorithm>
#include <cmath>

namespace game {

// Where a part of a node lies in the world, whichever way the node is turned or mirrored.
inline Rect worldRect(const Node &node, const Rect &in)
{
	Point a = node.toWorld({in.x, in.y}), b = node.toWorld({in.right(), in.top()});
	return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

inline Rect worldRect(const Node &node)
{
	return worldRect(node, {0, 0, node.getContentSize().width, node.getContentSize().height});
}

} // namespace game
