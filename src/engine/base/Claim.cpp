/*
 * Remembers the file and line that first took each subject, in one map that both overloads share.
 */
#include "engine/base/Claim.h"

#include <map>
#include <stdexcept>

namespace engine {

void claim(std::string_view kind, std::string_view key, Place place)
{
	// Local, so it is built at the first claim, whichever file's globals start first.
	static std::map<std::string, std::string> places; // by kind and key; filled before main()
	std::string subject = std::string(kind) + " " + std::string(key);
	std::string here = std::string(place.file_name()) + ":" + std::to_string(place.line());
	if (auto [other, isNew] = places.emplace(subject, here); !isNew)
		throw std::logic_error("the " + subject + " is entered twice: in " + other->second + " and in " + here);
}

void claim(std::string_view kind, int key, Place place)
{
	// 7 and "7" of one kind collide.
	claim(kind, std::to_string(key), place);
}

} // namespace engine
