#pragma once

#include "engine/files/FileUtils.h"

#include <filesystem>
#include <string>

namespace test {

// A folder of the test's own that goes with it, and files() writing there.
class TempFolder {
public:
	~TempFolder() { std::filesystem::remove_all(path); }

private:
	static std::string make()
	{
		std::string pattern = (std::filesystem::temp_directory_path() / "kingdom-test-XXXXXX").string();
		return mkdtemp(pattern.data()) ? pattern + "/" : "./";
	}

public:
	const std::string path = make();
	engine::FileUtils files{path + "data/"};
};

} // namespace test
