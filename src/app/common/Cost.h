#pragma once

#include "engine/base/Value.h"

namespace game {

// What something costs, or what is won or owned: a row [type, id, count], or a record with those names.
struct Cost {
	int64_t type = 0, id = 0, count = 0;
	static Cost from(const Value &entry); // either form
	Value toValue() const { return Value::list({type, id, count}); }
};

} // namespace game
