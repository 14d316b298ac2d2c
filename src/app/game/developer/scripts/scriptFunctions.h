#pragma once

#include "engine/base/Value.h"

#include <vector>

namespace game::developer {

class DebugScripts;

// What a script of the console can do beside the language itself. One more is one more row in scriptFunctions.cpp.
struct ScriptFunction {
	const char *name;
	std::string usage;
	std::function<Value(DebugScripts &scripts, const Value &arguments)> run; // a list; what is thrown ends the script
};
std::vector<ScriptFunction> scriptFunctions();

} // namespace game::developer
