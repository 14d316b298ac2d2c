/*
 * Checks the general helpers: numbers, angles, texts, paths into tables, logs, lists, small
 * expressions, guarded calls and files. Many of them follow Lua's habits, and the expectations pin
 * these down: places count from 1, patterns use the percent sign, and 0 counts as true. Most tests
 * need nothing but their own values; the log test swaps a sink that others share, and the file
 * test works in a temporary folder.
 */
#include "app/common/util/util.h"
#include "app/common/TableStream.h"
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
	// Results lie above 0 and up to m, as for places counted from 1: 0 goes round to 4, and -1 to
	// 3.
	for (auto [v, m, place] : {std::tuple{0.0, 4.0, 4.0}, {-1, 4, 3}, {9, 4, 1}, {2.5, 2, 0.5}})
		EXPECT_EQ(util::mod(v, m), place);
	// Bounds in the wrong order are not swapped: 5 is below the first one, so that one is
	// returned. Halves are rounded upwards, so -2.5 gives -2.
	EXPECT_EQ(util::clampf(5, 10, 0), 10);
	EXPECT_EQ(util::round(-2.5), -2);
}

TEST(Util, AnglesTurnClockwiseFromUp)
{
	EXPECT_EQ(util::getAngle({0, 0}, {-1, 0}), 270);
	EXPECT_EQ(util::getAngle({3, 3}, {3, 3}), 0);
	// A quarter turn takes up to right, which is 1, 0. The sine and cosine leave tiny remains,
	// which correctZero removes.
	Point turned = util::rotatePoint({0, 1}, {0, 0}, 90);
	EXPECT_EQ(util::correctZero(turned.x - 1), 0);
	EXPECT_EQ(util::correctZero(turned.y), 0);
	auto hue = util::hueMatrix(2 * math::PI / 3);
	// A third of a turn passes each colour on to the next, so the matrix has ones at 1, 5 and 6
	// and zeros elsewhere.
	for (int i = 0; i < 9; i++)
		EXPECT_NEAR(hue[static_cast<size_t>(i)], i % 4 == 1 || i == 6, 1e-12);
}

TEST(Util, ShapeOfFourCorners)
{
	Point left{0, 5}, top{5, 0}, right{10, 5}, bottom{5, 10};
	// The shape is a diamond, and a point belongs to it if its distances from 5 in x and y add up
	// to at most 5. For 2, 4 that is 3 + 1; corners count. 1, 1 gives 8 and is outside, though
	// within the surrounding box.
	for (Point inside : {Point{5, 5}, {2, 4}, {7, 7}, {5, 0}, {0, 5}})
		EXPECT_TRUE(util::quadContainsPointGL(left, top, right, bottom, inside)) << inside.x << " " << inside.y;
	for (Point outside : {Point{1, 1}, {9, 9}, {1, 9}, {9, 1}, {11, 5}, {5, -1}})
		EXPECT_FALSE(util::quadContainsPointGL(left, top, right, bottom, outside)) << outside.x << " " << outside.y;
}

TEST(Util, WholeNumbers)
{
	EXPECT_EQ(util::gcdTable({12, 18, 8}), 2);
	// Each choice is followed by its longer ones before the next start, and the empty choice is
	// left out, which makes 2^3 - 1.
	EXPECT_EQ(util::combination({1, 2, 3}),
			  (std::vector<std::vector<int64_t>>{{1}, {1, 2}, {1, 2, 3}, {1, 3}, {2}, {2, 3}, {3}}));
	EXPECT_EQ(util::ConvertDecimalToX(255, 16), "FF");
	EXPECT_EQ(util::ConvertDecimalToX(16, 17), "G");
	EXPECT_EQ(util::ConvertXString2Decimal("FF", 16), 255u);
	// Digits above 9 are capital letters; small ones are not read and give 0.
	EXPECT_EQ(util::ConvertXString2Decimal("ff", 16), 0u);
}

