/*
 * Checks the property list reader on one whole list and on several broken ones, and the order in
 * which fuzzy matching ranks names.
 */
#include "engine/files/PropertyList.h"
#include "engine/base/FuzzyMatch.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(PropertyList, ReadsDictionariesAndTellsWhatIsWrong)
{
	auto read = readPropertyList(
		"<?xml version=\"1.0\"?><!DOCTYPE plist><plist version=\"1.0\"><dict><!-- c --><key>frames</key><dict>\n"
		"<key>a&amp;b.png</key><dict><key>frame</key><string>{{2,2},{10,20}}</string><key>rotated</key><true/></dict></dict>"
		"<key>n</key><array><integer>7</integer><real>0.5</real><string/></array></dict></plist>");
	// The &amp; is turned into &, the comment is skipped and the empty string element still takes
	// its place in the array.
	EXPECT_EQ(read.value.dump(), "{frames = {a&b.png = {frame = \"{{2,2},{10,20}}\", rotated = true}}, n = {7, 0.5, \"\"}}")
		<< read.error;
	for (auto broken :
		 {"", "<plist><dict><key>a</key>", "<dict>\n<key>a</key><what>x</what></dict>", "<dict><key>a</dict>", "<!-- "})
		EXPECT_FALSE(readPropertyList(broken)) << broken;
}

TEST(FuzzyMatch, LikesWholePiecesAndWordBeginnings)
{
	EXPECT_FALSE(fuzzyMatch("heroz", "addHero"));
	EXPECT_TRUE(fuzzyMatch("", "x"));
	const std::vector<std::string> best = {"hero", "addHero", "her_own", "h-e-r-o", "thexerxo"};
	// Neighbours are compared, so each name must score strictly less than the one before it; equal
	// scores fail.
	for (size_t i = 1; i < best.size(); i++)
		EXPECT_GT(*fuzzyMatch("hero", best[i - 1]), *fuzzyMatch("hero", best[i])) << best[i];
}
