/*
 * Feeds recipe text to the picture maker and checks the pixels, sizes and complaints that come
 * out. Tests build their own Recipes and draw by name into a Picture. The two that look at
 * complaints put their own sink into the log and give the former one back before they judge what
 * was caught.
 */
#include "engine/art/Recipes.h"
#include "engine/base/Log.h"
#include "support/Complaints.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(RecipesTest, APictureComesFromItsName)
{
	Recipes art;
	art.add("test.art", R"(
palette
	test.red #ff0000
test_* 20x10 middle 4 3 4 3
	all | fill pick(n,test.red,#00ff00)
	if has(dotted)
		box 0 0 w/2 h | fill #0000ff
test_own_* 8x8
	all | fill #ffffff
test_scene_* test_icon_* 8x8
	draw symbol 0 0 8
rose 8x8
	all | fill #ff0000
moon 8x8
	all | fill #0000ff
)");
	auto corner = [&](const char *name) {
		Recipes::Picture picture;
		EXPECT_TRUE(art.draw(name, 1, picture)) << name;
		return picture.pixels.at(0, 0);
	};
	// Red sits in the lowest byte, so #ff0000 comes back as 0xff0000ff and #0000ff as 0xffff0000.
	EXPECT_EQ(0xff0000ffu, corner("#test_round_01.png"));
	EXPECT_EQ(0xff00ff00u, corner("folder/test_round_02.png"));
	EXPECT_EQ(0xffff0000u, corner("test_dotted_02.png"));
	EXPECT_EQ(0xffffffffu, corner("test_own_02.png"));
	EXPECT_EQ(0xff0000ffu, corner("test_scene_rose_night_1")) << "the night is only when it is";
	EXPECT_EQ(0xffff0000u, corner("test_scene_night_1"));
	EXPECT_EQ(0xffff0000u, corner("test_icon_rose_night_1"));
	EXPECT_EQ((Size{50, 30}), art.sizeOf("test_round_01_50x30.png"));
	Recipes::Picture dense;
	// Density 2 doubles the pixels, 20 to 40 across, while the size in points stays 20x10.
	ASSERT_TRUE(art.draw("test_round_01", 2, dense));
	EXPECT_EQ(40, dense.pixels.width);
	EXPECT_EQ((Size{20, 10}), dense.size);
	EXPECT_FALSE(art.draw("nothing like it", 1, dense));
}

TEST(RecipesTest, FaultsAreNamedByLine)
{
	test::expectComplaint("picture bad_1");
	std::vector<std::string> lines;
	auto former = setLogSink([&](std::string_view line) { lines.emplace_back(line); });
	Recipes art;
	lines.clear();
	art.add("bad.art", "bad_* 4x4\n\tbox 0 0 (1 2 | fill #12\n\tround 1 | fill #ffffff\n\tall | fill #00ff00\n");
	Recipes::Picture picture;
	EXPECT_TRUE(art.draw("bad_1", 1, picture));
	setLogSink(former);
	ASSERT_EQ(2u, lines.size());
	EXPECT_EQ(0u, lines[0].find("art/bad.art line 2: "));
	EXPECT_EQ("picture bad_1, line 3: round needs 5 numbers", lines[1]);
	EXPECT_EQ(0xff00ff00u, picture.pixels.at(2, 2)); // the rest is drawn
}

// Whoever writes recipes sees their slips here: every pattern is drawn once, and none may complain.
TEST(RecipesTest, EveryRecipeOfTheGameDraws)
{
	std::string complaints;
	auto former = setLogSink([&](std::string_view line) { complaints += std::string(line) + "\n"; });
	Recipes art;
	for (std::string name : art.patterns()) {
		if (size_t star = name.find('*'); star != name.npos)
			name.replace(star, 1, "fire_02");
		Recipes::Picture picture;
		EXPECT_TRUE(art.draw(name, 0.25, picture)) << name;
	}
	setLogSink(former);
	EXPECT_EQ("", complaints);
}

} // namespace
