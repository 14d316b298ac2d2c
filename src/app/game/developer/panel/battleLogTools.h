#pragma once

#include <cstdint>
#include <string>
#include <vector>

// What battles have written below "logs/" while "战斗Log" was on.
namespace game::developer::battleLogs {

struct Entry {
	std::string file;
	int64_t time = 0; // 0: its name tells none
};
struct Found {
	std::vector<Entry> actions, operations; // the oldest first
};
Found find();
void clean();   // the oldest of each kind, where there are 7 or more
void print();   // the newest of each kind
void copyOut(); // to where the device has room for files of the user's

} // namespace game::developer::battleLogs
