#pragma once

#include "engine/base/Value.h"

#include <string>

// The cards of the activity center, by event.
namespace game::activityCenterRead {

Value getCfgs(); // all, by id
Value getCfgByID(int activityID);
int getSource(int activityID);

} // namespace game::activityCenterRead

// The tasks of the week.
namespace game::activityLimitedTimeRead {

Value getEventCfg(int questID);          // {taskID, describe, reward, jumpID}
Value getActivityGiftID(int activityID); // goods beside them; nothing: there are none
Value getActivityGiftName(int activityID);
Value getTitlePos(int activityID);
Value getTimePos(int activityID);

} // namespace game::activityLimitedTimeRead

// The event's chest, by group. Chests that count openings are numbered from 1.
namespace game::activityCycleTimeRead {

Value getCycleTimeCfg(int groupID);
Value getTimeEventCfgByID(int eventID);       // a deed that brings points: {taskName, describe, icon, count, score}
int getMaxOpenIndex(int groupID);             // how many of those chests there are
int getOpenTime(int groupID, int index);      // after how many openings in all it comes; 0: there is no such chest
int getPreOpenTime(int groupID, int index);   // the one before it
int getShowOpenTimes(int groupID, int index); // from there on
Value getTimesReward(int groupID, int index); // the thing that stands for it; of a higher one the last

} // namespace game::activityCycleTimeRead

// What the first purchase brings: {heroID, partnerID, reward1, reward2, partnerName, heroName, jump}
namespace game::FirstChargeRead {

Value getCfg();
int getJump(); // the page where one buys

} // namespace game::FirstChargeRead
