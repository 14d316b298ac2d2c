#pragma once

#include "server/Store.h"

#include <vector>

namespace server {

// Kingdoms as they were stored before there was a database: a file an account, two of the world, and journals of what was saved
// last.
struct FormerFiles {
	explicit FormerFiles(std::string of); // the folder
	void read();
	bool hasAccounts() const;
	void moveAway() const; // into a folder of their own, when the disk has all they hold in the database

	bool isTaken = false; // once already: they were put back, or couldn't all be moved away
	Store::Texts records;
	std::string problem; // one can't be read now
	std::string folder;
	std::vector<std::string> names;
};

} // namespace server
