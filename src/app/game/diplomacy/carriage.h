#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DiplomacyCtrl.h"
#include "engine/layout/Timeline.h"
#include "engine/node/View.h"

namespace game::diplomacy {

// One of the three carriages on the diplomacy screen: locked, resting, ready, on the road, or back. What it shows comes from
// DiplomacyCtrl alone.
class diplomacyCarriageItem : public View {
public:
	explicit diplomacyCarriageItem(Node &place);

	void init(int queueIndex);
	void updateQueue();
	bool updateTime(); // each second; true while the journey goes on
	void btnChooseHero_onClick();
	void btnSpeedUp_onClick();
	void btnOpenRwd_onClick();

private:
	void updateStatus(int status);

	int queueIndex_ = 0, status_ = 0;
	double timeNeed_ = 0; // seconds of the journey; 0: it isn't on the road
	int64_t end_ = 0;
};

} // namespace game::diplomacy
