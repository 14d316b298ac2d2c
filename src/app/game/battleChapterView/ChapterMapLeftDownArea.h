#pragma once

#include "app/common/Cd/TimeText.h"
#include "app/common/ui/baseView.h"

namespace game {

class ChapterMapView;

// At the left above the tabs: the missions and other systems that belong to the campaign, how many free sweeps there are, when
// the next one comes, and a short way to where they bring most. Over a chapter's land it is lower, and without missions.
class ChapterMapLeftDownArea : public baseView {
public:
	using baseView::baseView;
	void init(ChapterMapView &screen);
	void showSection(bool shows); // a chapter's land is seen

private:
	void onMessageListener() override;
	void updateSystems();
	void updateFreeSweepNum();
	void onClick_btnFreeSweep();

	ChapterMapView *screen_ = nullptr;
	bool isShowSection_ = false;
	STACdTimeText *time_ = child("textTime")->as<STACdTimeText>();
};

} // namespace game
