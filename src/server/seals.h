#pragma once

#include "server/Changes.h"

#include <string>

namespace server {

// A wrong digit makes a record that reads as well as the right one. So behind each text that is stored stands a seal, made of the
// text and of the record's name. A text without one is an older version's.
enum class Seal {
	whole,
	missing,
	broken,    // the text isn't the one that was saved
	wrongName, // the text may be another record's
};
std::string sealed(const RecordName &name, const std::string &text);
Seal unseal(const RecordName &name, std::string &text); // takes a whole seal off

} // namespace server
