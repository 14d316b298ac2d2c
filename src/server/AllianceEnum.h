#pragma once

#include "engine/base/Enum.h"

// The enumerations of res/enum/alliance.txt, on which client and server agree.
namespace serverEnum {

#define SERVER_ENUM(...) ENUM(__VA_ARGS__);
#include "../../res/enum/alliance.txt"
#undef SERVER_ENUM

} // namespace serverEnum

namespace game {
using namespace serverEnum;
}
namespace server {
using namespace serverEnum;
}
