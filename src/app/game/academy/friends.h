#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

namespace game::academy {

// The friends who were met on a tour: a strip of heads in the screen's scrollViewPlayer, copies of _itemPlayer.
// It scrolls when there are more than fit. The list is the server's.
void showFriends(const View &on, const Value &friendList);

} // namespace game::academy
