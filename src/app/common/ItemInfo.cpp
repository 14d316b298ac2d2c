#include "app/common/ItemInfo.h"

#include "app/common/things.h"

namespace game {

ItemInfo ItemInfo::from(const Value &entry)
{
	auto field = [&](int64_t place, std::initializer_list<const char *> names) {
		Value found = entry[Value(place)];
		for (const char *name : names)
			if (!found)
				found = entry[name];
		return found;
	};
	ItemInfo info;
	info.type = field(1, {"type"}).toWhole();
	info.id = field(2, {"id"}).toWhole();
	Value count = field(3, {"count", "num"});
	if (count.isTable() || count.isList())
		info.range = count;
	else
		info.count = count.toWhole();
	info.extra = field(4, {"sex", "extra"});
	info.tag = entry["tag"];
	return info;
}

std::vector<ItemInfo> thingsOf(const Value &list)
{
	std::vector<ItemInfo> things;
	for (const Value &entry : list.items())
		things.push_back(ItemInfo::from(entry));
	return things;
}

} // namespace game
