#pragma once

#include "server/PlayerEnum.h"

namespace game {

namespace textParserDef {
using gTextAttrType = TextParseType;
}

// How a parsed text shows the value of a property.
ENUM(gPropShowValueType, default_ = 1, numbert, numberu, numbers, numberts, numberms);

} // namespace game
