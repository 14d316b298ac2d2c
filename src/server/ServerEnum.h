#pragma once

#include "server/ActivityEnum.h"
#include "server/AllianceEnum.h"
#include "server/BattleEnum.h"
#include "server/CityEnum.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"

#include <string>

// The enumerations on which client and server agree, by name, for data and developers' screens. Code includes the header of the
// theme that it needs, so that a new member of one theme doesn't build everything anew: `ResourceTypeEnum::GOLD` stands in
// ResourceEnum.h. Their members stand in res/enum, a file a theme. A name given twice does not compile.
namespace serverEnum {

// The enumeration of that name. An unknown name is a slip in code or data: it is reported, and has no members.
const engine::EnumMembers &includeServerEnum(std::string_view name);

} // namespace serverEnum
