/*
 * Answers whether a function is open by its unlock row and, when it is closed, shows the row's
 * description as a tip.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"

#include "app/common/ui/msgTip.h"

namespace game {

const Controller<FunctionUnlockCtrl> functionUnlockCtrlEntry{"FunctionUnlockCtrl", Stage::EARLY};

bool FunctionUnlockCtrl::isUnlockFunctionAndShowTip(int functionID) const
{
	bool isOpen = isUnlockFunction(functionID);
	if (!isOpen)
		ZadaDShowMsgTip(function_.getUnlockDesc(functionID));
	return isOpen;
}

} // namespace game
