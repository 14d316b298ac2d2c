#include "engine/net/FileJobs.h"

#include "engine/base/AtEnd.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/InstalledUpdate.h"
#include "engine/files/Json.h"
#include "engine/files/Patch.h"
#include "engine/files/Zip.h"
#include "engine/net/Curl.h"

#include <cstdio>
#include <filesystem>

#include <fcntl.h>
#include <unistd.h>

namespace engine {

namespace fs = std::filesystem;

namespace {

// Why a download failed, as the client's tables count it.
enum DownloadError { none, createFile, network, invalidUrl = 8, invalidStoragePath, insufficientMemory, wrongDigest = 12 };
enum UnzipError { ordinary, noRoom, misfit };

constexpr uintmax_t roomToSpare = 1024 * 1024;
constexpr uint64_t largestUpdate = uint64_t(2) << 30; // unpacked
constexpr uint64_t largestPatched = uint64_t(256) << 20;

// One file from the net. It is collected beside its place; what an earlier try has left is taken on from there.
class Download {
public:
	Download(Job &job, std::string path)
		: job_(job), path_(std::move(path)), part_(path_ + ".part"), digest_(job.arguments["downMd5"].toText()),
		  size_(job.arguments["downSize"].toWhole())
	{
	}

	int run(CURL *curl, const std::string &url)
	{
		int error = transfer(curl, url);
		if (error != none && wasRefused_ && start_ > 0) // the server can't go on from there
			error = transfer(curl, url);
		return error == none ? finish() : error;
	}

private:
	int transfer(CURL *curl, const std::string &url)
	{
		if (!url.starts_with("http://") && !url.starts_with("https://"))
			return invalidUrl;
		std::error_code problem;
		fs::create_directories(fs::path(path_).parent_path(), problem);
		if (fs::is_directory(part_, problem))
			fs::remove_all(part_, problem);
		if (digest_.empty()) // nothing could tell whether the pieces fit
			fs::remove(part_, problem);
		else if (md5File(part_) == digest_)
			return none;
		uintmax_t held = fs::file_size(part_, problem);
		held_ = start_ = problem ? 0 : static_cast<curl_off_t>(held);
		file_.reset(std::fopen(part_.c_str(), "ab"));
		if (!file_)
			return createFile;
		setUrl(curl, url);
		curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
		curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, 15L);
		curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L); // a server that goes silent
		curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, 30L);
		curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, nullptr); // its bytes as they are
		curl_easy_setopt(curl, CURLOPT_RESUME_FROM_LARGE, start_);
		curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, take);
		curl_easy_setopt(curl, CURLOPT_WRITEDATA, this);
		curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, count);
		curl_easy_setopt(curl, CURLOPT_XFERINFODATA, this);
		curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
		CURLcode result = curl_easy_perform(curl);
		bool isWritten = std::fclose(file_.release()) == 0;
		if (result == CURLE_OK && isWritten)
			return none;
		long status = 0;
		curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
		bool isRefusal = result == CURLE_HTTP_RETURNED_ERROR && status < 500; // else the server is busy, and what is there stays
		wasRefused_ = isRefusal || result == CURLE_RANGE_ERROR || result == CURLE_BAD_DOWNLOAD_RESUME;
		if (wasRefused_)
			fs::remove(part_, problem); // what is there belongs to something else
		if (result == CURLE_WRITE_ERROR || !isWritten) {
			bool isFull = fs::space(fs::path(path_).parent_path(), problem).available < roomToSpare;
			fs::remove(part_, problem); // the kingdom needs the room, too
			return isTooLong_ ? wrongDigest : isFull ? insufficientMemory : createFile;
		}
		return result == CURLE_URL_MALFORMAT || result == CURLE_UNSUPPORTED_PROTOCOL ? invalidUrl : network;
	}

	int finish()
	{
		std::error_code problem;
		if (!digest_.empty() && md5File(part_) != digest_) {
			fs::remove(part_, problem);
			return wrongDigest;
		}
		fs::rename(part_, path_, problem);
		return problem ? createFile : none;
	}

	struct Close {
		void operator()(std::FILE *file) const { std::fclose(file); }
	};
	static size_t take(char *data, size_t, size_t size, void *self)
	{
		auto &download = *static_cast<Download *>(self);
		download.held_ += static_cast<int64_t>(size);
		download.isTooLong_ = download.size_ > 0 && download.held_ > download.size_;
		return download.isTooLong_ ? 0 : std::fwrite(data, 1, size, download.file_.get());
	}
	static int count(void *self, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
	{
		auto &download = *static_cast<Download *>(self);
		if (received > 0)
			download.job_.progress(download.start_ + received, total > 0 ? download.start_ + total : 0);
		return download.job_.isAborted();
	}

	Job &job_;
	std::string path_, part_, digest_;
	int64_t size_, held_ = 0; // as it is told, 0: unknown; and what is there
	bool isTooLong_ = false;
	curl_off_t start_ = 0;
	bool wasRefused_ = false;
	std::unique_ptr<std::FILE, Close> file_;
};

