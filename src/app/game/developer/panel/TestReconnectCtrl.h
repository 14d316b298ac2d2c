#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Two numbers for the example of a screen that outlives its link: one of this client, gone with the logout, and one that the
// server keeps.
class TestReconnectCtrl : public CtrlBase {
public:
	int64_t getTestValue() const { return own_; }
	int64_t getUserValue() const { return users_; }
	void reqAddTestValue() { own_++; }
	void reqAddUserValue(); // MESSAGE_TEST_USER_VALUE, when the server has answered

	int myProtectValue1 = 1, myProtectValue2 = 2; // stay over a logout

	void onMessageRegister() override;
	void resetData(bool) override { own_ = users_ = 0; }

private:
	int64_t own_ = 0, users_ = 0;
};

} // namespace game
