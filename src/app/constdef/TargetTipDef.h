#pragma once

#include "engine/base/Enum.h"

namespace game::TargetTipDef {

// Whose progress a task toast tells. With the task's id it is the key of the toast's row.
ENUM(TaskType, DailyTask = 1, BountyChest, Achievement, NewbieTask, MainMission, PathProsper, MissionChapter);

} // namespace game::TargetTipDef

namespace game {
namespace gTargetTipDef = TargetTipDef;
}
