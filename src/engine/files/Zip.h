#pragma once

#include "engine/files/FileUtils.h"

#include <functional>
#include <memory>
#include <optional>

namespace engine {

// A zip archive, also one that stands behind other data in its file.
//
// Each entry's path is checked when it is opened: an archive that leads out of its folder is refused as a
// whole, before anything is written.
class Zip {
public:
	explicit Zip(const std::string &path);
	~Zip();
	Zip(const Zip &) = delete;
	Zip &operator=(const Zip &) = delete;

	const std::string &error() const { return error_; } // empty: it can be read
	struct Entry {
		std::string name;
		uint64_t size = 0;
		bool isFolder = false;
	};
	const std::vector<Entry> &entries() const { return entries_; }
	// Nothing when there is no such entry, it is broken, or larger than that.
	std::optional<std::string> read(std::string_view name, uint64_t largest = 256 * 1024 * 1024);
	// Each file whole or not at all. Progress is told after each entry; false stops it. nameOf may rename entries.
	FileResult unpack(const std::string &folder, const std::function<bool(size_t done, size_t total)> &progress = {},
					  const std::function<std::string(const std::string &name)> &nameOf = {});

private:
	FileResult unpackCurrent(const Entry &entry, const std::string &path);
	template <class Take> std::string readCurrent(const Entry &entry, Take take); // the error

	void *archive_ = nullptr;
	std::string path_, error_;
	std::vector<Entry> entries_;
};

} // namespace engine
