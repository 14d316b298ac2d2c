#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Asks whether the player wants to give up the battle or to go on. The battle goes on meanwhile.
class StopBattleView : public touchPanel {
public:
	explicit StopBattleView(Node &layout);

private:
	void onBtnGiveUp();
};

} // namespace game
