#pragma once

#include "engine/base/Value.h"

namespace engine {

// Tables as people and older files write them, read as data; nothing in them is run:
//
//	local map = {id = 7, [3] = "c", "first", {x = 0.5}} -- a comment
//	return map
//
// Also the braces alone. Entries keep their order; what has no key is counted from 1.
struct TableText {
	struct Read {
		Value value;
		std::string error; // "line 3: ..."; empty when all is well
		explicit operator bool() const { return error.empty(); }
	};
	static Read read(std::string_view text);
	static std::string write(const Value &table); // on one line, {[1]=1,["ok"]=true}, which read() takes back
};

} // namespace engine
