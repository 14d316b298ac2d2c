#pragma once

#include "engine/base/Value.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderLock.h"

#include <future>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace server {

using engine::Value;

// The files in the server's folder, which nobody else may have at the same time.
//
// What is saved together is there together, after a crash as after a power cut: either all the files are new or none. A save is
// one new file, a journal with all that has changed. A thread waits until the disk has it, and then puts its content into the
// places. So a program that dies loses nothing, and a machine at most the last moments. It knows nothing of what stands in them.
class Store {
public:
	explicit Store(std::string folder);
	~Store(); // when all is in its place
	Store(const Store &) = delete;
	Store &operator=(const Store &) = delete;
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
	using Texts = std::map<std::string, std::string>; // by file

	static bool isDone(const engine::FileResult &result); // what went wrong is told once
	void recover();
	void recoverOlder();
	void settle(); // begins to put into its place what waits, unless that is going on
	void settled();

	std::string folder_, problem_;
	engine::FolderLock lock_;
	std::map<std::string, size_t> saved_; // what each file holds, as a hash
	Texts waiting_;                       // what stands in journals only
	std::vector<std::string> journals_;   // their paths, the oldest first
	int last_ = 0;                        // journal's number
	struct Settling {
		std::shared_ptr<const Texts> texts;
		size_t journals = 0;
		std::future<engine::FileResult> result;
	} settling_;
};

} // namespace server
