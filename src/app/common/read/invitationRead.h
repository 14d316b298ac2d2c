#pragma once

#include "engine/base/Value.h"

// The rules, tasks and prizes of invitations. Rows are nothing where there are none.
namespace game::invitationRead {

Value getBaseCfg();              // {timeLimit, acceptRewards, rewardsShow, raffleLimit}
Value getTaskCfg(int questID);   // {group, taskID, target, reward}
Value getTaskTypeCfg(int group); // {taskConfigID}: what its lords shall do, a row of taskRead
int getGroupID(int questID);     // 0: there is no such quest
int getMaxTaskNum(int group);
int getTaskIndex(int group, int taskID); // its place among the group's, from 1

} // namespace game::invitationRead
