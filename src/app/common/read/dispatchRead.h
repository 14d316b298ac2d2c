#pragma once

#include "engine/base/Value.h"

#include <vector>

// The kingdom's houses that heroes may look after, and their places (gDispatchType).
namespace game::dispatchRead {

struct Place {
	bool isOpen = false;
	Value missing; // a deferred text: what opens it
};
Place getPosUnlock(int dispatchType);
int getSystemOf(int dispatchType);
Value getDispatchPositionCfg(
	int dispatchType); // {unlock, least, share: percent that a hero adds, and each of his posts}; or nothing

} // namespace game::dispatchRead

namespace game::dispatchDefaultConfigRead {

std::vector<Value> getCfgs(); // {systemID, dispatchPos, systemIcon, baseScene}, as they are shown
Value getCfg(int systemID);
int getFirstDispatchPos(int systemID); // 0: it takes nobody

} // namespace game::dispatchDefaultConfigRead
