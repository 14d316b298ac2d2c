#pragma once

#include <string>

namespace engine {

// Keeps a folder for this program alone, as long as the object lives. A program that dies gives it up.
class FolderLock {
public:
	explicit FolderLock(const std::string &folder); // makes the folder when there is none
	~FolderLock();
	FolderLock(const FolderLock &) = delete;
	FolderLock &operator=(const FolderLock &) = delete;
	bool isTaken() const { return isTaken_; }             // by somebody else:
	const std::string &holder() const { return holder_; } // "kingdom-server (process 4711)"

private:
	int file_ = -1;
	bool isTaken_ = false;
	std::string holder_;
};

} // namespace engine