TEST(Util, CharactersOfTexts)
{
	// The accented letter takes two bytes, so there are 5 characters in 6 bytes. The second text
	// needs its length given, because it has a zero byte inside.
	std::string text = "aébcd", odd = std::string("\x80\0z\xff", 4);
	EXPECT_EQ(SubStringGetTotalIndex(text), 5);
	EXPECT_EQ(SubStringUTF8(text, 2, 3), "éb");
	// Negative places count from the end, and one too far back is moved to the first character.
	EXPECT_EQ(SubStringUTF8(text, -2), "cd");
	EXPECT_EQ(SubStringUTF8(text, -99, 1), "a");
	EXPECT_EQ(SubStringUTF8(text, 3, 2), "");
	EXPECT_EQ(SubStringUTF8(text, 1, 0), "");
	// Past the end the answer is the place after the last byte, 6 + 1.
	EXPECT_EQ(SubStringGetTrueIndex(text, 99), 7);
	EXPECT_EQ(SplitStringUTF8ToCharList(odd).size(), 4u); // what is no character counts as one
	EXPECT_EQ(SubStringUTF8(odd, 4, 4), "\xff");
}

TEST(Util, PathsIntoTables)
{
	Value t = Value::table();
	// Missing tables on the way are made, and a part in brackets is a number as key, not a text.
	util::setByPath(t, "a.[2].c", 5);
	EXPECT_EQ(t["a"][2]["c"], 5);
	EXPECT_EQ(util::getByPath(t, "a.[2].c"), 5);
	util::setByPath(t, "a.off", false);
	// A stored false can't be told from a missing value when read by path.
	EXPECT_TRUE(util::getByPath(t, "a.off").isNothing());
	EXPECT_TRUE(util::getByPath(t, "").is(t));

	util::Monitor monitor(t);
	std::string heard;
	monitor.addCallback([&](auto &path, auto &value, auto &old) { heard += path + ":" + old.dump() + ">" + value.dump() + " "; });
	monitor.set("a.[2].c", 5);
	monitor.set("a.[2].c", 6);
	monitor.set("b", Value::table());
	// Only the change from 5 to 6 is heard. Setting the equal value isn't, nor is putting a table
	// where there was nothing.
	EXPECT_EQ(heard, "a.[2].c:5>6 ");
}

TEST(Util, DifferenceOfTables)
{
	Value old =
		Value::table({{"same", 1}, {"gone", 2}, {"in", Value::table({{"x", 1}, {"y", 1}})}, {"quiet", Value::table({{"z", 1}})}});
	Value now =
		Value::table({{"same", 1}, {"new", 3}, {"in", Value::table({{"x", 2}, {"y", 1}})}, {"quiet", Value::table({{"z", 1}})}});
	// Tables on both sides are compared inside, so "in" lists just its changed x, and "quiet"
	// doesn't appear at all.
	EXPECT_EQ(util::diff(old, now, true), Value::table({{"add", Value::table({{"new", 3}})},
														{"modify", Value::table({{"in", Value::table({{"x", 2}})}})},
														{"delete", Value::table({{"gone", 2}})}}));
}

TEST(Util, TextsByPatterns)
{
	// The percent sign makes the dot a plain one, and the last argument ignores case. In startwith
	// the bare dot is a pattern that fits any character.
	EXPECT_TRUE(util::endwith("Main.PNG", "%.png", true));
	EXPECT_FALSE(util::endwith("Main.PNG", "%.png"));
	EXPECT_TRUE(util::startwith("a.b", "."));
	EXPECT_EQ(util::split("a,,b", ","), (std::vector<std::string>{"a", "", "b"}));
	EXPECT_TRUE(util::split("", ",").empty());
	// Parts that are no numbers are dropped, so places in the result may not match those in the
	// text.
	EXPECT_EQ(util::splitNum("1,x,2.5", ","), (std::vector<double>{1, 2.5}));
	EXPECT_EQ(util::splitlast("a/b/c", "/")->first, "a/b");
	// Nothing stands before the separator, which counts as no split.
	EXPECT_FALSE(util::splitlast("/a", "/"));
	EXPECT_EQ(util::findlast("a.b.b", "b"), std::pair(size_t(5), size_t(5)));
	EXPECT_FALSE(util::findlast("a", "b"));
}

