#pragma once

#include "engine/base/Value.h"

// Numbers of the game's rules that no feature owns alone.
namespace game::publicVariableRead {

engine::Value getPublicVariable(); // all of them
engine::Value getPurchasePopUp();  // [type, id, least count]: such a cost is asked about before it is spent

} // namespace game::publicVariableRead
