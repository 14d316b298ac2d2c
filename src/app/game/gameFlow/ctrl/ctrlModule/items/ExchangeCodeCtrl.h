#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "server/codes.h"

namespace game {

// Codes for presents, which somebody has heard or read elsewhere.
class ExchangeCodeCtrl : public CtrlBase {
public:
	bool isOpen() const { return isOpen_; }  // some code counts today
	void reqRedeem(const std::string &code); // shows the present; MESSAGE_EXCHANGE_CODE_RESULT tells what has become of it

	void onMessageRegister() override;
	void resetData(bool) override { isOpen_ = false; }

private:
	bool isOpen_ = false;
};

} // namespace game
