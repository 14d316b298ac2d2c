#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The families (clans) of the partners. A family's level grows as the player gets closer to those who belong to it.
class BeautyFamilyCtrl : public CtrlBase {
public:
	static int getFamilyLevel(int clan);       // 0: the player knows nobody of it
	static int getCloseness(int clan);         // of all its members at court together
	static Value getGain(int clan, int level); // what that level adds to the kingdom, as a deferred text; "" below the first
	// A level that hasn't been celebrated yet; none: there is nothing new.
	std::optional<int> hasNewUnlockForShowTip(int clan) const;
	void setShowTipFamilyLevelRecord(int clan, int level) const; // it has been shown
};

} // namespace game
