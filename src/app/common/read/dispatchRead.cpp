/*
 * Tells which places troops can be dispatched to and whether they are open. dispatch_default lists
 * the places of each system, and dispatch_position has the conditions of a single place. A place
 * is open when both its system and its own conditions allow it.
 */
#include "app/common/read/dispatchRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/UnlockLogic.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"

#include <algorithm>

namespace game {

Value dispatchRead::getDispatchPositionCfg(int dispatchType)
{
	// Searched by the dispatchType column, not by the row's ID.
	return gConfig->getServerConfigByKey("dispatch_position", "dispatchType", dispatchType, true);
}

int dispatchRead::getSystemOf(int dispatchType)
{
	// If several systems list the place, the one with the lowest index wins.
	for (const Value &row : dispatchDefaultConfigRead::getCfgs())
		for (const Value &place : row["dispatchPos"].items())
			if (place == dispatchType)
				return row["systemID"].toInt();
	return 0;
}

// The house itself comes first.
dispatchRead::Place dispatchRead::getPosUnlock(int dispatchType)
{
	auto &systems = ctrl<SystemUnlockCtrl>();
	int systemID = getSystemOf(dispatchType);
	// While the system is locked, its own description is returned and the place's conditions
	// aren't looked at.
	if (!systems.isUnlock(systemID))
		return {false, systems.getUnlockDesc(systemID)};
	Value conditions = getDispatchPositionCfg(dispatchType)["unlock"];
	return {UnlockLogic::isUnlock(conditions), UnlockLogic::getUnlockDesc(conditions)};
}

std::vector<Value> dispatchDefaultConfigRead::getCfgs()
{
	std::vector<Value> rows;
	for (const Value &row : gConfig->getServerTable("dispatch_default").items())
		rows.push_back(row);
	// Rows with the same index keep the table's sequence.
	std::stable_sort(rows.begin(), rows.end(), [](auto &a, auto &b) { return a["index"].toInt() < b["index"].toInt(); });
	return rows;
}

Value dispatchDefaultConfigRead::getCfg(int systemID)
{
	return gConfig->getServerConfig("dispatch_default", systemID, true);
}
int dispatchDefaultConfigRead::getFirstDispatchPos(int systemID)
{
	return getCfg(systemID)["dispatchPos"].at(1).toInt();
}

} // namespace game
