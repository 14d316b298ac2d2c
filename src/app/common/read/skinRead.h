#pragma once

#include "engine/base/Value.h"

// What king, queen and partners wear, by the ids of their decorations.
namespace game::skinRead {

Value getDecorate(int64_t decorationID); // {type, name, icon, frame, limitTime}; nothing for an unknown one
int getSkinTypeForDecorateID(int64_t decorationID); // SkinTypeEnum
Value getItemShowTimeDesc(int64_t decorationID); // how long it lasts, a text; nothing: for good

} // namespace game::skinRead
