/*
 * Checks the reading and writing of files and the text forms kept in them: JSON, stored settings,
 * digests, base64, URL codes and dates. The tests that touch the disk work in a temporary folder
 * of their own, through its files object or through settings that keep their file there. Bad input
 * is expected to come back as a value that tests false, as an empty text or as one logged line.
 */
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "support/TempFolder.h"

#include "engine/base/Log.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Json, KeepsOrderKindsAndUnknownFields)
{
	std::string text =
		R"({"z":1,"a":[1,2.5,null,true,{}],"big":9007199254740993,"name":"Mi\"ra \u00e9\n","empty":[],"minus":-0.5})";
	auto read = Json::decode(text);
	ASSERT_TRUE(read) << read.error;
	EXPECT_TRUE(read.value["big"].isWhole());
	EXPECT_EQ(read.value["a"].size(), 5u);
	EXPECT_EQ(Json::encode(read.value),
			  R"({"z":1,"a":[1,2.5,null,true,{}],"big":9007199254740993,"name":"Mi\"ra é\n","empty":[],"minus":-0.5})");
}

TEST(Json, AFailureIsAValueWithItsPlace)
{
	// Nothing at all, a missing value, a cut list, a bare word, text after the end, and a byte
	// that isn't UTF-8.
	for (std::string text : {"", "{\"a\":1,\n\"b\":}", "[1,2", "nonsense", "{} x", "\"\xff\""}) {
		auto read = Json::decode(text);
		EXPECT_FALSE(read) << text;
		EXPECT_TRUE(read.value.isNothing());
	}
	EXPECT_EQ(Json::decode("{\"a\":1,\n\"b\":}").error.substr(0, 7), "line 2,");
	// A million open brackets must end in an error and not use up the stack.
	EXPECT_EQ(Json::decode(std::string(1000000, '[')).error, "nested too deeply");
	// This table contains itself and a byte that isn't UTF-8; encoding still has to come to an end
	// and give JSON that can be read.
	Value loop = Value::table({{"broken", "a\xff"}});
	loop.set("self", loop);
	EXPECT_TRUE(Json::decode(Json::encode(loop)));
	loop.clear();
}

TEST(FileUtils, FindsThroughTheSearchPathsInTheirOrder)
{
	test::TempFolder folder;
	auto &files = folder.files;
	files.addSearchPath(folder.path + "packaged");
	files.write(folder.path + "packaged/ui/a.txt", "packaged");
	EXPECT_EQ(files.read("ui/a.txt"), "packaged");
	files.write("updatePackage/res/ui/a.txt", "updated");
	// The place found by the first read is remembered, so the newer file counts only once the
	// entry is removed.
	EXPECT_EQ(files.read("ui/a.txt"), "packaged") << "known until it is forgotten";
	files.removeEntryFromFileCache("ui/a.txt");
	EXPECT_EQ(files.read("ui/a.txt"), "updated");
	EXPECT_EQ(files.read("ui/none.txt"), "");
	files.write(folder.path + "packaged/ui/b.txt", "packaged"); // the update has brought one file of the two
	// The folders of both search paths are listed as one: a.txt is in both but appears once, b.txt
	// only in the packaged one.
	ASSERT_EQ(files.list("ui").size(), 2u);
	EXPECT_EQ(files.list("ui")[1].name, "b.txt");
	EXPECT_FALSE(files.isFileExist("ui"));
	EXPECT_TRUE(files.isDirectoryExist("ui"));
}

TEST(FileUtils, WritesWholeAndListsAndRemovesWithoutFollowingLinks)
{
	test::TempFolder folder;
	auto &files = folder.files;
	ASSERT_TRUE(files.write("logs/deep/x.log", "one\r\ntwo\n"));
	ASSERT_TRUE(files.append("logs/deep/x.log", "three"));
	// The \r before a line break is taken off. The text ended with a line break, so what was
	// appended is a line of its own.
	EXPECT_EQ(files.readLines("logs/deep/x.log"), (std::vector<std::string>{"one", "two", "three"}));
	files.write("keep/precious.txt", "1");
	std::filesystem::create_directory_symlink(files.writablePath() + "keep", files.writablePath() + "logs/link");
	std::vector<std::string> names;
	for (auto &entry : files.listAll(files.writablePath() + "logs"))
		names.push_back(entry.name);
	// The link is listed, but not precious.txt behind it. Removing the folder then takes away the
	// link and leaves its target.
	EXPECT_EQ(names, (std::vector<std::string>{"deep", "deep/x.log", "link"})) << "and no half-written file";
	EXPECT_TRUE(files.removeFolder("logs"));
	EXPECT_EQ(files.read("keep/precious.txt"), "1");
	EXPECT_FALSE(files.write("keep", "x")) << "a folder is there";
	EXPECT_EQ(files.list("").size() + files.list(files.writablePath()).size(), 1u);
}

