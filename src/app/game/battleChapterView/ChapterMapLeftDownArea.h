#pragma once

#include "app/common/Cd/TimeText.h"
#include "app/common/ui/baseView.h"

namespace game {

class ChapterMapView;

// At the left above the tabs, while the whole map is seen: the missions and other systems that belong to the campaign, how many
// free sweeps there are, when the next one comes, and a short way to where they bring most.
class ChapterMapLeftDownArea : public baseView {
public:
	using baseView::baseView;
	void init(ChapterMapView &screen);

private:
	void onMessageListener() override;
	void updateSystems();
	void updateFreeSweepNum();
	void onClick_btnFreeSweep();

	ChapterMapView *screen_ = nullptr;
	STACdTimeText *time_ = child("textTime")->as<STACdTimeText>();
};

} // namespace game
