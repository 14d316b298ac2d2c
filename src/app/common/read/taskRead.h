#pragma once

#include "engine/base/Value.h"

#include <vector>

// What tasks ask for, bring, and where they are done.
namespace game::taskRead {

Value get(int taskID);           // {type, aimParam, text...}; nothing: there is no such task
int64_t getAim(int taskID);      // how often, or how far
Value getDesc(int taskID);       // a deferred text
Value getDailyTask(int questID); // {taskID, jumpID, active, reward}

} // namespace game::taskRead

namespace game::achievementRead {

Value get(int achievementID); // {achievementType, taskID, jumpID, achievementShow, reward, rewardTipsType, Sort}

} // namespace game::achievementRead

namespace game::missionRead {

Value getChapter(int index);
Value getMission(int questID); // {taskID, jumpID, mildGuideID, lastID, next, shortTitle, reward...}

// A mission that is a part of a story: the which, of how many. A mission that stands alone is part 1 of 1.
struct Part {
	int number = 1, count = 1;
};
Part getPart(int questID);

} // namespace game::missionRead

// The boxes at the bar of the day's activity.
namespace game::activeTaskRead {

std::vector<int> getActiveIDs(); // from the lowest on
int getTargetActive(int activeID);
Value getReward(int activeID);

} // namespace game::activeTaskRead
