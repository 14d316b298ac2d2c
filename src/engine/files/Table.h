#pragma once

#include "engine/base/Value.h"

#include <atomic>
#include <stdexcept>
#include <thread>
#include <vector>

namespace engine {

// A table of rows from JSON: the file name.json, or the folder name/ with a file a feature, or both.
//
// Each holds an object of rows by id: {"1001": {"name": 450001}}. Ids that are numbers are read as such.
// A row that two files have is an error, which names both; so is a file that can't be read.
Value readTable(const std::string &name); // throws UnreadableTable
struct UnreadableTable : std::runtime_error {
	using std::runtime_error::runtime_error;
};
std::vector<std::string> tablesIn(const std::string &folder); // their names

// Another thread reads all tables of some folders while a game starts, so that readTable() finds them ready. One stands at a
// time. A folder that is given twice has two readers, who each get tables of their own.
class TablesAhead {
public:
	explicit TablesAhead(std::vector<std::string> folders);
	~TablesAhead();
	TablesAhead(const TablesAhead &) = delete;
	TablesAhead &operator=(const TablesAhead &) = delete;
	static void forget(); // files have changed

private:
	void read(const std::vector<std::string> &folders);
	std::atomic<bool> isEnding_{false};
	std::thread thread_;
};

} // namespace engine
