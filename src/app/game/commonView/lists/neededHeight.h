#pragma once

#include "engine/node/View.h"

namespace game {

// What a list would need to show all its cells at once, while its content is never lower than its view; and how low a box may
// make it, be it ever so short.
struct NeededHeight : View {
	static constexpr double emptyNote = 210;
	using View::View;
	double points = 0, least = emptyNote;
};

} // namespace game
