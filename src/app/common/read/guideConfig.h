#pragma once

#include "engine/base/Value.h"

// The guides that there are. A row of custom/guide: {type: of GuideType, steps}; the main ones play in their order.
namespace game::guideConfig {

std::vector<int64_t> getMainIDList();
Value getMainConfig(int64_t id); // nothing: there is no such guide
Value getTriggerConfig(int64_t id);
Value getMildGuide(int64_t id);
bool isLocalBattleSection(int64_t sectionID); // a stage that a guide plays without the server

} // namespace game::guideConfig
