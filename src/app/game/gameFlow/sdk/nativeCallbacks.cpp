/*
 * Keeps a table from names to functions, which NativeCallback objects fill as they are built and
 * which call searches for the name it is given.
 */
#include "app/game/gameFlow/sdk/nativeCallbacks.h"

#include "engine/base/Log.h"

#include <map>

namespace game {

namespace {

using Functions = std::map<std::string, void (*)(const Value &argument)>;
// A local static is built at its first use, so entries from other files' static objects find it
// ready in whatever order they run.
Functions &functions() // filled before main()
{
	static Functions all;
	return all;
}

} // namespace

NativeCallback::NativeCallback(const std::string &name, void (*function)(const Value &argument))
{
	// A name entered twice keeps the later function.
	functions()[name] = function;
}

bool NativeCallback::exists(const std::string &name)
{
	return functions().contains(name);
}

void NativeCallback::call(const std::string &name, const Value &argument)
{
	auto found = functions().find(name);
	if (found == functions().end())
		log("the platform calls an unknown function: " + name);
	else
		found->second(argument);
}

} // namespace game
