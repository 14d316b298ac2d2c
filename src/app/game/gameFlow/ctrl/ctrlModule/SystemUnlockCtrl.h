#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Which systems the player may use already.
class SystemUnlockCtrl : public CtrlBase {
public:
	bool isUnlock(int systemID) const; // of SystemDef::SystemID; one without a row in unlock_config is open
	bool isUnlockAndShowTip(int systemID) const;
	Value getUnlockDesc(int systemID) const; // a deferred text: what is missing
};

} // namespace game
