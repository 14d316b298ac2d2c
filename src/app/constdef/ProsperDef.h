#pragma once

#include "server/TaskEnum.h"

// The path of prosperity.
namespace game::ProsperDef {

ENUM(ActivityStage, PREPARE = 1, OPEN, SETTLE, END);
ENUM(Track, FREE = 1, PAY);
using TaskState = QuestStateEnum; // PROGRESS; COMPLETE: its experience waits; REWARDED

} // namespace game::ProsperDef
