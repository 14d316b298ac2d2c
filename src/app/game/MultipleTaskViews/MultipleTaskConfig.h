#pragma once

#include "engine/base/Enum.h"

// The tabs of the task hub, and what their red dots are asked for (gHintType TASK_TAB).
namespace game::MultipleTaskConfig {

ENUM(TaskTag, CHAPTER_MISSION = 1, BOUNTYCHEST, DAILYTASK, ACHIEVEMENT);
ENUM(TabHint, DAILYTASK = 1, ACHIEVEMENT = 3, BOUNTYCHEST, CHAPTER_MISSION);

} // namespace game::MultipleTaskConfig
