/*
 * Gets files and folders onto the disk with fsync(). A new content is written beside the target,
 * synced, and then renamed over it, so that the path never shows half of it.
 */
#include "engine/files/LastingFile.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>

#include <fcntl.h>
#include <unistd.h>

namespace engine {

static FileResult failed(const std::string &path)
{
	// With errno 0 the text would speak of success, so EIO takes its place.
	return {path + ": " + std::strerror(errno ? errno : EIO)};
}

FileResult syncToDisk(const std::string &path)
{
	int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
	if (file < 0)
		return failed(path);
	// some file systems can't do it for folders, and say so: they keep names in their own way
	FileResult result = fsync(file) == 0 || errno == EINVAL ? FileResult() : failed(path);
	::close(file);
	return result;
}

FileResult writeToDisk(const std::string &path, std::string_view content)
{
	std::string beside = path + ".new";
	int file = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
	if (file < 0)
		return failed(path);
	bool isWritten = true;
	while (isWritten && !content.empty()) {
		ssize_t count = ::write(file, content.data(), content.size());
		// write() may take just a part, or be interrupted before it takes anything; both times the
		// loop goes on with what is left.
		isWritten = count > 0 || errno == EINTR;
		content.remove_prefix(static_cast<size_t>(std::max<ssize_t>(count, 0)));
	}
	FileResult result = isWritten && fsync(file) == 0 ? FileResult() : failed(path);
	::close(file);
	if (result && std::rename(beside.c_str(), path.c_str()) != 0)
		result = failed(path);
	if (!result)
		::unlink(beside.c_str());
	return result;
}

} // namespace engine
