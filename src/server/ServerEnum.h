#pragma once

#include "engine/base/Enum.h"

#include <string>

// The enumerations on which client and server agree: `ResourceTypeEnum::GOLD`, and by name for data and
// developer screens. Their members stand in res/enum, a file a theme, all named in ServerEnumFiles.h.
// A name given twice does not compile.
namespace serverEnum {

#define SERVER_ENUM(...) ENUM(__VA_ARGS__);
#include "server/ServerEnumFiles.h"
#undef SERVER_ENUM

// Those that stand inside another table.
struct QuestEnum {
	using QuestState = QuestStateEnum;
};
struct AchievementEnum {
	using AchievementState = QuestStateEnum;
};
struct CouncilEnum {
	using MinisterState = MinisterStateEnum;
};

// The enumeration of that name. An unknown name is a slip in code or data: it is reported, and has no members.
const engine::EnumMembers &includeServerEnum(std::string_view name);

} // namespace serverEnum

namespace game {
using namespace serverEnum;
}
namespace server {
using namespace serverEnum;
}
