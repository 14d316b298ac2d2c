#include "app/common/ui/Screens.h"

#include <map>
#include <stdexcept>

namespace game {

namespace {

std::map<std::string, ScreenClass, std::less<>> &classes()
{
	static std::map<std::string, ScreenClass, std::less<>> all; // filled before main(), never changed after
	return all;
}

} // namespace

const ScreenClass *Screens::find(std::string_view name)
{
	auto found = classes().find(name);
	return found == classes().end() ? nullptr : &found->second;
}

std::vector<std::string> Screens::names()
{
	std::vector<std::string> all;
	for (auto &[name, entry] : classes())
		all.push_back(name);
	return all;
}

void Screens::add(const ScreenClass &entry)
{
	if (!classes().emplace(entry.name, entry).second)
		throw std::logic_error("two screens are named " + entry.name);
}

} // namespace game
