#include "app/common/util/util.h"
#include "app/common/util/Log.h"
#include "app/common/util/files.h"
#include "app/common/util/tables.h"
#include "app/common/util/util_utf8.h"
#include "app/constdef/GlobalVal.h"
#include "engine/base/Log.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Point;
using engine::Value;

TEST(Util, PlacesGoRound)
{
	for (auto [v, m, place] : {std::tuple{0.0, 4.0, 4.0}, {-1, 4, 3}, {9, 4, 1}, {2.5, 2, 0.5}})
		EXPECT_EQ(util::mod(v, m), place);
	EXPECT_EQ(util::clampf(5, 10, 0), 10);
	EXPECT_EQ(util::round(-2.5), -2);
}

TEST(Util, AnglesTurnClockwiseFromUp)
{
	EXPECT_EQ(util::getAngle({0, 0}, {-1, 0}), 270);
	EXPECT_EQ(util::getAngle({3, 3}, {3, 3}), 0);
	Point turned = util::rotatePoint({0, 1}, {0, 0}, 90);
	EXPECT_EQ(util::correctZero(turned.x - 1), 0);
	EXPECT_EQ(util::correctZero(turned.y), 0);
	auto hue = util::hueMatrix(2 * math::PI / 3);
	for (int i = 0; i < 9; i++)
		EXPECT_NEAR(hue[static_cast<size_t>(i)], i % 4 == 1 || i == 6, 1e-12);
}

TEST(Util, ShapeOfFourCorners)
{
	Point left{0, 5}, top{5, 0}, right{10, 5}, bottom{5, 10};
	for (Point inside : {Point{5, 5}, {2, 4}, {7, 7}, {5, 0}, {0, 5}})
		EXPECT_TRUE(util::quadContainsPointGL(left, top, right, bottom, inside)) << inside.x << " " << inside.y;
	for (Point outside : {Point{1, 1}, {9, 9}, {1, 9}, {9, 1}, {11, 5}, {5, -1}})
		EXPECT_FALSE(util::quadContainsPointGL(left, top, right, bottom, outside)) << outside.x << " " << outside.y;
}

TEST(Util, WholeNumbers)
{
	EXPECT_EQ(util::gcdTable({12, 18, 8}), 2);
	EXPECT_EQ(util::combination({1, 2, 3}),
			  (std::vector<std::vector<int64_t>>{{1}, {1, 2}, {1, 2, 3}, {1, 3}, {2}, {2, 3}, {3}}));
	EXPECT_EQ(util::ConvertDecimalToX(255, 16), "FF");
	EXPECT_EQ(util::ConvertDecimalToX(16, 17), "G");
	EXPECT_EQ(util::ConvertXString2Decimal("FF", 16), 255u);
	EXPECT_EQ(util::ConvertXString2Decimal("ff", 16), 0u);
}

TEST(Util, CharactersOfTexts)
{
	std::string text = "aébcd", odd = std::string("\x80\0z\xff", 4);
	EXPECT_EQ(SubStringGetTotalIndex(text), 5);
	EXPECT_EQ(SubStringUTF8(text, 2, 3), "éb");
	EXPECT_EQ(SubStringUTF8(text, -2), "cd");
	EXPECT_EQ(SubStringUTF8(text, -99, 1), "a");
	EXPECT_EQ(SubStringUTF8(text, 3, 2), "");
	EXPECT_EQ(SubStringUTF8(text, 1, 0), "");
	EXPECT_EQ(SubStringGetTrueIndex(text, 99), 7);
	EXPECT_EQ(SplitStringUTF8ToCharList(odd).size(), 4u); // what is no character counts as one
	EXPECT_EQ(SubStringUTF8(odd, 4, 4), "\xff");
}

TEST(Util, PathsIntoTables)
{
	Value t = Value::table();
	util::setByPath(t, "a.[2].c", 5);
	EXPECT_EQ(t["a"][2]["c"], 5);
	EXPECT_EQ(util::getByPath(t, "a.[2].c"), 5);
	util::setByPath(t, "a.off", false);
	EXPECT_TRUE(util::getByPath(t, "a.off").isNothing());
	EXPECT_TRUE(util::getByPath(t, "").is(t));

	util::Monitor monitor(t);
	std::string heard;
	monitor.addCallback([&](auto &path, auto &value, auto &old) { heard += path + ":" + old.dump() + ">" + value.dump() + " "; });
	monitor.set("a.[2].c", 5);
	monitor.set("a.[2].c", 6);
	monitor.set("b", Value::table());
	EXPECT_EQ(heard, "a.[2].c:5>6 ");
}

