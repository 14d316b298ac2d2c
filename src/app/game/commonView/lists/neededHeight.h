#pragma once

#include "engine/node/View.h"

namespace game {

// What a list would need to show all its cells at once, while its content is never lower than its view.
struct NeededHeight : View {
	using View::View;
	double points = 0;
};

} // namespace game
