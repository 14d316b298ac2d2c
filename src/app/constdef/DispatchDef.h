#pragma once

#include "engine/base/Enum.h"

namespace game {

// The posts to which a hero can be sent.
ENUM(gDispatchType, TAX = 31, HARVEST, TRAIN, VISIT_NEW_POS_ONE = 71, VISIT_NEW_POS_TOW, VISIT_NEW_POS_THREE, CONGRESS_POS_ONE,
	 CONGRESS_POS_TOW = 75, CONGRESS_POS_THREE, PRODUCE_POS_ONE = 80, PRODUCE_POS_TOW, PRODUCE_POS_THREE, TRAINCAMP_POS_ONE = 98,
	 TRAINCAMP_POS_TWO, TRAINCAMP_POS_THREE);

} // namespace game
