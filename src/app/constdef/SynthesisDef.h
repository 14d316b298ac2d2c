/*
 * Research and synthesis each have a running and a completed state; IDLE is 0.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::SynthesisDef {

ENUM(State, IDLE = 0, RESEARCH, RESEARCH_COMPLETE, SYNTHESIS, SYNTHESIS_COMPLETE);

} // namespace game::SynthesisDef
