#include "engine/files/FolderLock.h"

#include <cerrno>
#include <filesystem>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace engine {

FolderLock::FolderLock(const std::string &folder)
{
	std::error_code ignored; // who can't write there is told so when he saves
	std::filesystem::create_directories(folder, ignored);
	file_ = ::open((std::filesystem::path(folder) / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
	isTaken_ = file_ >= 0 && flock(file_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

FolderLock::~FolderLock()
{
	if (file_ >= 0)
		::close(file_);
}

} // namespace engine
