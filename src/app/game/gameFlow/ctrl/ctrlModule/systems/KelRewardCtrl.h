#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The present for players who have come here from another game of the maker: it is offered in the city until it has been taken.
class KelRewardCtrl : public CtrlBase {
public:
	void reqGetKelReward(); // and shows it

	void onMessageRegister() override;
	void resetData(bool) override { isWaiting_ = false; }

private:
	bool isWaiting_ = false;
};

} // namespace game
