#pragma once

#include "engine/base/Enum.h"

namespace serverEnum {

// Who travels with a carriage serves there, as others do in the kingdom's houses (gDispatchType). Each opens by the row of
// unlock_config that has the same number, and the first one with it the yard, which is a page of that number.
ENUM(DiplomacyPostEnum, DIPLOMACY_ONE = 30001, DIPLOMACY_TWO, DIPLOMACY_THREE);

} // namespace serverEnum

namespace server {
using namespace serverEnum;
}
namespace game {
using namespace serverEnum;
}
