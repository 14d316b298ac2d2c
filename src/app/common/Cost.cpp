#include "app/common/Cost.h"

namespace game {

Cost Cost::from(const Value &entry)
{
	auto field = [&](const char *name, int position) {
		return (entry.isList() ? entry.at(position) : entry[name].isNothing() ? entry[position] : entry[name]).toWhole();
	};
	return {field("type", 1), field("id", 2), field("count", 3)};
}

} // namespace game
