#pragma once

#include "engine/base/Geometry.h"

namespace engine {
class Node;
}

namespace game {

using namespace engine;

// Moves the list or the map that a node stands in until a finger can reach all of it, or as near to that as it goes. A node
// that can be reached already stays where it is.
void bringIntoView(Node &target);

// Whether a touch at this point of the world comes to the node's list, map or screen: it isn't cut off there, and nothing lies
// over it.
bool isReachable(Node &target, Point world);

} // namespace game
