#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Asks whether the player wants to give up the battle or to go on. The battle waits meanwhile: what has begun ends, and no new
// move begins. Only the time of those who play themselves goes on, or they could think for nothing.
class StopBattleView : public touchPanel {
public:
	explicit StopBattleView(Node &layout);

private:
	void onBtnGiveUp();
};

} // namespace game
