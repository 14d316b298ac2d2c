#pragma once

#include "engine/node/View.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A level of the path of prosperity: its number, what everybody gets there and what the pass adds, and the line to the next
// level. A tap on what waits claims it, on anything else it explains.
class PathProsperityRewardItem : public View {
public:
	struct Record {
		int level = 0;
	};
	explicit PathProsperityRewardItem(Node &row) : View(row) {}
	void setScroll(const Ref<ScrollView> &list) { scroll_ = list; } // whose drags are no taps
	void init(const Record &record, int /*index*/ = 0);
	void updateData();
	int getLevel() const { return level_; }

private:
	struct Cell { // the nodes of a track
		int track;
		const char *item, *lock;
	};
	static const Cell cells[2];
	void showProgress();
	void showCell(const Cell &cell, const Value &reward);

	int level_ = 0;
	Ref<ScrollView> scroll_;
};

} // namespace game
