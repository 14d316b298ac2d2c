#include "app/common/read/resourceReplaceRead.h"

#include "app/common/ConfigManager.h"

namespace game::resourceReplaceRead {

std::vector<ItemInfo> getReplaceList(int type, int64_t id)
{
	const Value &table = gConfig->getServerTable("resource_replace");
	Value row = table[Value(std::to_string(type) + "_" + std::to_string(id))];
	std::vector<ItemInfo> list;
	for (const Value &thing : (row ? row : table[Value(type)])["list"].items())
		list.push_back(ItemInfo::from(thing));
	return list;
}

} // namespace game::resourceReplaceRead
