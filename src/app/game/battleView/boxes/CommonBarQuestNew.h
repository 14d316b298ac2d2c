#pragma once

#include "engine/node/View.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// The quick bar of those who are small, on its upper layer: what is lost goes at once, in a flash, and the layer below, its
// neighbour of the same name with "Shadow", follows and goes out. A new blow ends what the last one has begun. Nearly empty,
// it glows.
class CommonBarQuestNew : public View {
public:
	explicit CommonBarQuestNew(Node &coverBar);
	void initBarPercent(double rate); // 0 to 1, at once
	void setBarPercent(double rate);  // moves there; the first time at once

private:
	void stopAction();
	void flashLost(double to);
	void playCoverBarDying();

	ProgressBar &coverBar_;
	Ref<ProgressBar> baseBar_;
	Ref<Node> flash_;
	double rate_ = -1; // in percent, where it goes; below 0: nothing has been shown yet
	bool isDying_ = false;
};

} // namespace game
