#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// VIP levels, which come from crystals that are spent in play, and their presents.
class VipCtrl : public CtrlBase {
public:
	static Value getLevelCfg(int level); // {points, reward}; nothing above the last one
	static int64_t getPoints();
	bool hasPresent(int level) const { return level <= taken_; } // he has had it
	int countPresents() const;                                   // that wait
	void reqReward();                                            // takes and shows them

	void onMessageRegister() override;
	void resetData(bool) override { taken_ = 0, level_ = 0; }

private:
	int taken_ = 0, level_ = 0;
};

} // namespace game