TEST(Util, LogByLevelAndTag)
{
	std::string heard;
	auto former = engine::setLogSink([&](std::string_view line) { heard += std::string(line) + "\n"; });
	for (int level : {0, 1, 2, 3, 4, 5}) {
		// Made anew for each level, so the tags have to be set each time.
		GlobalVal globals(level);
		heard += std::to_string(level) + "\n";
		// The tag is a pattern, so it fits "[net]" but not "[other]".
		globals.LOG_TAGS = {"n.t"};
		Log::i("[net]", "%d", {1});
		Log::w("[net]", "w");
		Log::d("[net]");
		Log::d("[other]");
	}
	// Put back before the checks, so that later logs don't reach a text that is gone.
	engine::setLogSink(former);
	std::string i = "[PEX:INFO][net] 1\n", w = "[PEX:WARNING][net] w\n", d = "[PEX:DEBUG][net]\n";
	// Levels 1 to 3 each add one kind of line, 4 leaves just the debug lines, and 5 lets all three
	// through.
	EXPECT_EQ(heard, "0\n1\n" + i + "2\n" + i + w + "3\n" + i + w + d + "4\n" + d + "5\n" + i + w + d);
	EXPECT_THROW(Log::a(false, "[net]", "x"), std::logic_error);
}

TEST(Util, ListsByFunctions)
{
	const Value list = Value::list({3, 1, 2});
	auto isOdd = [](const Value &v, const Value &) { return Value(v.toInt() % 2 == 1); };
	auto sum = [](const Value &a, const Value &b, int64_t) { return Value(a.toWhole() + b.toWhole()); };
	TableStream sorted = util::stream(list).sort([](const Value &a, const Value &b) { return a.toInt() < b.toInt(); });
	EXPECT_EQ(sorted.value(), Value::list({1, 2, 3}));
	// Sorting works on a copy: the source still starts with 3.
	EXPECT_EQ(list.at(1), 3);
	EXPECT_EQ(sorted.filter(isOdd).reduce(sum), 4);
	EXPECT_TRUE(sorted.any(isOdd) && !sorted.all(isOdd));
	EXPECT_EQ(sorted.flatMap([](const Value &v, const Value &i) { return Value::list({v, i}); }).value().size(), 6u);

	EXPECT_EQ(util::reduce(sum, list, 10), 16);
	// Results that are nothing are left out of the new list.
	EXPECT_EQ(util::map([](auto &, auto &) { return Value(); }, list).size(), 0u);
	// The last argument keeps the keys.
	EXPECT_EQ(util::filter(isOdd, Value::table({{"a", 1}, {"b", 2}}), true), Value::table({{"a", 1}}));
	int calls = 0;
	util::each([&](auto &, auto &) { return Value(++calls); }, Value::list({1, false, 3}));
	// The walk ends at the first value the function returns.
	EXPECT_EQ(calls, 1);

	EXPECT_TRUE(util::all(util::isnumber, {}) && !util::any(util::isnumber, {}));
	EXPECT_EQ(util::find(1, util::isstring, {1, "a", "b"}), "a");
	// Asking for one match gives the value itself, asking for more gives a list.
	EXPECT_EQ(util::find(2, util::isstring, {1, "a", "b"}), Value::list({"a", "b"}));
	EXPECT_EQ(util::range(3), Value::list({1, 2, 3}));
	// The end belongs to the range, and a negative step counts down.
	EXPECT_EQ(util::range(2, 1, -0.5), Value::list({2, 1.5, 1}));
	EXPECT_EQ(util::pipeline(2, [](int i) { return i * 2; }, [](int i) { return std::to_string(i); }), "4");
	// Just a missing value is replaced; false is kept.
	EXPECT_EQ(util::ifnil(false, true), false);
	EXPECT_EQ(util::iff(0, "a", "b"), "a");
}

TEST(Util, FunctionsFromTexts)
{
	Value hero = Value::table({{"level", 4}, {"names", Value::list({"Mira"})}});
	// The first argument is 3 and the second the hero. The second text gives 4 ^ 2 / 8 - 10 % 4,
	// which is 2 - 2.
	for (auto [text, result] : std::vector<std::pair<const char *, Value>>{
			 {"_ * 2 + 1", 7},
			 {"|a| (a + 1) ^ 2 / 8 - 10 % 4", 0},
			 {"|a, hero| hero.level > a and not (a == 4)", true},
			 {"|a, hero| hero.names[1] .. '!' .. #hero.names", "Mira!1"},
			 {"|a, h| h.gone or -a", -3},
		 })
		EXPECT_EQ(util::lambda(text).call({3, hero}), result) << text;
	for (const char *bad : {"a + 1", "|a|", "|a| a +", "_ _", "|a| b", "_ 'x"})
		EXPECT_THROW(util::lambda(bad), std::invalid_argument) << bad;

	int made = 0;
	util::Memorized known([&](const Value &text) { return made++, util::lambda(text); });
	// Known by its text, the expression is built for the first call and taken from memory for the
	// second.
	EXPECT_EQ(known("_ + 1").call({1}), known("_ + 1").call({1}));
	EXPECT_EQ(made, 1);
}

