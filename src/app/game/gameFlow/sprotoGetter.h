#pragma once

#include "engine/net/Schema.h"

namespace game {

inline constexpr const char *gSprotoRootPath = "protocol"; // below the game's files

// Reads sets of protocol schemas, each the files of one folder, and keeps them by name.
class sprotoGetter {
public:
	void init(const std::string &set, std::string_view folder);
	std::shared_ptr<const Schema> getSchema(const std::string &set) const; // null before its init

private:
	std::map<std::string, std::shared_ptr<const Schema>> sets_;
};

} // namespace game
