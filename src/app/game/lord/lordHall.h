#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/ProfileCtrl.h"

namespace game::lord {

constexpr double fadeSeconds = 0.3; // until the hall is empty, and the story begins

// The hall in which a new lord says who he is, and in which his first story begins. What he chooses is kept at once.
class lordHall : public basePanel {
protected:
	explicit lordHall(Node &layout);
	void showLook();
	void onShow(bool first) override; // the other screen may have changed it

	ProfileCtrl::Choice choice_;
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
};

} // namespace game::lord
