#pragma once

#include "server/Changes.h"

#include <map>
#include <string_view>

namespace server {

// What a database that the library refuses still holds: every record of the store's one table that stands whole in some page.
//
// It reads the pages themselves, in the format that the library has laid down for good (sqlite.org/fileformat2.html), and
// changes nothing. Of what is lost it knows only between which records it stood.
struct BrokenDatabase {
	explicit BrokenDatabase(std::string_view file); // all its bytes

	std::map<RecordName, std::string> records;
	struct Gap {
		RecordName first, last; // their owners may have lost something, too
	};
	std::vector<Gap> gaps;
};

} // namespace server
