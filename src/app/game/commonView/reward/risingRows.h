#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"
#include "engine/widget/ScrollView.h"

namespace game {

// Things that were won, in rows of a scroll view: cell after cell comes in, and each new row pushes those before it upwards.
class risingRows : public View {
public:
	struct Look {
		size_t perRow = 4;
		double cellWidth = 124, pitch = 116; // from row to row
		double margin = 40;                  // above and below them
	};
	explicit risingRows(Node &scroll) : View(scroll) {}
	void fill(const std::vector<ItemInfo> &things, const Look &look); // hidden yet
	void rise(std::function<void()> finished);

private:
	ScrollView &view() const { return static_cast<ScrollView &>(node); }
	void showRow(size_t row);

	Look look_;
	std::vector<NodeList> rows_;
	std::function<void()> finished_;
};

} // namespace game
