#pragma once

#include "engine/base/Enum.h"

// The enumerations of res/enum/city.txt, on which client and server agree.
namespace serverEnum {

#define SERVER_ENUM(...) ENUM(__VA_ARGS__);
#include "../../res/enum/city.txt"
#undef SERVER_ENUM

struct CouncilEnum { // one that stands inside another table
	using MinisterState = MinisterStateEnum;
};

} // namespace serverEnum

namespace game {
using namespace serverEnum;
}
namespace server {
using namespace serverEnum;
}
