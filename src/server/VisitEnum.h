#pragma once

#include "server/CityEnum.h"

// What only visits and their server agree on.
namespace serverEnum {

// A condition beside those of ConditionTypeEnum: [AREA_LEVEL, the area, the level that it must have].
ENUM(VisitConditionEnum, AREA_LEVEL = 8);

} // namespace serverEnum
