#include "server/ServerEnum.h"

#include "engine/base/Log.h"

namespace serverEnum {

const engine::EnumMembers &includeServerEnum(std::string_view name)
{
#define SERVER_ENUM(Name, ...)                                                                                                   \
	if (name == #Name)                                                                                                           \
		return engine::membersOf<Name>();
#include "server/ServerEnumFiles.h"
#undef SERVER_ENUM
	static const engine::EnumMembers none("");
	engine::reportOnce(name, "no server enumeration " + std::string(name));
	return none;
}

} // namespace serverEnum
