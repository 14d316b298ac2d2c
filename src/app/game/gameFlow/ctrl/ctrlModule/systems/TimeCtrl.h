#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The server's time, which all countdowns use.
class TimeCtrl : public CtrlBase {
public:
	int64_t getServerTime() const; // whole seconds since 1970, UTC; the device's before the first login

	void onMessageRegister() override;
	void updateTimeCallBack(double seconds) override;

	void sync(const Value &content); // {time}, from any answer that has it

private:
	double ahead_ = 0; // how many seconds the server is ahead of the director's clock
	bool isKnown_ = false;
	int64_t day_ = 0;
};

int64_t serverNow(); // its getServerTime()

} // namespace game
