#pragma once

#include "server/versus.h"

namespace server {

Value rivalInfo(World &world, const Lord &lord); // the protocol's Rival
Value warSide(int64_t uid, const Value &team);   // the protocol's WarSide

} // namespace server
