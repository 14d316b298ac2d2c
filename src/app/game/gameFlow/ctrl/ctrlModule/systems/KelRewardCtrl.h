#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The present for players who have come here from another game of the maker.
class KelRewardCtrl : public CtrlBase {
public:
	void reqGetKelReward(); // and shows it
};

} // namespace game
