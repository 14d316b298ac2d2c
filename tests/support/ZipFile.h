/*
 * Writes a zip through minizip, one deflated entry for each pair of name and content, in the order
 * given.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include <minizip/zip.h>

namespace test {

// Packs texts into an archive behind what the file already holds.
inline void makeZip(const std::string &path, const std::vector<std::pair<std::string, std::string>> &entries,
					bool isBehind = false)
{
	// CREATE empties a file that exists; CREATEAFTER keeps its bytes and starts a new archive
	// after them.
	zipFile archive = zipOpen64(path.c_str(), isBehind ? APPEND_STATUS_CREATEAFTER : APPEND_STATUS_CREATE);
	for (auto &[name, content] : entries) {
		zip_fileinfo info{};
		zipOpenNewFileInZip(archive, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, Z_DEFAULT_COMPRESSION);
		zipWriteInFileInZip(archive, content.data(), static_cast<unsigned>(content.size()));
		zipCloseFileInZip(archive);
	}
	// Writes the central directory, by which readers find the entries.
	zipClose(archive, nullptr);
}

} // namespace test
