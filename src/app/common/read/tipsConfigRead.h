#pragma once

#include "engine/base/Value.h"

// How red dots are drawn.
namespace game::tipsConfigRead {

const Value &getCfgs();        // rows {functionType, showType}, by gHintType
int getShowType(int hintType); // gHintShowType

} // namespace game::tipsConfigRead
