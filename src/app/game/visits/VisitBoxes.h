#pragma once

#include "app/common/ui/baseView.h"

namespace game {

// The week's points of visits on a bar, and the boxes that they open. A box that can't be opened tells what is in it.
class VisitBoxes : public baseView {
public:
	explicit VisitBoxes(Node &layout);
	void refresh();
	void fill(double seconds, std::function<void()> filled); // the bar grows to where it is
private:
	void onEnterOther() override;
	void showBox(int index);
	void onBox(int index);
	void showRewards(int index);
	void showTime();
	double percent() const;
	int64_t needOf(int index) const;

	std::vector<Ref<Node>> boxes_;
	Scheduler::Handle timer_ = 0;
};

} // namespace game
