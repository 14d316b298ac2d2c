/*
 * Answers whether a system may be used, from two tests: its screen must exist and its unlock row
 * must be met. Messages named by the unlock logic run refresh(), which rebuilds the set of locked
 * ids and compares it with the one before; ids that have left it are kept as new and announced.
 * The first refresh after a reset only sets the starting point.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"

#include "app/common/localized/i18n.h"
#include "app/common/ui/Screens.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "server/PlayerEnum.h"

namespace game {

const Controller<SystemUnlockCtrl> systemUnlockCtrlEntry{"SystemUnlockCtrl", Stage::EARLY};

bool SystemUnlockCtrl::isBuilt(int systemID)
{
	if (systemID == SystemDef::SystemID::TOURNAMENT) // the entrance that it shares leads to the other competitions only
		return false;
	const char *screen = systemID == SystemDef::SystemID::ALLIANCE ? "AllianceMainView" : SystemDef::getViewName(systemID);
	// A system without a view name passes, as there is no screen to look for.
	return !screen || !*screen || Screens::find(screen);
}

Value SystemUnlockCtrl::getUnlockDesc(int systemID) const
{
	return isBuilt(systemID) ? system_.getUnlockDesc(systemID) : i18nt(notHereYet);
}

int SystemUnlockCtrl::getLevelToOpen(int systemID) const
{
	Value missing = isBuilt(systemID) ? system_.getMissing(systemID) : Value(); // no level opens what isn't there
	return missing.at(1) == int(ConditionTypeEnum::PLAYER_LEVEL) ? missing.at(2).toInt() : 0;
}

void SystemUnlockCtrl::tipSysLock(int systemID) const
{
	ZadaDShowMsgTip(getUnlockDesc(systemID));
}

bool SystemUnlockCtrl::isUnlockAndShowTip(int systemID) const
{
	bool isOpen = isUnlock(systemID);
	if (!isOpen)
		tipSysLock(systemID);
	return isOpen;
}

void SystemUnlockCtrl::cleanNewSystem(int systemID)
{
	if (new_.erase(systemID))
		send("MESSAGE_SYSTEM_UNLOCK_SYNC");
}

void SystemUnlockCtrl::onMessageRegister()
{
	for (const char *message : UnlockLogic::getMessages())
		listen(message, [this](const Value &) { refresh(); });
}

void SystemUnlockCtrl::refresh()
{
	if (ctrl<PlayerBaseCtr>().getPlayerID().empty())
		return;
	std::set<int> before = std::exchange(locked_, {});
	for (int id : system_.ids())
		if (!isUnlock(id))
			locked_.insert(id);
	// From {3, 5, 8} to {5}, systems 3 and 8 are announced below. On the first pass, or when an id
	// is locked that wasn't before, the new set is only taken over, so a login doesn't announce
	// old systems as just opened.
	if (!std::exchange(isKnown_, true) || !std::includes(before.begin(), before.end(), locked_.begin(), locked_.end())) {
		send("MESSAGE_SYSTEM_UNLOCK_SYNC");
		return;
	}
	for (int id : before)
		if (!locked_.contains(id)) {
			new_.insert(id);
			send("MESSAGE_SYSTEM_UNLOCK", {{"systemID", id}});
		}
}

void SystemUnlockCtrl::resetData(bool)
{
	locked_.clear();
	new_.clear();
	isKnown_ = false;
}

} // namespace game
