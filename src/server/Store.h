#pragma once

#include "engine/base/Value.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderLock.h"

#include <map>
#include <string>
#include <vector>

namespace server {

using engine::Value;

// The files in the server's folder, which nobody else may have at the same time.
//
// What is saved together is there together: after a crash either all the files are new or none. It knows nothing of
// what stands in them.
class Store {
public:
	explicit Store(std::string folder);
	const std::string &problem() const { return problem_; } // why nothing here can be relied on; "": all is well
	bool isTaken() const { return lock_.isTaken(); }        // that is why: another program has the files

	struct Found {
		Value record;
		std::string problem;   // neither: there is no such file
		bool isBroken = false; // it can be read, but makes no sense
	};
	Found read(const std::string &name);
	std::string setAside(const std::string &name); // under another name, which it gives
	std::vector<std::string> names() const;

	// Leaves out what hasn't changed since. False: nothing is lost, but it has to be tried again.
	bool save(const std::map<std::string, Value> &records);

private:
	bool isDone(const engine::FileResult &result); // what went wrong is told once
	void recover();
	bool finish(); // puts the files of the journal in their places

	std::string folder_, problem_;
	engine::FolderLock lock_;
	std::map<std::string, size_t> saved_; // what each file holds, as a hash
	// New files that are written and wait beside the old ones, also as hashes. The journal, a file of its own, has their names:
	// once it is there, all of them will get into their places, and before that none.
	std::map<std::string, size_t> journal_;
};

} // namespace server
