#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// A controller on which developers see what a logout does to one: its data goes, the object stays and can be used.
class TestExpiredCtrl : public CtrlBase {
public:
	static void tryOut(); // tells each step on the log

	int testValue1 = 1;
	void printInfo() const;
	void resetData(bool) override { testValue1 = 1; }
};

} // namespace game
