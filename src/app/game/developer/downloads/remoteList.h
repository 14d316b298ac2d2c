#pragma once

#include "app/common/tabMachine/Flow.h"

namespace game::developer {

// The list of what comes on demand, as it is here and as its host has it.
struct ModuleList {
	std::string path; // of the file; "": there is none
	Value content;    // nothing when it can't be read
};
ModuleList localModuleList();
std::string remoteListAddress(const Value &version);
std::string remoteListFile();                               // where it is written
TabOf<ModuleList> tabFetchRemoteList(const Value &version); // an old one has gone before

// By name and by path of all that a list names, their digests.
struct Digests {
	explicit Digests(const Value &list);
	Value modules = Value::table(), files = Value::table();
};

std::vector<std::string> linesOf(const std::string &file); // below the writable folder

} // namespace game::developer
