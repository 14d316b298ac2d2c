#pragma once

#include <functional>

namespace engine {
class Node;
}

namespace game {

// Does something as soon as nothing covers the screen that the node stands in: the boxes and stories with which a screen
// tells what has changed while a battle or another page lay over it. Who is called may ask once more whether it still holds.
void whenInFront(engine::Node &node, std::function<void()> tell);

} // namespace game