TEST(Util, DifferenceOfTables)
{
	Value old =
		Value::table({{"same", 1}, {"gone", 2}, {"in", Value::table({{"x", 1}, {"y", 1}})}, {"quiet", Value::table({{"z", 1}})}});
	Value now =
		Value::table({{"same", 1}, {"new", 3}, {"in", Value::table({{"x", 2}, {"y", 1}})}, {"quiet", Value::table({{"z", 1}})}});
	EXPECT_EQ(util::diff(old, now, true), Value::table({{"add", Value::table({{"new", 3}})},
														{"modify", Value::table({{"in", Value::table({{"x", 2}})}})},
														{"delete", Value::table({{"gone", 2}})}}));
}

TEST(Util, TextsByPatterns)
{
	EXPECT_TRUE(util::endwith("Main.PNG", "%.png", true));
	EXPECT_FALSE(util::endwith("Main.PNG", "%.png"));
	EXPECT_TRUE(util::startwith("a.b", "."));
	EXPECT_EQ(util::split("a,,b", ","), (std::vector<std::string>{"a", "", "b"}));
	EXPECT_TRUE(util::split("", ",").empty());
	EXPECT_EQ(util::splitNum("1,x,2.5", ","), (std::vector<double>{1, 2.5}));
	EXPECT_EQ(util::splitlast("a/b/c", "/")->first, "a/b");
	EXPECT_FALSE(util::splitlast("/a", "/"));
}

TEST(Util, LogByLevelAndTag)
{
	std::string heard;
	auto former = engine::setLogSink([&](std::string_view line) { heard += std::string(line) + "\n"; });
	for (int level : {0, 1, 2, 3, 4, 5}) {
		GlobalVal globals(level);
		heard += std::to_string(level) + "\n";
		globals.LOG_TAGS = {"n.t"};
		Log::i("[net]", "%d", {1});
		Log::w("[net]", "w");
		Log::d("[net]");
		Log::d("[other]");
	}
	engine::setLogSink(former);
	std::string i = "[PEX:INFO][net] 1\n", w = "[PEX:WARNING][net] w\n", d = "[PEX:DEBUG][net]\n";
	EXPECT_EQ(heard, "0\n1\n" + i + "2\n" + i + w + "3\n" + i + w + d + "4\n" + d + "5\n" + i + w + d);
	EXPECT_THROW(Log::a(false, "[net]", "x"), std::logic_error);
}

TEST(Util, DumpInLines)
{
	Value t = Value::table({{"a", 1}, {1, "x"}});
	t.set("self", t);
	EXPECT_EQ(util::vardump(t), (std::vector<std::string>{"<var> = {", "    \"x\",", "    a = 1,", "}"}));
	t.clear();
}

TEST(Util, FilesAndFolders)
{
	EXPECT_EQ(ZadaDDirname("res/ui/main.csb") + ZadaDStripExtension(ZadaDGetFileName("res/ui/main.csb")), "res/ui/main");
	EXPECT_EQ(ZadaDGetFileExtension("res.d/ui.csb") + ZadaDGetFileExtension("res.d/ui") + ZadaDGetFileExtension(".csb"), "csb");

	test::TempFolder folder;
	auto &files = folder.files;
	std::string root = folder.path + "a";
	EXPECT_TRUE(mkdir(root + "/b/c.txt"));
	EXPECT_FALSE(mkdir(root + "/b"));
	EXPECT_FALSE(exists(root + "/b/c.txt"));
	files.write(root + "/b/c.txt", "1");
	files.write(root + "/.hidden/c.txt", "1");
	EXPECT_TRUE(util::copyfile(root + "/b/c.txt", root + "/d.txt"));
	files.write(root + "/d.txt", "2");
	EXPECT_FALSE(util::copyfile(root + "/b/c.txt", root + "/d.txt", false));
	EXPECT_EQ(files.read(root + "/d.txt"), "2");
	EXPECT_THROW(util::copyfile(root + "/none", root + "/d.txt"), std::logic_error);
	EXPECT_EQ(util::dir(root, true, "%.txt$"), (std::vector<std::string>{root + "/b/c.txt", root + "/d.txt"}));
	EXPECT_EQ(util::dir(root, true, "%.txt$", 1).size(), 1u);
	EXPECT_EQ(util::dir(root).size(), 2u);
	EXPECT_TRUE(rmdir(root));
	EXPECT_FALSE(exists(root));
	EXPECT_TRUE(rmdir(root));
}
