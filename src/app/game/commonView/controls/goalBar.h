#pragma once

#include "app/common/localized/i18n.h"

namespace engine {
class Node;
}

namespace game {

// How far it is to the next gift or level: a bar, and a text on it that says so.
//
//	barGift : valueBar center,top-40 400x34            # the piece of the layout
//
//	showGoal(*child("barGift"), {.reached = 7, .goal = 10, .text = i18nt("tavern_next_gift", {{"num", 3}})});
struct Goal {
	int64_t reached = 0, goal = 0; // the whole way; a goal of 0 has been reached
	Value text;
};
void showGoal(engine::Node &bar, const Goal &goal);

} // namespace game
