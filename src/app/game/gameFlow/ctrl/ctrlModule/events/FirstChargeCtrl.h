#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The present for the first purchase. MESSAGE_FIRSTCHARGE_REFRESHSTATUS: it stands otherwise now; _GETREWARD: it has been
// claimed.
class FirstChargeCtrl : public CtrlBase {
public:
	int getRewardStatus() const { return status_; } // FirstChargeStatusEnum
	void requestGetReward(int index);               // which look, 1 or 2

	void onMessageRegister() override;
	void resetData(bool) override { status_ = 0; }

private:
	void setStatus(int status);
	int status_ = 0;
};

} // namespace game
