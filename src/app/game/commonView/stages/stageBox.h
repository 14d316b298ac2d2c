#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/touchPanel.h"

namespace game {

// What the boxes of all kinds of stages have: their name and number, a look at the place, its story once more (btnPlot), and whom
// it bars (btnLimit).
void showStage(touchPanel &box, int sectionID);

// What a victory brings, each thing in a "sectionReward" with the badge of its mark (`extra`): 1 and 2 are how it drops, 3 comes
// the first time only.
void showStageRewards(Node &row, std::vector<ItemInfo> things);

// An outpost of the campaign: what it adds to the kingdom's income, and who holds it. Whoever holds it now is shown by the
// class of its kind; once it is taken, that is the player. The layout stands on sectionPost.
class SectionPostView : public touchPanel {
public:
	struct Args {
		int sectionID = 0;
		static Args from(const Value &data) { return {data["sectionID"].toInt()}; }
	};
	explicit SectionPostView(Node &layout);
	void onInit(const Args &args);

protected:
	virtual void showHolder() = 0;
	virtual void challenge() = 0;
	int sectionID_ = 0, chapterID_ = 0;
};

} // namespace game