TEST(Util, CallsThatMayFail)
{
	std::string heard;
	auto fail = []() -> Value { throw std::runtime_error("no"); };
	auto last = [&] { heard += "last "; };
	EXPECT_EQ(util::try_([] { return Value(5); }, {}, last), 5);
	EXPECT_TRUE(util::try_(fail, [&](auto &error) { return heard += error, Value(); }, last).isNothing());
	// The "last " comes from the first call. The one that failed ran its handler but not the final
	// step.
	EXPECT_EQ(heard, "last no");
	// A handler that returns a value passes the error on; the one above returned nothing and so
	// swallowed it.
	EXPECT_THROW(util::try_(fail, [](auto &error) { return Value(error); }), std::runtime_error);

	util::ReuseCoroutine worker;
	EXPECT_EQ(worker.call([] { return Value(1); }).result, 1);
	EXPECT_FALSE(worker.call(fail).isWell);
	EXPECT_STREQ(worker.status(), "dead");
	// A failure ends the worker for good, so even a harmless call is refused afterwards.
	EXPECT_FALSE(worker.call([] { return Value(1); }).isWell);
	EXPECT_THROW(util::checkParams("[shop]", "sell()", {{true, ""}, {false, "count"}}), std::logic_error);
}

TEST(Util, DumpInLines)
{
	Value t = Value::table({{"a", 1}, {1, "x"}});
	t.set("self", t);
	// Numbered items come first and without their keys, and the entry that leads back to the table
	// is left out, which also keeps the dump finite.
	EXPECT_EQ(util::vardump(t), (std::vector<std::string>{"<var> = {", "    \"x\",", "    a = 1,", "}"}));
	// The table holds itself, and emptying it breaks that ring so that it can be freed.
	t.clear();
}

TEST(Util, FilesAndFolders)
{
	EXPECT_EQ(ZadaDDirname("res/ui/main.csb") + ZadaDStripExtension(ZadaDGetFileName("res/ui/main.csb")), "res/ui/main");
	// A dot in a folder's name or at the start of a file's name begins no extension, so just the
	// first call adds to the text.
	EXPECT_EQ(ZadaDGetFileExtension("res.d/ui.csb") + ZadaDGetFileExtension("res.d/ui") + ZadaDGetFileExtension(".csb"), "csb");

	test::TempFolder folder;
	auto &files = folder.files;
	std::string root = folder.path + "a";
	// Makes the folders before the last slash. The last part is taken as a file's name and not
	// created, which is why the next call finds nothing to make.
	EXPECT_TRUE(mkdir(root + "/b/c.txt"));
	EXPECT_FALSE(mkdir(root + "/b"));
	EXPECT_FALSE(exists(root + "/b/c.txt"));
	EXPECT_EQ(util::fullPath("nowhere.txt"), "");
	files.write(root + "/b/c.txt", "1");
	// Files in hidden folders must not turn up in the listings below.
	files.write(root + "/.hidden/c.txt", "1");
	EXPECT_TRUE(util::copyfile(root + "/b/c.txt", root + "/d.txt"));
	files.write(root + "/d.txt", "2");
	// The last argument forbids replacing a file that is there, so the "2" has to survive.
	EXPECT_FALSE(util::copyfile(root + "/b/c.txt", root + "/d.txt", false));
	EXPECT_EQ(files.read(root + "/d.txt"), "2");
	EXPECT_THROW(util::copyfile(root + "/none", root + "/d.txt"), std::logic_error);
	EXPECT_EQ(util::dir(root, true, "%.txt$"), (std::vector<std::string>{root + "/b/c.txt", root + "/d.txt"}));
	EXPECT_EQ(util::dir(root, true, "%.txt$", 1).size(), 1u);
	EXPECT_EQ(util::dir(root).size(), 2u);
	EXPECT_TRUE(rmdir(root));
	EXPECT_FALSE(exists(root));
	// A folder that is already gone counts as removed.
	EXPECT_TRUE(rmdir(root));
}
