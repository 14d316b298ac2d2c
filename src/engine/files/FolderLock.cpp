#include "engine/files/FolderLock.h"

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace engine {

FolderLock::FolderLock(const std::string &folder)
{
	std::error_code ignored; // who can't write there is told so when he saves
	std::filesystem::create_directories(folder, ignored);
	std::filesystem::path lock = std::filesystem::path(folder) / "lock";
	for (const auto &own : {std::filesystem::path(folder), lock}) // copies of a disk that can't be written to can't be either
		std::filesystem::permissions(own, std::filesystem::perms::owner_write, std::filesystem::perm_options::add, ignored);
	file_ = ::open(lock.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
	isTaken_ = file_ >= 0 && flock(file_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
	if (isTaken_) {
		std::getline(std::ifstream(lock), holder_);
		if (holder_.empty())
			holder_ = "another program";
	} else if (file_ >= 0 && ftruncate(file_, 0) == 0) {
		dprintf(file_, "%s (process %d)\n", program_invocation_short_name, getpid());
	}
}

FolderLock::~FolderLock()
{
	if (file_ >= 0)
		::close(file_);
}

} // namespace engine
