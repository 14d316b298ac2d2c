#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The academy's reading seats, as the server tells them.
class AcademyCtrl : public CtrlBase {
public:
	static constexpr int maxSeat = 10;
	int getPosNum() const { return data_.posNum; }
	bool getIsPosLimit() const; // no further seat may be bought
	void reqAcademyBuyPos();

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	struct Data {
		int posNum = 0;
	} data_;
};

} // namespace game
