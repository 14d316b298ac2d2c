#pragma once

#include "server/ServerEnum.h"

namespace game::CouncilConfig {

// What the player can do with a minister now. Below UPGRADE the hero has no post yet.
ENUM(HeroOptType, NOT_OWNED = MinisterStateEnum::UNLOCK, APPOINT = MinisterStateEnum::CAN_APPOINT, UPGRADE = 1, MAX, EXP_ING);

} // namespace game::CouncilConfig
