#pragma once

#include "engine/base/Enum.h"

// The tabs of the task hub.
namespace game::MultipleTaskConfig {

ENUM(TaskTag, CHAPTER_MISSION = 1, BOUNTYCHEST, DAILYTASK, ACHIEVEMENT);

} // namespace game::MultipleTaskConfig
