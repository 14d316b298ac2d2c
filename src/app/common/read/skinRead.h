#pragma once

#include "engine/base/Value.h"

// What king, queen and partners wear, by the ids of their decorations or by kind (SkinTypeEnum) and look.
namespace game::skinRead {

Value getDecorate(int64_t decorationID); // {type, lookID, name, icon, frame, avatar, limitTime}; nothing for an unknown one
Value getSkinCfg(int skinType, int64_t lookID); // the same row
int getSkinTypeForDecorateID(int64_t decorationID);
Value getItemShowTimeDesc(int64_t decorationID); // how long it lasts, a text; nothing: for good

} // namespace game::skinRead
