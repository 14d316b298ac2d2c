#include "app/common/read/resourceReplaceRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/things.h"

namespace game::resourceReplaceRead {

std::vector<ItemInfo> getReplaceList(int type, int64_t id)
{
	const Value &table = gConfig->getServerTable("resource_replace");
	Value row = table[Value(std::to_string(type) + "_" + std::to_string(id))];
	return thingsOf((row ? row : table[Value(type)])["list"]);
}

} // namespace game::resourceReplaceRead
