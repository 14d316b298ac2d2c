#pragma once

#include "engine/base/Value.h"

namespace game::recoveryRead {

// The rules of a feature: introduceTitle, a text's id; introduceDescrible, a list of {des}; introduceType, where they are
// shown (introduceDef::IntroduceType). Nothing for an id without them.
Value getIntroduceCfg(int introduceID);

} // namespace game::recoveryRead