TEST(FileUtils, RefusesNamesThatLeadOutOfTheirFolder)
{
	for (std::string name : {"", "/etc/passwd", "../x", "a/../../x", "a\\..\\x", "c:/x", "..", "\\x"})
		EXPECT_FALSE(FileUtils::isSafeName(name)) << name;
	// The length is given because a plain C string would end at the zero byte and look like the
	// good name "a".
	EXPECT_FALSE(FileUtils::isSafeName(std::string_view("a\0b", 3)));
	// Two dots are refused only as a whole part of the path, not inside a name or as part of
	// three.
	for (std::string name : {"a", "a/b..c/..d", "a/./b", "...", "é.png"})
		EXPECT_TRUE(FileUtils::isSafeName(name)) << name;
	test::TempFolder folder;
	EXPECT_FALSE(folder.files.write("../x", "1"));
	EXPECT_FALSE(std::filesystem::exists(folder.path + "x"));
}

TEST(localSettingRead, KeepsValuesAndTheirKindsAcrossRestarts)
{
	test::TempFolder folder;
	Value list = Value::table({{7, true}, {"name", Value::list({1, "2", 2.5})}, {"$pairs", Value::list()}});
	{
		localSettingRead settings;
		settings.setItem("System:GameDevelopMode-bool", false);
		settings.setItem("a-integer", int64_t(1) << 60);
		settings.setItem("b-string", "12");
		settings.setItem("c-table", list);
		settings.setItem("gone-bool", true);
		// Setting an empty value removes the item.
		settings.setItem("gone-bool", {});
		// A change to the table handed out doesn't reach the stored one, which is compared with
		// list below.
		settings.getItem("c-table").set(7, "changed outside");
	}
	localSettingRead settings;
	EXPECT_TRUE(settings.getItem("System:GameDevelopMode-bool").isBool());
	EXPECT_FALSE(settings.getItem("System:GameDevelopMode-bool"));
	EXPECT_EQ(settings.getItem("a-integer").toWhole(), int64_t(1) << 60);
	EXPECT_TRUE(settings.getItem("b-string").isText());
	EXPECT_EQ(settings.getItem("c-table"), list) << settings.getItem("c-table").dump();
	EXPECT_TRUE(settings.getItem("gone-bool").isNothing());
	settings.clear();
	// A new object finds nothing either, so clear() has reached the file too.
	EXPECT_TRUE(localSettingRead().getItem("a-integer").isNothing());
}

TEST(localSettingRead, ABrokenFileIsPutAsideWithOneLine)
{
	test::TempFolder folder;
	std::vector<std::string> lines;
	auto former = setLogSink([&](std::string_view line) { lines.emplace_back(line); });
	folder.files.write("localSetting.json", "{\"a\": tru");
	localSettingRead settings;
	EXPECT_TRUE(settings.getItem("a").isNothing());
	settings.setItem("a", 1);
	// The unreadable text is still there after setItem has stored something new.
	EXPECT_EQ(folder.files.read("localSetting.json.broken"), "{\"a\": tru");
	EXPECT_EQ(lines.size(), 1u);
	// The sink refers to lines, a local, so the former one is put back before the test ends.
	setLogSink(former);
}

TEST(Codes, DigestsAndTextCodes)
{
	test::TempFolder folder;
	EXPECT_EQ(md5("kingdom"), "dc420563e5dd1c2f8f04c3e08993e948");
	folder.files.write("x", std::string(200000, 'x'));
	EXPECT_EQ(md5File(folder.files.writablePath() + "x"), md5(std::string(200000, 'x')));
	EXPECT_FALSE(md5File(folder.path));
	// One byte over a group of three gives two signs of padding, two bytes give one, three give
	// none.
	for (auto [data, text] : {std::pair("", ""), {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}, {"abc\xff", "YWJj/w=="}}) {
		EXPECT_EQ(base64Encode(data), text);
		EXPECT_EQ(base64Decode(text), data);
	}
	EXPECT_EQ(base64Decode("YW\nI"), "ab");
	// A single letter, a letter after the padding, and a sign outside the alphabet.
	for (auto broken : {"Y", "YQ=a", "Y*=="})
		EXPECT_FALSE(base64Decode(broken)) << broken;
	EXPECT_EQ(urlEncode("a b&ü/1"), "a%20b%26%C3%BC%2F1");
	// Small hex digits are taken and + becomes a space; %zz and the cut %4 aren't codes and stay
	// as they are.
	EXPECT_EQ(urlDecode("a%20b%26%C3%BC%2f1+%zz%4"), "a b&ü/1 %zz%4");
}

TEST(Codes, DatesBothWays)
{
	// %% gives one percent sign, while the unknown %Q and the lone % at the end are left alone.
	EXPECT_EQ(formatDate("%Y-%m-%d %H:%M:%S %% %Q%", 1700000000, true), "2023-11-14 22:13:20 % %Q%");
	for (bool utc : {false, true})
		EXPECT_EQ(timeOf(dateOf(1700000000, utc), utc), 1700000000);
	// Day 0 of March is the day before the 1st: February 29 in the leap year 2024.
	EXPECT_EQ(timeOf({.year = 2024, .month = 3, .day = 0}, true), timeOf({.year = 2024, .month = 2, .day = 29}, true));
}
