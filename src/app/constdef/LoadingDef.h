#pragma once

#include "engine/base/Enum.h"

// Tags of the loading mask: it is closed with the tag that opened it.
namespace game::LoadingDef::Tag {

NAMED(Global);
NAMED(Connect);
NAMED(Request); // followed by the request's number
NAMED(Res);
NAMED(Payment);
NAMED(Matching);
NAMED(Duel_BattleSkip);

} // namespace game::LoadingDef::Tag