bool isOwnPath(const std::string &path)
{
	return path.starts_with('/') && FileUtils::isSafeName(std::string_view(path).substr(1));
}

bool download(Job &job, CURL *curl)
{
	std::string path = job.arguments["fileWritePath"].toText();
	int error = invalidStoragePath;
	if (isOwnPath(path)) {
		Download file(job, path);
		for (const char *address : {"downUrl", "backDownUrl"}) {
			std::string url = job.arguments[address].toText();
			if (url.empty() && error != invalidStoragePath)
				break;
			error = file.run(curl, url);
			if (error == none || error == createFile || error == insufficientMemory || job.isAborted())
				break;
		}
	}
	job.result.set("downErrorCode", error);
	return error == none;
}

uint64_t unpackedSize(const std::string &archive)
{
	uint64_t sum = 0;
	Zip zip(archive);
	for (auto &entry : zip.entries())
		sum += std::min(entry.size, largestUpdate + 1);
	return sum;
}

// Tells what went wrong there, and gives false. What was unpacked in vain is gone by now, so all of the archive has to fit.
bool fail(Job &job, const std::string &archive, const std::string &folder, const std::string &error)
{
	std::error_code problem;
	bool isFull = fs::space(fs::path(folder).parent_path(), problem).available < unpackedSize(archive) + roomToSpare;
	job.error(isFull ? noRoom : ordinary, error);
	return false;
}

bool unpack(Job &job, const std::string &archive, const std::string &folder, const std::string &suffix)
{
	if (unpackedSize(archive) > largestUpdate) {
		job.error(ordinary, archive + ": is too large");
		return false;
	}
	Zip zip(archive);
	auto unpacked = zip.unpack(
		folder,
		[&](size_t done, size_t total) {
			job.progress(static_cast<int64_t>(done), static_cast<int64_t>(total));
			return !job.isAborted();
		},
		[&](const std::string &name) { return name.ends_with('/') ? name : name + suffix; });
	if (unpacked || job.isAborted())
		return bool(unpacked);
	std::error_code ignored;
	for (auto &entry : zip.entries())
		if (!entry.isFolder)
			fs::remove(folder + "/" + entry.name + suffix, ignored);
	return fail(job, archive, folder, unpacked.error);
}

// Each "NAME.patch" of the package makes the file NAME new. One that doesn't fit is told, and its file stays as it was.
// What follows "res/" is a name by itself, under which an installed file is read: it must be as safe as the whole.
bool applyPatches(Job &job, const std::string &archive, const std::string &folder)
{
	constexpr std::string_view ending = ".patch", resources = "res/";
	uint64_t room = largestUpdate;
	auto failed = [&](const std::string &error) {
		std::error_code ignored;
		fs::remove_all(folder, ignored);
		return fail(job, archive, folder, error);
	};
	Zip zip(archive);
	for (auto &entry : zip.entries()) {
		if (entry.name.starts_with(resources) && entry.name != resources &&
			!FileUtils::isSafeName(entry.name.substr(resources.size())))
			return failed(archive + ": refused, an entry leads out of its folder: " + entry.name);
		if (!entry.name.ends_with(ending))
			continue;
		std::string name = entry.name.substr(0, entry.name.size() - ending.size()), path = folder + "/" + name;
		bool isInstalled = !files().isFileExist(path) && name.starts_with(resources); // no update has brought it
		// By its full path: a bare name that the game hasn't would be looked for among the player's own files.
		std::string former = files().read(isInstalled ? files().fullPath(name.substr(resources.size())) : path);
		Patched made = applyPatch(former, zip.read(entry.name).value_or(""), std::min(room, largestPatched));
		files().remove(folder + "/" + entry.name);
		if (!made) {
			job.error(misfit, entry.name + " " + made.error);
			continue;
		}
		room -= made.text.size();
		if (auto written = files().write(path, made.text); !written)
			return failed(written.error);
	}
	return true;
}

