#pragma once

#include "engine/widget/ScrollView.h"

// Scroll views of nodes that are there already. What has many records takes commonScrollView, which makes cells as they are seen.
namespace game {

// The one in the middle is chosen; a tap on another, or a drag, turns the wheel to it. The upright one is round: those beside the
// middle give way to the right, the more the smaller its radius is.
Ref<ScrollView> ZadaDCreateWheelScrollView(const NodeList &items, Size viewSize, double cellHeight,
										   std::optional<double> radius = {}, // else the view's width
										   double x = 0,                      // of the one in the middle
										   bool sound = true);                // a click for each choice
Ref<ScrollView> ZadaDCreateTransverseScrollView(const NodeList &items, Size viewSize, double cellWidth,
												std::optional<int> current = {}); // from 1; that in the middle

struct ScrollGrid {
	Size size = {}, cell = {}; // of the view, of each place
	ScrollView::Direction direction = ScrollView::vertical;
	int perLine = 1; // of a row, or of a column where it goes sideways
};
Ref<ScrollView> ZadaDCreateScrollGrid(const ScrollGrid &params, const NodeList &items = {});
Ref<ScrollView> ZadaDCreateHorizontalScrollGrid(ScrollGrid params, const NodeList &items); // one row
Ref<ScrollView> ZadaDCreateVerticalScrollGrid(ScrollGrid params, const NodeList &items);   // one column

} // namespace game
