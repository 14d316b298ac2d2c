#pragma once

#include "engine/base/Value.h"

namespace engine {

// JSON text to free records and back.
//
// Tables keep the order of their keys, whole numbers stay whole, [] is an empty list and {} an empty
// table. Comments are passed over, since people write the game's tables by hand.
struct Json {
	struct Decoded {
		Value value;       // nothing after a failure
		std::string error; // "line 3, column 7: ..."; empty when all is well
		explicit operator bool() const { return error.empty(); }
	};
	static Decoded decode(std::string_view text);
	// What JSON can't express (functions, handles, infinity, NaN) becomes null. Keys that are numbers become texts.
	static std::string encode(const Value &value, bool indented = false);

	// For files of our own, which must give back tables whose keys are numbers: encode(toStored(value)).
	static Value toStored(const Value &value);
	static Value fromStored(const Value &stored);
};

} // namespace engine
