#pragma once

#include "engine/base/Value.h"

// What a chapter's last enemy calls out on the map, rows of section_boss: {avatarID, textTip, isWarnAutoShow}.
namespace game::mainSectionBossRead {

Value getCfg(int sectionID);        // nothing where nobody speaks
bool isWarnAutoShow(int sectionID); // as soon as the stage is the next one

} // namespace game::mainSectionBossRead
