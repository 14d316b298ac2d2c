#pragma once

#include "engine/base/Value.h"

namespace game::councilRead {

Value getPositionCfgForId(int postId); // a row of council_position; nothing for a post without one
Value getPositionCfg();                // all rows, by post
int64_t getMaxLevelKnowledgeNeed();    // at which the highest post begins

} // namespace game::councilRead
