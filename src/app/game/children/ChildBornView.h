#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"

namespace game {

// Greets a newborn, tells which troops it may lead one day, and lets the player choose its name. From here one comes to the
// nursery.
class ChildBornView : public touchPanel {
public:
	struct Args {
		Child child;
		static Args from(const Value &data) { return {fromRecord<Child>(data)}; }
	};
	explicit ChildBornView(Node &layout);
	void onInit(const Args &args);

private:
	void onShow(bool first) override;
	void onMessageListener() override;
	void showTroops();
	void btnGo_onClick();
	void goToNursery();
	Child child_;
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
};

} // namespace game