// Both folders have the same files afterwards, and cost the room of one: nobody writes into a file that is there.
std::error_code linkAll(const fs::path &from, const fs::path &to)
{
	std::error_code problem;
	fs::create_directories(to, problem);
	if (!problem && fs::exists(from, problem))
		fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::create_hard_links, problem);
	if (!problem)
		return {};
	fs::remove_all(to, problem);
	fs::copy(from, to, fs::copy_options::recursive, problem); // some disks know no links
	return problem;
}

// The new one stands in the old one's place, which is kept while the new one is on trial. Its files are on the disk by then:
// after a power cut they would be empty, and their version the newest.
std::error_code replaceFolder(const std::string &fresh, const std::string &old)
{
	std::error_code problem;
	if (int disk = ::open(fresh.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); disk >= 0) {
		syncfs(disk);
		::close(disk);
	}
	if (renameat2(AT_FDCWD, fresh.c_str(), AT_FDCWD, old.c_str(), RENAME_EXCHANGE) != 0) {
		fs::remove_all(old, problem);
		fs::rename(fresh, old, problem);
	} else {
		InstalledUpdate::keepFormer(fresh, old);
	}
	return problem;
}

// Whole or not at all: the package is unpacked beside the version that runs, which then gives way to both together.
bool unzipFile(Job &job)
{
	std::string archive = job.arguments["zipFileName"].toText(), folder = job.arguments["updatePath"].toText(),
				fresh = folder + "_new";
	std::string manifest = job.arguments["curVersionManifestPath"].toText(), version = job.arguments["newVersion"].toText();
	std::error_code problem;
	fs::remove_all(fresh, problem); // of a program that died here
	AtEnd over{[&] { fs::remove_all(fresh, problem); }};
	if (!(problem = linkAll(folder, fresh)) && !(unpack(job, archive, fresh, "") && applyPatches(job, archive, fresh)))
		return false;
	if (!problem && !version.empty() && manifest.starts_with(folder + "/")) { // the files and their version come together
		fs::remove_all(fresh + manifest.substr(folder.size()), problem);
		auto written = files().write(fresh + manifest.substr(folder.size()), Json::encode(Value::table({{"version", version}})));
		if (written)
			written = InstalledUpdate::seal(fresh, md5File(archive).value_or(""));
		problem = written ? std::error_code() : std::make_error_code(std::errc::io_error);
	}
	if (!problem)
		problem = replaceFolder(fresh, folder);
	if (problem == std::errc::no_space_on_device)
		job.error(noRoom, folder + ": " + problem.message());
	else if (problem)
		fail(job, archive, folder, folder + ": " + problem.message());
	files().purgeCachedEntries();
	return !problem;
}

// Beside the files in use: the client tests them and then gives them their names.
bool hdUnzipFile(Job &job)
{
	std::string folder = job.arguments["fileWritePath"].toText();
	return unpack(job, folder + job.arguments["zipFileName"].toText(), folder, ".HD");
}

bool writeFileAsync(Job &job)
{
	auto written = files().write(job.arguments["fileWritePath"].toText(), job.arguments["fileContent"].toText());
	if (!written)
		job.error(ordinary, written.error);
	return bool(written);
}

bool zipReadTest(Job &job)
{
	return Zip(job.arguments["fileReadPath"].toText()).read(job.arguments["targetFile"].toText()).has_value();
}

bool myJob(Job &job)
{
	for (int i = 1; i <= 3; i++)
		job.progress(i, 3);
	job.result.set("myValue", job.arguments["myValue"]);
	return true;
}

} // namespace

void addFileJobs(JobSystem &jobs, const std::atomic<bool> &reusesCurl)
{
	auto downFile = [](Job &job) {
		Curl curl = makeCurl("");
		return download(job, curl.get());
	};
	jobs.add("DownFile", JobSystem::general, downFile);
	jobs.add("UnzipFile", JobSystem::general, unzipFile);
	jobs.add("HDDownFile", JobSystem::hd, [&reusesCurl, downFile](Job &job) {
		thread_local Curl curl = makeCurl(""); // keeps its connections as long as its thread
		return reusesCurl ? download(job, curl.get()) : downFile(job);
	});
	jobs.add("HDUnzipFile", JobSystem::hd, hdUnzipFile);
	jobs.add("WriteFileAsync", JobSystem::file, writeFileAsync);
	jobs.add("ZipReadTest", JobSystem::general, zipReadTest);
	jobs.add("MyJob", JobSystem::general, myJob);
}

} // namespace engine
