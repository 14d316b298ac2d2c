#pragma once

#include "engine/base/Value.h"

// The stories that are told between the player's doings. A row of custom/plot: {repeat, male, female}: whether it may
// be seen again, and its steps for either player; without female ones both see the same.
namespace game::plotRead {

Value gender_getPlotID(int64_t genderPlotID); // [male, female], or nothing; its row is the same list, or {male, female}
Value gender_getPlotIDWithSex(int64_t genderPlotID, int sex); // of a partner's story: the one for that SexEnum, or nothing
Value getPlotChapterStepList(int64_t plotID, int sex);        // empty: there is nothing to play
int getPlotChaper_repeat(int64_t plotID);                     // 1: again and again
std::vector<int64_t> getPlotIDList();

} // namespace game::plotRead
