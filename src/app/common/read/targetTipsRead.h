#pragma once

#include "engine/base/Value.h"

// What the toasts about tasks say.
namespace game::targetTipsRead {

// The row of a task, else the one for all of its type (TaskType); nothing: its toasts are off. {tipsType [on completion,
// on progress], tipsTextTitle, tipsText, tipsSpecialNum, tipIcon, tipsTextProgress, tipIconProgress}
Value getConfig(int taskType, int64_t taskID);

} // namespace game::targetTipsRead
