#pragma once

#include "app/common/Cost.h"

namespace game {

// A thing that is won, paid or shown: of which kind (ResourceTypeEnum), which one, and how many. What every item cell
// and tip takes.
struct ItemInfo : Cost {
	Value extra = {}; // of an item: 1 marks a rare one; of a partner: its sex
	Value range = {}; // [least, most], where the count isn't settled yet
	Value tag = {};   // another thing that came with it, or that it was turned into
	static ItemInfo
	from(const Value &entry); // [type, id, count, extra], or a record: {type, id, count or num, extra or sex, tag}
};

} // namespace game
