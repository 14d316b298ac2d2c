#pragma once

#include "app/common/UnlockLogic.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The finer switches inside the systems (FunctionDef::FunctionID), by the rows of function_unlock.
class FunctionUnlockCtrl : public CtrlBase {
public:
	bool isUnlockFunction(int functionID) const { return function_.isUnlock(functionID); }
	bool isUnlockFunctionAndShowTip(int functionID) const;
	bool isShowFunction(int functionID) const { return function_.isShow(functionID); }

private:
	UnlockSystem function_{"function_unlock"};
};

} // namespace game
