/*
 * Tells two kinds of recovery apart: DELETE is 1, RESET is 2.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::RecoverDef {

ENUM(RecoverType, DELETE = 1, RESET);

} // namespace game::RecoverDef
