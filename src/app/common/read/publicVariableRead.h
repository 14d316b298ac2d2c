#pragma once

#include "engine/base/Value.h"

// Numbers of the game's rules that no feature owns alone.
namespace game::publicVariableRead {

Value getPublicVariable(); // all of them
Value getPurchasePopUp();  // [type, id, least count]: such a cost is asked about before it is spent
int getCdInitPVP();        // rounds until defenders may act, in fights of teams against each other

} // namespace game::publicVariableRead
