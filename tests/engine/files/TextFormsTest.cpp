/*
 * Checks three readers of text: tables written as Lua data, property lists, and the fuzzy matching
 * of names. Table texts are only read, not run, so a call in one is an error. Results are compared
 * as dumps, which show keys, order and kinds at once.
 */
#include "engine/base/FuzzyMatch.h"
#include "engine/files/PropertyList.h"
#include "engine/files/TableText.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(TableText, ReadsTablesAsDataAndTellsWhatIsWrong)
{
	struct Case {
		const char *text, *dump; // or "line ..."
	};
	// \65 is the character with the decimal code 65, an A. A field set to nil is left out, 0x10 is
	// read as 16, and values without a key are numbered on their own: in {1, 2, x = 3, 4} the 4
	// gets key 3.
	const Case cases[] = {
		{"{}", "{}"},
		{"{1, 'a', {x = -0.5},}", R"({1, "a", {x = -0.5}})"},
		{"local rows = { -- a map\n[30] = 1; [20] = true, ['k e y'] = \"a\\\"\\n\\65\" }\nreturn rows", R"({[30] = 1, [20] = true, k e y = "a\"\nA"})"},
		{"local a = {1}\nlocal b = {a = a, n = nil, [[long]], 0x10}\nreturn {b}", R"({{a = {1}, [1] = "long", [2] = 16}})"},
		{"{1, 2, x = 3, 4}", "{[1] = 1, [2] = 2, x = 3, [3] = 4}"},
		{"{a = os.exit()}", "line 1: nothing is called os"},
		{"{\n{a = 1\n b = 2}}", "line 3: expected , or }, found b = 2}}"},
		{"{'a", "line 1: a text without its end"},
		{"{1} x", "line 1: expected =, found the end"},
		{"", "nothing"},
	};
	for (auto &[text, dump] : cases) {
		// A failed reading is compared by its error, so a wrong line number fails as well.
		auto read = TableText::read(text);
		EXPECT_EQ(read ? read.value.dump() : read.error, dump) << text;
	}
	// Nesting this deep must be refused and not exhaust the stack.
	EXPECT_FALSE(TableText::read(std::string(100000, '{')));
	Value table = Value::table({{1, 1}, {"ok", true}, {"t", Value::list({"a\"b\\c\nd", 1.5})}});
	// The line break is written as a backslash with a real break after it, and reading gives the
	// same text back.
	EXPECT_EQ(TableText::write(table), "{[1]=1,[\"ok\"]=true,[\"t\"]={[1]=\"a\\\"b\\\\c\\\nd\",[2]=1.5}}");
	EXPECT_EQ(TableText::read(TableText::write(table)).value["t"][1], table["t"][1]);
}

TEST(PropertyList, ReadsDictionariesAndTellsWhatIsWrong)
{
	auto read = readPropertyList("<?xml version=\"1.0\"?><!DOCTYPE plist><plist version=\"1.0\"><dict><!-- c --><key>frames</key><dict>\n"
								 "<key>a&amp;b.png</key><dict><key>frame</key><string>{{2,2},{10,20}}</string><key>rotated</key><true/></dict></dict>"
								 "<key>n</key><array><integer>7</integer><real>0.5</real><string/></array></dict></plist>");
	EXPECT_EQ(read.value.dump(), "{frames = {a&b.png = {frame = \"{{2,2},{10,20}}\", rotated = true}}, n = {7, 0.5, \"\"}}") << read.error;
	for (auto broken : {"", "<plist><dict><key>a</key>", "<dict>\n<key>a</key><what>x</what></dict>", "<dict><key>a</dict>", "<!-- "})
		EXPECT_FALSE(readPropertyList(broken)) << broken;
}

TEST(FuzzyMatch, LikesWholePiecesAndWordBeginnings)
{
	// The z has no match, so there is no score at all, whereas an empty search fits everything.
	EXPECT_FALSE(fuzzyMatch("heroz", "addHero"));
	EXPECT_TRUE(fuzzyMatch("", "x"));
	const std::vector<std::string> best = {"hero", "addHero", "her_own", "h-e-r-o", "thexerxo"};
	for (size_t i = 1; i < best.size(); i++)
		EXPECT_GT(*fuzzyMatch("hero", best[i - 1]), *fuzzyMatch("hero", best[i])) << best[i];
}
