/*
 * Resolves names to paths and does the file work on them. Reading goes through toRead, which takes
 * the first search path that has the name and falls back to the writable folder; changes go
 * through toWrite, which places relative names below the writable folder alone. fullPath remembers
 * its hits in found_, which mutex_ guards together with the search paths, so code that moves or
 * removes searched files has to clear it. Failures come back as a FileResult, an error text or an
 * empty value. The newest FileUtils answers files().
 */
#include "engine/files/FileUtils.h"

#include "engine/files/Overlay.h"

#include "engine/base/Log.h"

#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

namespace fs = std::filesystem;

namespace {

std::string overlay;
FileUtils *current = nullptr; // the client's; it sets and clears it

// An empty folder stays empty; a separator would turn it into the root.
std::string withSeparator(std::string folder)
{
	if (!folder.empty() && folder.back() != '/')
		folder += '/';
	return folder;
}

bool isAbsolute(std::string_view name)
{
	return !name.empty() && name.front() == '/';
}

FileResult refused(std::string_view name)
{
	return {"refused, leads out of its folder: " + std::string(name)};
}

FileResult resultOf(const std::error_code &error, std::string_view name)
{
	return error ? FileResult{std::string(name) + ": " + error.message()} : FileResult{};
}

void makeParent(const std::string &path)
{
	std::error_code ignored; // opening the file tells what is wrong
	fs::create_directories(fs::path(path).parent_path(), ignored);
}

// Whether a file that comes or goes there changes what names stand for.
bool isSearched(const FileUtils &files, const std::string &path)
{
	// Search paths end with a separator, so "/data/res/" doesn't match "/data/res2/a.png".
	return std::ranges::any_of(files.searchPaths(), [&](auto &folder) { return path.starts_with(folder); });
}

std::vector<FileUtils::Entry> byName(std::vector<FileUtils::Entry> entries)
{
	std::sort(entries.begin(), entries.end(), [](auto &a, auto &b) { return a.name < b.name; });
	return entries;
}

// Older versions kept the data in the temporary folder where the environment names no home. What lies there stays, in case that
// this fails.
void takeAlong(const std::string &from, const std::string &to)
{
	struct stat facts{};
	std::error_code problem;
	// A target that already holds something is left alone, so this does its work at most once for
	// a folder that stays filled.
	bool hasOther = fs::exists(to, problem) && !fs::is_empty(to, problem);
	// The temporary folder is shared by all users, so only a folder that belongs to this one is
	// taken.
	if (stat(from.c_str(), &facts) != 0 || facts.st_uid != getuid() || hasOther)
		return;
	// Cuts off the closing separator first: "/data/kingdom/" becomes "/data/kingdom.new", a
	// neighbour and not a folder within.
	std::string beside = to.substr(0, to.size() - 1) + ".new";
	fs::remove_all(beside, problem);
	makeParent(beside);
	// The copy is made beside the target and renamed when complete. If it breaks off, the target
	// is still empty or missing, and the next start clears the remains and tries again.
	fs::copy(from, beside, fs::copy_options::recursive, problem);
	if (!problem)
		fs::rename(beside, to, problem);
	if (problem)
		reportTrouble("what lies in " + from + " can't be taken to " + to + ": " + problem.message());
}

} // namespace

bool hasFiles()
{
	return current;
}

FileUtils &files()
{
	if (!current)
		throw std::logic_error("no FileUtils yet");
	return *current;
}

// Call this before the FileUtils is made: the constructor reads the folder once, and later changes
// don't reach an existing object.
void overlayPackagedFiles(std::string folder)
{
	overlay = withSeparator(std::move(folder));
}

FileUtils::FileUtils(std::string writable, std::vector<std::string> packaged)
	: writable_(withSeparator(std::move(writable))), former_(current)
{
	// The first folder that has a name wins, so the overlay stands after updates and HD packages
	// but before the packaged files it is to cover.
	searchPaths_ = {writable_ + "updatePackage/res/", writable_ + "hdPackage/"};
	if (!overlay.empty())
		searchPaths_.push_back(overlay);
	for (auto &folder : packaged)
		searchPaths_.push_back(withSeparator(std::move(folder)));
	std::error_code problem;
	fs::create_directories(writable_, problem);
	if (problem)
		reportTrouble("can't make " + writable_ + ": " + problem.message());
	// Registered last, so that a constructor that throws leaves no pointer to an unfinished
	// object.
	current = this;
}

FileUtils::~FileUtils()
{
	// Gives files() back to the instance that was current before, so that one may live within the
	// life of another.
	if (current == this)
		current = former_;
}

