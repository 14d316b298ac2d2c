#pragma once

#include "app/common/ItemInfo.h"

#include <string>

// The themed months: their tasks and boxes (rows of activity_monthly, by ActivityMonthlyDef's TaskType) and boards.
namespace game::activityMonthlyRead {

Value getMonth(int taskType);          // the whole row
int getMonthPreQuestID(int questID);   // the one before it in its chain; 0: it is the first
Value getMonthTaskInfo(int questID);   // {label, ...}
int getMonthTaskBoxType(int taskType); // 1: keys by the task type, 2: by the board
Value getKeyNum(int taskType);         // [type, key item, count], or nothing

} // namespace game::activityMonthlyRead

namespace game::activityBoardRead {

Value getKeyNum(int boardID);
Value getPrice(int boardID); // of each square: [type, key item, count]
Value getFinalReward(int boardID);

} // namespace game::activityBoardRead

// What of an event still works in which of its stages: rows of activity_template, by ActivityTypeEnum.
namespace game::activityTemplateRead {

bool isLogicEnd(int activityType, int stage, int logicType);

} // namespace game::activityTemplateRead
