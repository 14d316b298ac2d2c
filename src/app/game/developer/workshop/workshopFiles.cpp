/*
 * Makes time-stamped names and paths in "logs" for what the workshop writes.
 */
#include "app/game/developer/workshop/workshopFiles.h"

#include <algorithm>
#include <ctime>

namespace game::developer::workshopFiles {

std::string stamped(const std::string &kind)
{
	char text[32];
	std::time_t now = std::time(nullptr);
	std::tm local{};
	localtime_r(&now, &local);
	std::strftime(text, sizeof text, "_%Y_%m_%d_%H_%M_%S", &local);
	return kind + text;
}

std::string path(const std::string &typedName, const char *extension)
{
	std::string name = typedName;
	// Separators and colons become underscores, so "a/b" with ".json" gives logs/a_b.json, not a
	// folder a.
	std::replace_if(name.begin(), name.end(), [](char c) { return c == '/' || c == '\\' || c == ':'; }, '_');
	return "logs/" + name + extension;
}

} // namespace game::developer::workshopFiles
