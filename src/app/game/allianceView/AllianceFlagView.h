#pragma once

#include "app/common/ui/touchPanel.h"
#include "engine/widget/ScrollView.h"

namespace game {

// Chooses a badge: a ground and a sign. What has been chosen is told by MESSAGE_ALLIANCE_BADGE_CHOSEN {flagID, patternID}.
class AllianceFlagView : public touchPanel {
public:
	struct Args {
		int flagID = 1, patternID = 1;
	};
	explicit AllianceFlagView(Node &layout);
	void onInit(const Args &args);

private:
	void fill(const char *scroll, const std::vector<int> &numbers, std::string (*picture)(int number), int Args::*choice);
	void update();

	Args chosen_;
};

} // namespace game
