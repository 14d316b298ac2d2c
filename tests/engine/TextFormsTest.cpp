/*
 * Runs tables of cases through format and findPattern, among them missing arguments and broken
 * patterns, which must give a plain result. The input is streamed into a failed check to tell
 * which case it was.
 */
#include "engine/base/Format.h"
#include "engine/base/Pattern.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Format, PlacesTakeWhatTheyAreGiven)
{
	// Arguments are converted to what the place asks for: 3.9 becomes 3 for %d, and absent ones
	// count as 0 or empty text.
	struct {
		const char *pattern;
		ValueList arguments;
		const char *text;
	} cases[] = {
		{"hero_%02d.png", {7}, "hero_07.png"},
		{"%d of %d", {"12", 3.9}, "12 of 3"},
		{"%5.1f|%-4s|%x", {2.25, "ab", 255}, "  2.2|ab  |ff"},
		{"%s%%", {50}, "50%"},
		{"%d %s|", {}, "0 |"},
		{"%n %q %", {1}, "%n %q %"}, // nothing of ours, and no writing to memory
		{"%999d", {1}, "%999d"},
		{"%", {1}, "%"},
	};
	for (auto &c : cases)
		EXPECT_EQ(format(c.pattern, c.arguments), c.text) << c.pattern;
}

TEST(Pattern, Finds)
{
	struct {
		const char *text, *pattern;
		// Counted from 0, with the end behind the last character: the 12 in "x=12,y=3" is 2 to 4.
		int begin, end; // -1: not found
	} cases[] = {
		{"Main.PNG", "%.PNG$", 4, 8}, {"a.b", "^.", 0, 1},      {"a.b", "^%.", -1, 0},          {"x=12,y=3", "%d+", 2, 4},
		{"<a><b>", "<.->", 0, 3},     {"<a><b>", "<.*>", 0, 6}, {"item-7", "[%a_]+%-?7", 0, 6}, {"abc", "[^a-b]", 2, 3},
		{"a]b", "[]]", 1, 2},         {"", "", 0, 0},           {"abc", "x*$", 3, 3},           {"abc", "[", -1, 0},
		{"a%", "%", -1, 0},
	};
	for (auto &c : cases) {
		auto found = findPattern(c.text, c.pattern);
		EXPECT_EQ(found ? static_cast<int>(found->begin) : -1, c.begin) << c.text << " " << c.pattern;
		EXPECT_EQ(found ? static_cast<int>(found->end) : 0, c.end) << c.text << " " << c.pattern;
	}
}
