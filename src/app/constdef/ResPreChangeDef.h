/*
 * Numbers three kinds of change from 1: Train, Produce, Collect.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::ResPreChangeDef {

ENUM(Type, Train = 1, Produce, Collect);

} // namespace game::ResPreChangeDef
