#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/children/TroopRoll.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"

namespace game {

// A grown child of high birth calls for a troop. The strip shows those that may follow; the server has chosen, and the strip
// turns until that one stands in the middle.
class TroopRandomView : public basePanel {
public:
	struct Args {
		Child child;
		static Args from(const Value &data) { return {fromRecord<Child>(data)}; }
	};
	explicit TroopRandomView(Node &layout);
	void onInit(const Args &args);

private:
	class Slot;
	void onMessageListener() override;
	void onDisconnect() override { child("btnGo")->setVisible(!chosen_); }
	void onDestroy(bool cleanup, bool byExit) override;

	void build();
	void place(double position); // of the strip: what stands at its left edge
	double inTheMiddle(size_t slot) const;
	void drag(Widget &strip, TouchPhase phase);
	void onBtnGo();
	void roll(int troopsID);
	void turn(double seconds);
	void finish();
	void leave();
	void silence();
	static void setPitch(double speed); // as a share of the greatest

	Child child_;
	std::vector<Slot *> slots_;
	Slot *chosen_ = nullptr; // what the roll goes to
	TroopRoll roll_;
	double position_ = 0, grabbed_ = 0;
	Scheduler::Handle turning_ = 0;
	SoundAux::Id sound_ = 0;
	bool over_ = false;
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
};

} // namespace game
