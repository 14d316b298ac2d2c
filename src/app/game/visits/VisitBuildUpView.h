#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"

namespace game {

// An area has prospered: its new level, and who can be met there from now on.
class VisitBuildUpView : public touchPanel {
public:
	struct Args {
		VisitLevelUp levelUp;
		static Args from(const Value &data) { return {fromRecord<VisitLevelUp>(data)}; }
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args);
};

} // namespace game