// Tries XDG_DATA_HOME, then HOME, then the home from the user database, and at last the temporary
// folder. Relative values are passed over, as they would depend on the current folder. Without the
// two variables this may also copy older data, so it isn't a mere lookup.
std::string FileUtils::defaultWritablePath()
{
	if (auto data = std::getenv("XDG_DATA_HOME"); data && isAbsolute(data))
		return std::string(data) + "/kingdom/";
	constexpr const char *below = "/.local/share/kingdom/";
	if (auto home = std::getenv("HOME"); home && isAbsolute(home))
		return home + std::string(below);
	std::string temporary = fs::temp_directory_path().string() + below;
	const passwd *person = getpwuid(getuid());
	if (!person || !isAbsolute(person->pw_dir) || access(person->pw_dir, W_OK) != 0)
		return temporary;
	std::string folder = person->pw_dir + std::string(below);
	takeAlong(temporary, folder);
	return folder;
}

std::string FileUtils::defaultPackagedPath()
{
	std::error_code ignored;
	// Climbs from the program's folder: for /opt/game/bin/x it tries /opt/game/bin/res,
	// /opt/game/res and /opt/res. The root has no relative path and ends the loop, as does the
	// empty path of a link that can't be read.
	for (fs::path folder = fs::read_symlink("/proc/self/exe", ignored).parent_path(); folder.has_relative_path();
		 folder = folder.parent_path())
		if (fs::is_directory(folder / "res", ignored))
			return (folder / "res").string() + "/";
	return "res/";
}

bool FileUtils::isSafeName(std::string_view name)
{
	// A zero byte would end the path early in the system calls, which would then see another name
	// than the one tested here.
	if (name.empty() || name.front() == '/' || name.front() == '\\' || name.find('\0') != name.npos ||
		(name.size() > 1 && name[1] == ':'))
		return false;
	// Compares whole parts between either kind of slash: "a/../b" is refused, "a..b" passes.
	while (!name.empty()) {
		auto end = std::min(name.find_first_of("/\\"), name.size());
		if (name.substr(0, end) == "..")
			return false;
		name.remove_prefix(std::min(end + 1, name.size()));
	}
	return true;
}

std::string FileUtils::fullPath(std::string_view name) const
{
	// Absolute names go round both the name test and the cache.
	if (isAbsolute(name))
		return access(std::string(name).c_str(), F_OK) == 0 ? std::string(name) : std::string();
	if (!isSafeName(name)) {
		if (!name.empty())
			reportOnce(name, refused(name).error);
		return {};
	}
	std::lock_guard lock(mutex_);
	// A remembered path is returned without asking the disk again, so it must be dropped when its
	// file goes or one appears in an earlier folder.
	if (auto known = found_.find(name); known != found_.end())
		return known->second;
	for (auto &folder : searchPaths_) {
		std::string path = folder + std::string(name);
		if (access(path.c_str(), F_OK) == 0) {
			// Only hits are kept. A name that wasn't found is searched for anew each time, so a
			// file that arrives later is noticed.
			found_.emplace(name, path);
			return path;
		}
	}
	return {};
}

void FileUtils::addSearchPath(std::string folder, bool first)
{
	std::lock_guard lock(mutex_);
	folder = withSeparator(std::move(folder));
	// A folder that is already listed moves to its new place instead of standing there twice.
	std::erase(searchPaths_, folder);
	searchPaths_.insert(first ? searchPaths_.begin() : searchPaths_.end(), folder);
	// A new order may let another folder win for names that are already known.
	found_.clear();
}

std::vector<std::string> FileUtils::searchPaths() const
{
	// The mutex isn't recursive: don't call this, or anything that uses it such as isSearched,
	// with the lock held. The caller gets a copy, which other threads can't change under him.
	std::lock_guard lock(mutex_);
	return searchPaths_;
}

void FileUtils::removeEntryFromFileCache(std::string_view name)
{
	std::lock_guard lock(mutex_);
	if (auto known = found_.find(name); known != found_.end())
		found_.erase(known);
}

void FileUtils::purgeCachedEntries()
{
	std::lock_guard lock(mutex_);
	found_.clear();
}

std::string FileUtils::toWrite(std::string_view name) const
{
	if (isAbsolute(name))
		return std::string(name);
	// The empty string stands for a refusal; functions that change files turn it into an error by
	// refused().
	return isSafeName(name) ? writable_ + std::string(name) : std::string();
}

// What was written lies in the writable folder, which is no search path itself.
std::string FileUtils::toRead(std::string_view name) const
{
	std::string path = fullPath(name);
	// The path may lead to nothing, since toWrite doesn't look at the disk; callers find that out
	// by themselves.
	return path.empty() ? toWrite(name) : path;
}

