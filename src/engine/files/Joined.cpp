/*
 * Merges the entries of a folder's JSON files into one table, while a map remembers which file
 * brought each key, so that a clash can name both files.
 */
#include "engine/files/Joined.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

#include <map>

namespace engine {

Joined joinFolder(std::string_view folder)
{
	Joined joined;
	std::map<std::string, std::string> whose;
	auto complain = [&](const std::string &what) {
		joined.errors.push_back(what);
		log(std::string(folder) + ": " + what);
	};
	for (auto &entry : files().list(folder)) {
		if (entry.isFolder || !entry.name.ends_with(".json"))
			continue;
		auto read = Json::decode(files().read(std::string(folder) + "/" + entry.name));
		if (!read || !read.value.isTable())
			complain(entry.name + ": " + (read ? "holds no table" : read.error));
		for (auto [key, value] : read.value.entries()) {
			// emplace() changes nothing when the key is already there, so place still names the
			// file that had it first.
			auto [place, isNew] = whose.emplace(key.toText(), entry.name);
			if (isNew)
				joined.value.set(key, value);
			else
				complain(entry.name + " and " + place->second + " both have " + key.toText());
		}
	}
	return joined;
}

} // namespace engine
