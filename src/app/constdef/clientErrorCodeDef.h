#pragma once

#include "engine/base/Enum.h"

namespace game::clientErrorCodeDef {

// Why a campaign battle can't start.
ENUM(PVEErrorCode, NONE = 0, REPEAT, SECTION_LOCK, SECTION_CLOSE, CHAPTER_LOCK, CHAPTER_CLOSE, COST);

} // namespace game::clientErrorCodeDef
