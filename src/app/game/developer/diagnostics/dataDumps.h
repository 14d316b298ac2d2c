#pragma once

#include "engine/base/Value.h"

#include <span>
#include <string>

namespace game::developer {

// What the client's controllers know of features that are hard to look into otherwise, as texts. testDataLog shows them, and
// scripts ask for them.
struct DataDump {
	const char *title, *key;
	std::string (*text)(int64_t id); // 0: none was asked for. With marks as %{sgreen}...%{/sgreen}
};
std::span<const DataDump> dataDumps();

// Who may look over a shoulder, or read the log, must not learn how to log in as somebody else.
Value masked(const Value &record);

} // namespace game::developer
