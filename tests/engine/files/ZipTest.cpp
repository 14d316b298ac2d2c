#include "engine/files/Zip.h"

#include "support/TempFolder.h"
#include "support/ZipFile.h"

#include <gtest/gtest.h>

using engine::Zip;

TEST(Zip, ListsReadsAndUnpacksAlsoBehindOtherData)
{
	test::TempFolder folder;
	std::string path = folder.path + "a.zip", big(300000, 'x');
	folder.files.write(path, std::string(168975 + 12, 'm'));
	test::makeZip(path, {{"a.txt", "first"}, {"deep/", ""}, {"deep/er/b.txt", big}}, true);
	Zip zip(path);
	ASSERT_EQ(zip.error(), "");
	EXPECT_EQ(zip.entries().size(), 3u);
	EXPECT_EQ(zip.read("a.txt"), "first");
	EXPECT_EQ(zip.read("deep/er/b.txt"), big);
	EXPECT_FALSE(zip.read("deep/er/b.txt", 1000));
	EXPECT_FALSE(zip.read("none"));
	std::vector<size_t> steps;
	auto unpacked = zip.unpack(
		folder.path + "out", [&](size_t done, size_t) { return steps.push_back(done), true; },
		[](auto &name) { return name + (name.ends_with('/') ? "" : ".HD"); });
	EXPECT_TRUE(unpacked) << unpacked.error;
	EXPECT_EQ(steps, (std::vector<size_t>{1, 2, 3}));
	EXPECT_EQ(folder.files.read(folder.path + "out/deep/er/b.txt.HD"), big);
}

TEST(Zip, RefusesBrokenArchivesAndSuchAsLeadOut)
{
	test::TempFolder folder;
	std::string path = folder.path + "a.zip";
	test::makeZip(path, {{"good.txt", "1"}, {"../x", "2"}});
	EXPECT_FALSE(Zip(path).unpack(folder.path + "out"));
	EXPECT_FALSE(std::filesystem::exists(folder.path + "out"));
	EXPECT_FALSE(std::filesystem::exists(folder.path + "x"));

	test::makeZip(path, {{"a.txt", std::string(5000, 'a') + "end"}});
	std::string whole = folder.files.read(path);
	size_t spoiled = 0;
	for (size_t i = 0; i < whole.size(); i++) { // a wrong byte anywhere: an error or the right content, never another
		std::string bytes = whole;
		bytes[i] = static_cast<char>(bytes[i] ^ 0x55);
		folder.files.write(path, bytes);
		Zip zip(path);
		auto content = zip.read("a.txt");
		spoiled += !content;
		if (content) {
			EXPECT_EQ(*content, std::string(5000, 'a') + "end") << i;
		}
	}
	EXPECT_GT(spoiled, 20u);
	EXPECT_NE(Zip(folder.path + "none").error(), "");
}
