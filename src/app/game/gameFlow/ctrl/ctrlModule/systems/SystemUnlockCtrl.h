#pragma once

#include "app/common/UnlockLogic.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <set>

namespace game {

// Which systems (SystemDef::SystemID) the player may use already, by the rows of unlock_config.
//
// A system that has a door but no screen yet is closed as well, whatever its row says: its feature opens it by being there.
// When one opens while the player is in the game, it says so on the bus and keeps it in mind as new.
class SystemUnlockCtrl : public CtrlBase {
public:
	bool isUnlock(int systemID) const { return isBuilt(systemID) && system_.isUnlock(systemID); } // one without a row is open
	bool isShow(int systemID) const { return system_.isShow(systemID); } // false: not even its lock is seen
	bool isUnlockAndShowTip(int systemID) const;
	void tipSysLock(int systemID) const;      // tells what is missing
	Value getUnlockDesc(int systemID) const;  // a deferred text: the same
	int getLevelToOpen(int systemID) const;   // which the lord must reach; 0: it's open, or something else is missing
	static bool isBuilt(int systemID);        // the game has a screen for it
	static constexpr int notHereYet = 160901; // the text that says that it hasn't
	bool isNewSystem(int systemID) const { return new_.contains(systemID); }
	void cleanNewSystem(int systemID); // the player has been there: nothing points to it any more

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void refresh();

	UnlockSystem system_{"unlock_config"};
	std::set<int> locked_, new_;
	bool isKnown_ = false; // the player's data is here
};

} // namespace game
