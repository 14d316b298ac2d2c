#pragma once

#include "engine/base/Enum.h"

// The enumerations of res/enum/task.txt, on which client and server agree.
namespace serverEnum {

#define SERVER_ENUM(...) ENUM(__VA_ARGS__);
#include "../../res/enum/task.txt"
#undef SERVER_ENUM

// Those that stand inside another table.
struct QuestEnum {
	using QuestState = QuestStateEnum;
};
struct AchievementEnum {
	using AchievementState = QuestStateEnum;
};

} // namespace serverEnum

namespace game {
using namespace serverEnum;
}
namespace server {
using namespace serverEnum;
}