bool FileUtils::isFileExist(std::string_view name) const
{
	std::error_code ignored;
	return fs::is_regular_file(toRead(name), ignored);
}

bool FileUtils::isDirectoryExist(std::string_view name) const
{
	std::error_code ignored;
	return fs::is_directory(toRead(name), ignored);
}

FileUtils::Content FileUtils::load(std::string_view name) const
{
	std::string path = toRead(name);
	// Without O_NONBLOCK, opening a named pipe would wait for a writer. This way it opens at once
	// and the test for a regular file turns it down.
	int file = path.empty() ? -1 : ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
	// Only a refused name or a missing path counts as not there. Other failures, such as a lack of
	// permission, go on and are reported as errors.
	if (path.empty() || (file < 0 && (errno == ENOENT || errno == ENOTDIR)))
		return {};
	Content content{.isThere = true};
	struct stat facts{};
	if (file < 0 || fstat(file, &facts) != 0) {
		content.error = path + ": " + std::strerror(errno);
	} else if (!S_ISREG(facts.st_mode)) {
		content.error = path + ": is no file";
	} else {
		// The size at opening is the limit: what is added meanwhile is left out, and a file that
		// shrinks ends the loop with a count of 0.
		content.text.resize(static_cast<size_t>(facts.st_size));
		size_t done = 0;
		ssize_t count = 1;
		while (done < content.text.size() &&
			   (count = ::read(file, content.text.data() + done, content.text.size() - done)) != 0) {
			// An interrupted read isn't a failure: its -1 counts as 0 bytes below and the loop
			// tries again.
			if (count < 0 && errno != EINTR) {
				content.error = path + ": " + std::strerror(errno);
				break;
			}
			done += static_cast<size_t>(std::max<ssize_t>(count, 0));
		}
		// After an error the part already read is dropped, so text and error are never both
		// filled.
		content.text.resize(content.error.empty() ? done : 0);
	}
	if (file >= 0)
		::close(file);
	return content;
}

std::string FileUtils::read(std::string_view name) const
{
	return load(name).text;
}

std::vector<std::string> FileUtils::readLines(std::string_view name) const
{
	std::string content = read(name);
	std::vector<std::string> lines;
	// "a\n\nb\n" gives "a", "" and "b": empty lines count, but the last line end opens no further
	// line.
	for (std::string_view left = content; !left.empty();) {
		auto end = std::min(left.find('\n'), left.size());
		auto line = left.substr(0, end);
		if (!line.empty() && line.back() == '\r')
			line.remove_suffix(1);
		lines.emplace_back(line);
		left.remove_prefix(std::min(end + 1, left.size()));
	}
	return lines;
}

int64_t FileUtils::size(std::string_view name) const
{
	struct stat facts;
	return stat(toRead(name).c_str(), &facts) == 0 && S_ISREG(facts.st_mode) ? facts.st_size : 0;
}

// Unlike size(), this answers for folders too.
int64_t FileUtils::modified(std::string_view name) const
{
	struct stat facts;
	return stat(toRead(name).c_str(), &facts) == 0 ? facts.st_mtime : 0;
}

FileResult FileUtils::mayChange(const std::string &path) const
{
	std::string problem = obstacle ? obstacle(path) : "";
	return problem.empty() ? FileResult{} : FileResult{path + ": " + problem};
}

FileResult FileUtils::write(std::string_view name, std::string_view content)
{
	static std::atomic<int> last; // two threads may write one file at once
	std::string path = toWrite(name);
	if (path.empty())
		return refused(name);
	// Asked here before the new content is written and again before the rename, so a rehearsal can
	// stop either step.
	if (auto may = mayChange(path); !may)
		return may;
	makeParent(path);
	std::string beside = path + ".new" + std::to_string(++last);
	std::ofstream file(beside, std::ios::binary | std::ios::trunc);
	file.write(content.data(), static_cast<std::streamsize>(content.size()));
	// Closing flushes what is still buffered, so a full disk shows in the stream's state before
	// the old file is replaced.
	file.close();
	FileResult result = file ? mayChange(path) : FileResult{path + ": " + std::strerror(errno ? errno : EIO)};
	std::error_code problem;
	if (result) {
		// The rename swaps the file in one step, which works because the new one lies in the same
		// folder.
		fs::rename(beside, path, problem);
		result = resultOf(problem, path);
	}
	// Leaves no temporary file after a failure; the result already holds its own text, so
	// `problem` may be reused.
	if (!result)
		fs::remove(beside, problem);
	return result;
}

