#pragma once

#include "engine/base/Value.h"

// The guides that there are, the main ones in their order. A row of custom/guide: {type: of GuideType, first: a GuidePlayer
// that comes before all else, plot: a story that comes before it, game: a section of the gem game that follows the story
// {sectionID, jumpID, jumpParam}, steps: the rules of GuideView, fromCity: it begins there, row 1 leads him to it, and it ends
// when he gets no nearer to its aim, until: conditions that end it, untilGrown: it ends as soon as any hero has grown, hint: it
// makes sense only while this red dot stands, stands: a mild one that is there without being asked for}.
namespace game::guideConfig {

std::vector<int64_t> getMainIDList();
Value getMainConfig(int64_t id); // nothing: there is no such guide
Value getTriggerConfig(int64_t id);
Value getMildGuide(int64_t id);
Value getGuide(int64_t id); // of whatever type
std::vector<int64_t> getStandingMildIDList();
bool isLocalBattleSection(int64_t sectionID); // a stage that a guide plays without the server

} // namespace game::guideConfig
