#pragma once

#include "engine/base/Value.h"

// What lords, partners and heroes wear. A look is what is worn; decorations bring it, one for good, others for some days. It has
// the id of the first.
namespace game::skinRead {

// {type: SkinTypeEnum, lookID, name, icon, frame, toGain: a text, limitTime: days; of what the tailor makes: fabrication, need;
// partnerID or heroID: who wears it}. Nothing for an unknown one.
Value getDecorate(int64_t decorationID);
Value getSkinCfg(int skinType, int64_t lookID); // the same row; nothing for a look of another kind
int64_t getLookID(int64_t decorationID);        // 0: it brings none
int getAvatar(int64_t lookID, int sex = 0);     // who somebody is who wears it; partners as man or woman (SexEnum). 0: nobody
int getSkinTypeForDecorateID(int64_t decorationID);
Value getItemShowTimeDesc(int64_t decorationID); // how long it lasts, a text; nothing: for good

} // namespace game::skinRead
