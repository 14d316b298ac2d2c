#include "engine/files/Zip.h"

#include <array>
#include <filesystem>
#include <fstream>

#include <minizip/unzip.h>

namespace engine {

namespace fs = std::filesystem;

Zip::Zip(const std::string &path) : path_(path)
{
	archive_ = unzOpen64(path.c_str());
	if (!archive_) {
		error_ = path + ": no zip archive";
		return;
	}
	for (int at = unzGoToFirstFile(archive_); at != UNZ_END_OF_LIST_OF_FILE; at = unzGoToNextFile(archive_)) {
		unz_file_info64 info{};
		std::array<char, 4096> name{};
		if (at != UNZ_OK ||
			unzGetCurrentFileInfo64(archive_, &info, name.data(), name.size(), nullptr, 0, nullptr, 0) != UNZ_OK ||
			info.size_filename >= name.size()) {
			error_ = path + ": the list of its entries is broken";
			break;
		}
		Entry entry{std::string(name.data(), info.size_filename), info.uncompressed_size};
		entry.isFolder = entry.name.ends_with('/');
		if (!FileUtils::isSafeName(entry.name)) {
			error_ = path + ": refused, an entry leads out of its folder: " + entry.name;
			break;
		}
		entries_.push_back(std::move(entry));
	}
	if (!error_.empty())
		entries_.clear();
}

Zip::~Zip()
{
	if (archive_)
		unzClose(archive_);
}

// Hands on the current entry in pieces. Its size in the list is a claim: more is an error.
template <class Take> std::string Zip::readCurrent(const Entry &entry, Take take)
{
	if (unzOpenCurrentFile(archive_) != UNZ_OK)
		return "can't be unpacked";
	std::array<char, 65536> part;
	uint64_t done = 0;
	int count = 0;
	while ((count = unzReadCurrentFile(archive_, part.data(), part.size())) > 0) {
		done += static_cast<uint64_t>(count);
		if (done > entry.size)
			break;
		take(std::string_view(part.data(), static_cast<size_t>(count)));
	}
	bool isWhole = unzCloseCurrentFile(archive_) == UNZ_OK && count == 0 && done == entry.size; // the first tests its checksum
	return isWhole ? "" : "is broken";
}

std::optional<std::string> Zip::read(std::string_view name, uint64_t largest)
{
	for (const Entry &entry : entries_) {
		if (entry.name != name || entry.isFolder || entry.size > largest ||
			unzLocateFile(archive_, entry.name.c_str(), 1) != UNZ_OK)
			continue;
		std::string content;
		if (readCurrent(entry, [&](std::string_view part) { content += part; }).empty())
			return content;
	}
	return {};
}

static FileResult makeFolder(const std::string &path)
{
	std::error_code problem;
	fs::create_directories(path, problem);
	return {problem ? path + ": " + problem.message() : ""};
}

FileResult Zip::unpackCurrent(const Entry &entry, const std::string &path)
{
	std::error_code problem;
	fs::create_directories(fs::path(path).parent_path(), problem);
	std::string beside = path + ".unpacking";
	std::ofstream file(beside, std::ios::binary | std::ios::trunc);
	std::string error =
		readCurrent(entry, [&](std::string_view part) { file.write(part.data(), static_cast<std::streamsize>(part.size())); });
	file.close();
	if (error.empty() && !file)
		error = "can't be written";
	if (error.empty()) {
		fs::rename(beside, path, problem);
		error = problem ? problem.message() : "";
	}
	if (!error.empty())
		fs::remove(beside, problem);
	return {error.empty() ? "" : path_ + ": " + entry.name + " " + error};
}

FileResult Zip::unpack(const std::string &folder, const std::function<bool(size_t done, size_t total)> &progress,
					   const std::function<std::string(const std::string &name)> &nameOf)
{
	if (!error_.empty())
		return {error_};
	size_t done = 0;
	for (int at = unzGoToFirstFile(archive_); at == UNZ_OK && done < entries_.size(); at = unzGoToNextFile(archive_)) {
		const Entry &entry = entries_[done];
		std::string path = folder + "/" + (nameOf ? nameOf(entry.name) : entry.name);
		if (auto unpacked = entry.isFolder ? makeFolder(path) : unpackCurrent(entry, path); !unpacked)
			return unpacked;
		done++;
		if (progress && !progress(done, entries_.size()))
			return {"stopped"};
	}
	return {done == entries_.size() ? "" : path_ + ": the list of its entries is broken"};
}

} // namespace engine
