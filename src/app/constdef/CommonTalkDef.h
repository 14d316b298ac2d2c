#pragma once

#include "engine/base/Enum.h"

// To which side of its anchor a speech bubble opens, and where its arrow points.
namespace game::CommonTalkDef {

ENUM(Horizontal, Left = 1, Right);
ENUM(Vertical, Top = 1, Bottom);

} // namespace game::CommonTalkDef