FileResult FileUtils::append(std::string_view name, std::string_view content)
{
	std::string path = toWrite(name);
	if (path.empty())
		return refused(name);
	makeParent(path);
	std::ofstream file(path, std::ios::binary | std::ios::app);
	file.write(content.data(), static_cast<std::streamsize>(content.size()));
	file.close();
	return file ? FileResult{} : FileResult{path + ": can't be written"};
}

FileResult FileUtils::copy(std::string_view from, std::string_view to)
{
	// The source may be a packaged file, but the copy lands in the writable folder unless its name
	// is absolute.
	std::string source = toRead(from), target = toWrite(to);
	if (source.empty() || target.empty())
		return refused(source.empty() ? from : to);
	makeParent(target);
	std::error_code problem;
	fs::copy_file(source, target, fs::copy_options::overwrite_existing, problem);
	return resultOf(problem, target);
}

FileResult FileUtils::rename(std::string_view from, std::string_view to)
{
	// Both names are resolved for writing, so a relative one never moves a file out of another
	// search path.
	std::string source = toWrite(from), target = toWrite(to);
	if (source.empty() || target.empty())
		return refused(source.empty() ? from : to);
	if (auto may = mayChange(target); !may)
		return may;
	makeParent(target);
	std::error_code problem;
	fs::rename(source, target, problem);
	// What moved may be a folder with many remembered files in it, so the whole cache goes and not
	// one entry.
	if (isSearched(*this, source) || isSearched(*this, target))
		purgeCachedEntries();
	return resultOf(problem, source);
}

FileResult FileUtils::remove(std::string_view name)
{
	std::string path = toWrite(name);
	if (path.empty())
		return refused(name);
	std::error_code problem;
	// fs::remove would delete an empty folder, hence this test. It doesn't follow links, so a link
	// to a folder can still be removed.
	if (fs::is_directory(fs::symlink_status(path, problem)))
		return {path + ": is a folder"};
	if (auto may = mayChange(path); !may)
		return may;
	fs::remove(path, problem);
	if (isSearched(*this, path))
		purgeCachedEntries();
	return resultOf(problem, path);
}

FileResult FileUtils::makeFolder(std::string_view name)
{
	std::string path = toWrite(name);
	if (path.empty())
		return refused(name);
	std::error_code problem;
	fs::create_directories(path, problem);
	return resultOf(problem, path);
}

// An update that brings one file of a folder leaves the others where they are.
std::vector<std::string> FileUtils::foldersOf(std::string_view name) const
{
	std::vector<std::string> folders;
	std::error_code ignored;
	if (isSafeName(name))
		for (auto &path : searchPaths())
			if (std::string folder = path + std::string(name); fs::is_directory(folder, ignored))
				folders.push_back(folder);
	// Reached for absolute names and for folders that only the writable folder has; the list
	// therefore never comes back empty.
	if (folders.empty())
		folders.push_back(toRead(name));
	return folders;
}

std::vector<FileUtils::Entry> FileUtils::list(std::string_view folder) const
{
	// emplace keeps the first entry of a name, so earlier search paths win, and the map puts the
	// names in order.
	std::map<std::string, bool> found; // whether it is a folder
	std::error_code problem;
	for (auto &path : foldersOf(folder)) {
		// A folder that couldn't be read must not keep the next one from being listed.
		problem.clear();
		for (fs::directory_iterator at(path, problem), end; !problem && at != end; at.increment(problem))
			found.emplace(at->path().filename().string(), at->is_directory(problem));
	}
	std::vector<Entry> entries;
	for (auto &[name, isFolder] : found)
		entries.push_back({name, isFolder});
	return entries;
}

std::vector<FileUtils::Entry> FileUtils::listAll(std::string_view folder) const
{
	std::vector<Entry> entries;
	std::error_code problem;
	// Walks a single folder, the first one found, whereas list() merges those of all search paths.
	fs::path root = toRead(folder);
	for (fs::recursive_directory_iterator at(root, fs::directory_options::skip_permission_denied, problem), end;
		 !problem && at != end; at.increment(problem))
		entries.push_back({at->path().lexically_relative(root).generic_string(), at->is_directory(problem)});
	return byName(std::move(entries));
}

FileResult FileUtils::removeFolder(std::string_view name)
{
	std::string path = toWrite(name);
	if (path.empty())
		return refused(name);
	// Absolute names are allowed here, so spellings of the root such as "/." or "/a/.." are
	// brought to their plain form and refused.
	if (fs::path(path).lexically_normal() == "/")
		return {"refused: " + path};
	std::error_code problem;
	fs::remove_all(path, problem);
	// The folder may have held any number of remembered files.
	purgeCachedEntries();
	return resultOf(problem, path);
}

} // namespace engine
