/*
 * Weighs the player's level against the level that a system's row in unlock_config asks for; the
 * check, the tip and the text all take that number from one lookup, so they agree.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/SystemUnlockCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/PlayerBaseCtr.h"
#include "server/ServerEnum.h"

namespace game {

const Controller<SystemUnlockCtrl> entry{"SystemUnlockCtrl", Stage::EARLY};

// The player's level is the one kind of condition that systems have today.
static int levelNeed(int systemID)
{
	// The first level condition found decides; a system without one needs 0, so any level from 0
	// up opens it.
	for (const Value &condition : gConfig->getServerConfig("unlock_config", systemID, true)["unlock"].items())
		if (condition.at(1).toInt() == ConditionTypeEnum::PLAYER_LEVEL)
			return condition.at(2).toInt();
	return 0;
}

bool SystemUnlockCtrl::isUnlock(int systemID) const
{
	return ctrl<PlayerBaseCtr>().getLevel() >= levelNeed(systemID);
}
Value SystemUnlockCtrl::getUnlockDesc(int systemID) const
{
	return i18nt(332001, {{"lv", levelNeed(systemID)}});
}

bool SystemUnlockCtrl::isUnlockAndShowTip(int systemID) const
{
	if (isUnlock(systemID))
		return true;
	ZadaDShowMsgTip(getUnlockDesc(systemID));
	return false;
}

} // namespace game
