#include "engine/text/Label.h"
#include "engine/draw/Painter.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"
#include "engine/text/FontModelMgr.h"
#include "engine/text/Fonts.h"
#include "engine/text/StyledText.h"
#include "engine/window/Window.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// GoogleTest builds the fixture anew for each test, so every test starts with its own Director and
// scene.
struct LabelTest : testing::Test {
	Director director;
	Label &scene(const Ref<Label> &label)
	{
		director.scene().addChild(label, 0);
		return *label;
	}
	// The font for exact numbers: letters half the size wide, ideographs the whole, lines 1.2 times the size.
	Ref<Label> fixed(std::string_view text, double size = 20) { return make<Label>(text, size, "fixed"); }
};

// No frame runs between the setters and the questions, so a label must answer for its latest
// settings at once.
TEST_F(LabelTest, SizeIsRightInTheNextLine)
{
	struct Case {
		const char *text;
		// A side of 0 is left free: {70, 0} limits the width to 70 and takes the height from the
		// lines.
		Size dimensions;
		Overflow overflow;
		bool wrap;
		Size size;
		int lines;
	};
	// Some sums at size 20: "王国ab" is 2 * 20 + 2 * 10 = 60 wide. "unbreakable" has 11 letters and
	// room for 5 a line, so it is cut into 5 + 5 + 1. A newline at the end opens one more, empty
	// line. With shrink, two lines in a height of 24 would need half the size, but at that size
	// the whole text is 65 wide and fits the 70 in a single line.
	for (const Case &c : std::initializer_list<Case>{
			 {"", {}, Overflow::none, true, {0, 0}, 0},
			 {"four", {}, Overflow::none, true, {40, 24}, 1},
			 {"王国ab", {}, Overflow::none, true, {60, 24}, 1},
			 {"one\ntwo\n", {}, Overflow::none, true, {30, 72}, 3},
			 {"one two three", {70, 0}, Overflow::none, true, {70, 48}, 2}, // the blank at a line's end needs no room
			 {"one two three", {70, 0}, Overflow::none, false, {70, 24}, 1},
			 {"王国的城市", {40, 0}, Overflow::none, true, {40, 72}, 3},
			 {"unbreakable", {50, 0}, Overflow::none, true, {50, 72}, 3},
			 {"one two three", {70, 100}, Overflow::resizeHeight, true, {70, 48}, 2},
			 {"one\n", {70, 0}, Overflow::none, true, {70, 48}, 2},
			 {"\n", {70, 0}, Overflow::none, true, {70, 48}, 2},
			 {"one two three", {70, 24}, Overflow::shrink, true, {70, 24}, 1},
		 }) {
		auto label = fixed(c.text);
		label->setWrap(c.wrap);
		label->setOverflow(c.overflow);
		label->setDimensions(c.dimensions);
		EXPECT_EQ(c.size, label->getContentSize()) << c.text;
		EXPECT_EQ(c.lines, label->getLineCount()) << c.text;
		// measure works from the definition alone and has to give the size that the label gives.
		EXPECT_EQ(c.size, measure(c.text, label->getDefinition())) << c.text;
	}
}

struct Cutter : View { // writes what it makes of a text with the same setter
	using View::View;
	bool onSetString(const std::string &text) override
	{
		// This call comes from inside the label's own setString. It has to reach the next view and
		// not this one again, or it would call itself without end.
		node.as<Label>()->setString(text.substr(0, 3));
		return true;
	}
};
struct Shouter : View {
	using View::View;
	bool onSetString(const std::string &text) override
	{
		node.as<Label>()->setString(text + "!");
		return true;
	}
};

// The views work in the order they were added: "abcdef" is cut to "abc" by the first, and the
// second makes "abc!" of that. The other way round the exclamation mark would be cut off again.
TEST_F(LabelTest, ViewsTakeTheTextOverOneAfterTheOther)
{
	auto label = fixed("");
	label->as<Cutter>();
	label->as<Shouter>();
	label->setString("abcdef");
	EXPECT_EQ("abc!", label->getString());
	// This setter passes through the views as well: "xyz1" becomes "xyz" and then "xyz!".
	label->__setString("xyz1");
	EXPECT_EQ("xyz!", label->getString());
}

TEST_F(LabelTest, MarkupStylesRunsAndTellsWhereThingsStand)
{
	// The listener is set while the text is still empty, so the counts below belong to the
	// marked-up text.
	auto label = fixed("");
	label->setHtml(true);
	int before = 0, after = 0;
	label->setRichListener(*label,
						   [&](Label &, Label::RichEvent event) { event == Label::RichEvent::before ? before++ : after++; });
	label->setString(
		"a <click name=\"boss\" >titan</click><replace param=\"#coin\" name=\"img1\" width=\"40\" height=\"20\" "
		"custom=\"Sprite\" "
		"offsety=\"0\" scale=\"0.000000\" offsetcx = \"0\" offsetcy = \"0\"></replace>&lt;b&gt;<font size=\"40\" >x</font>");
	label->setString(label->getString()); // the same text is laid out once
	EXPECT_EQ(1, before);
	EXPECT_EQ(1, after);
	// The line adds up to "a " with 20 and "titan" with 50, the picture with 40, the three signs
	// of "<b>" with 30, and an x of size 40 with 20. The largest run sets the height: 40 * 1.2 =
	// 48.
	EXPECT_EQ((Size{70 + 40 + 30 + 20, 48}), label->getContentSize());
	auto infos = label->getMetaInfos();
	ASSERT_EQ(2u, infos.size());
	EXPECT_EQ("boss", infos[0].element.name);
	EXPECT_EQ(20, infos[0].rect.x);
	EXPECT_EQ(50, infos[0].rect.width);
	EXPECT_EQ("#coin", infos[1].element.param);
	EXPECT_EQ(70, infos[1].rect.x);
	EXPECT_EQ((Size{40, 20}), (Size{infos[1].rect.width, infos[1].rect.height}));
	// "titan" reaches from 20 to 70, so 45 lies on it. At 5 stands the plain "a", which belongs to
	// no element.
	EXPECT_EQ("boss", label->elementAt({45, 20})->name);
	EXPECT_EQ(nullptr, label->elementAt({5, 20}));

	// lengths in markup are pixels of the label, of which there may be two a point
	director.setScreen({1280, 2272});
	label->setString("<replace param=\"#coin\" width=\"80\" height=\"40\"></replace><click name=\"boss\">titan</click>");
	// At two pixels a point the picture of 80 by 40 pixels takes 40 by 20 points. It is lower than
	// the line, which stays 24 high.
	EXPECT_EQ((Size{40 + 50, 24}), label->getContentSize());
	infos = label->getMetaInfos();
	ASSERT_EQ(2u, infos.size());
	EXPECT_EQ((Size{80, 40}), (Size{infos[0].rect.width, infos[0].rect.height}));
	EXPECT_EQ(80, infos[1].rect.x);
	// The rectangles are told in pixels too: "titan" is 50 by 24 points, so 100 by 48 here, and
	// begins at 80 behind the picture.
	EXPECT_EQ((Size{100, 48}), (Size{infos[1].rect.width, infos[1].rect.height}));
	EXPECT_EQ("boss", label->elementAt({85, 10})->name);
	director.setScreen({640, 1136});

	for (const char *plain : {"1 < 2", "<what>", "a </b>", "<font color=red>", "<b"}) { // no markup: shown as it stands
		label->setString(plain);
		// These texts are plain ASCII, so the bytes that size() counts are also the letters: "1 <
		// 2" has 5 and is 50 wide.
		EXPECT_EQ(10 * double(std::string_view(plain).size()), label->getContentSize().width) << plain;
	}
}

// Each language breaks its lines and stands in its direction; the real fonts have a glyph for all of it.
TEST_F(LabelTest, EveryLanguageOfTheGame)
{
	struct Case {
		const char *language, *text;
		int lines; // at 200 points
	};
	for (const Case &c : std::initializer_list<Case>{
			 {"en", "The kingdom awaits its king", 2},
			 {"pl", "Królestwo czeka na swego króla, źdźbło", 2},
			 {"vi", "Vương quốc chờ đợi nhà vua", 2},
			 {"ru", "Королевство ждёт своего короля", 2},
			 {"ar", "المملكة تنتظر ملكها: اجمع الأبطال", 2},
			 {"fa", "پادشاهی در انتظار پادشاه است: گچ ژ", 2},
			 {"th", "อาณาจักรรอคอยกษัตริย์ของตนจงรวบรวมวีรบุรุษ", 2},
			 {"ko", "왕국이 왕을 기다립니다: 영웅을 모으세요", 3},
			 {"ja", "王国は王を待っている。英雄を集めよ", 2},
			 {"zh-CN", "王国在等待它的国王:召集英雄吧", 2},
		 }) {
		fonts().setLanguage(c.language);
		TextDefinition definition{.style = {.size = 20}, .dimensions = {200, 0}};
		TextLayout made = layOut(c.text, definition);
		EXPECT_EQ(c.lines, made.lines) << c.language;
		for (auto &glyph : made.glyphs) {
			// Glyph 0 is what a font gives for a character it lacks.
			EXPECT_NE(0u, glyph.glyph) << c.language;
			// One point is allowed beyond the width of 200.
			EXPECT_LE(glyph.x, 201) << c.language;
		}
	}
	fonts().setLanguage("ar"); // the first letter stands on the right, numbers keep their order
	TextLayout turned = layOut("مرحبا 12", {.style = {.font = "fixed", .size = 20}});
	// Five letters, a blank and two digits make eight glyphs. They are listed from the left, and
	// as the sentence runs to the left, the number at its end comes first in the list, beginning
	// with its 1.
	ASSERT_EQ(8u, turned.glyphs.size());
	EXPECT_LT(turned.glyphs[0].x, turned.glyphs[1].x);
	EXPECT_EQ(fonts().face(fonts().family("fixed"), false, false, '1', nullptr).glyph('1'), turned.glyphs[0].glyph);
}

// They are put together from signs that have been shaped before, and stand as if they were shaped anew.
TEST_F(LabelTest, NumbersStandLikeOtherTexts)
{
	TextStyle plain{.size = 22}, title{.font = "title", .size = 31, .lineHeight = 50, .bold = true};
	// The definitions cover what could make the two ways differ: spacing, alignment, a width that
	// forces breaks, shrinking, and a box whose height gives way.
	for (const TextDefinition &definition : std::initializer_list<TextDefinition>{
			 {.style = plain},
			 {.style = title, .letterSpacing = 2},
			 {.style = plain, .hAlign = HAlign::centre, .vAlign = VAlign::bottom, .dimensions = {200, 60}},
			 {.style = title, .hAlign = HAlign::right, .dimensions = {70, 0}}, // too narrow for some
			 {.style = plain, .dimensions = {60, 20}, .overflow = Overflow::shrink},
			 {.style = plain, .dimensions = {60, 20}, .overflow = Overflow::resizeHeight, .wrap = false},
		 })
		for (const char *text : {"7", "12,500", "11:47", "3/5", "+20%", "x1.5K", "-0.25", "174,741,117"}) {
			TextLayout quick = layOut(text, definition);
			StyledText shaped{.characters = toCharacters(text), .styles = {definition.style}};
			// A single run that ends behind the last character and uses style 0, the one style
			// given above.
			shaped.runs.push_back({shaped.characters.size(), 0});
			TextLayout whole = layOut(shaped, definition);
			EXPECT_NEAR(quick.size.width, whole.size.width, 1e-4) << text;
			EXPECT_NEAR(quick.size.height, whole.size.height, 1e-4) << text;
			EXPECT_EQ(quick.lines, whole.lines) << text;
			EXPECT_EQ(quick.scale, whole.scale) << text;
			// This has to stop the test when it fails, because the loop below reads both lists
			// with the same index.
			ASSERT_EQ(quick.glyphs.size(), whole.glyphs.size()) << text;
			for (size_t i = 0; i < quick.glyphs.size(); i++) {
				EXPECT_EQ(quick.glyphs[i].glyph, whole.glyphs[i].glyph) << text;
				EXPECT_EQ(quick.glyphs[i].face, whole.glyphs[i].face) << text;
				EXPECT_NEAR(quick.glyphs[i].x, whole.glyphs[i].x, 1e-3) << text << " " << i;
				EXPECT_NEAR(quick.glyphs[i].y, whole.glyphs[i].y, 1e-3) << text << " " << i;
				EXPECT_NEAR(quick.glyphs[i].lineHigh, whole.glyphs[i].lineHigh, 1e-3) << text << " " << i;
			}
		}
}

TEST_F(LabelTest, TheCaretFollowsTheText)
{
	struct Case {
		const char *language, *text;
		double width;
		// Both lists are one longer than the text. In "a\n\nb" each newline has its own caret: the
		// first stands behind the a at 10, the second at the start of the empty line.
		std::vector<int> x, lines; // before each letter and behind the last
	};
	// In "مر 12" the line is 50 wide and starts on the right, so the letters and the blank have
	// their carets at 50, 40 and 30. The digits fill the 20 points on the left and run to the
	// right, at 0 and 10, which puts the last caret at 20.
	for (const Case &c : std::initializer_list<Case>{
			 {"en", "", 0, {0}, {0}},
			 {"en", "ab ", 0, {0, 10, 20, 30}, {0, 0, 0, 0}},
			 {"en", "a\n\nb", 0, {0, 10, 0, 0, 10}, {0, 0, 1, 2, 2}},
			 {"en", "one two", 40, {0, 10, 20, 30, 0, 10, 20, 30}, {0, 0, 0, 0, 1, 1, 1, 1}},
			 {"ar", "مرحبا", 0, {50, 40, 30, 20, 10, 0}, {0, 0, 0, 0, 0, 0}},
			 {"ar", "مر 12", 0, {50, 40, 30, 0, 10, 20}, {0, 0, 0, 0, 0, 0}},  // numbers go the other way
			 {"en", "مر ab", 0, {20, 10, 20, 30, 40, 50}, {0, 0, 0, 0, 0, 0}}, // a foreign name turns no sentence round
		 }) {
		fonts().setLanguage(c.language);
		TextDefinition definition{.style = {.font = "fixed", .size = 20}, .dimensions = {c.width, 0}};
		auto carets = caretsOf(c.text, definition);
		double top = measure(c.text, definition).height;
		ASSERT_EQ(carets.size(), c.x.size()) << c.text;
		for (size_t i = 0; i < carets.size(); i++) {
			EXPECT_NEAR(carets[i].x, c.x[i], 1e-9) << c.text << " " << i;
			EXPECT_EQ(top > 0 ? int((top - carets[i].y) / 24) : 0, c.lines[i]) << c.text << " " << i;
		}
	}
	// several letters that share a glyph share its width
	fonts().setLanguage("ar");
	auto joined = caretsOf("لا", {.style = {.size = 20}});
	ASSERT_EQ(joined.size(), 3u);
	EXPECT_GT(joined[0].x, joined[1].x);
	// Both comparisons are strict, so the caret between the two letters has to stand inside their
	// glyph and not at its edge.
	EXPECT_GT(joined[1].x, joined[2].x);
}

// A word that would stand alone on the last line gets company.
TEST_F(LabelTest, CentredLinesAreOfLikeLength)
{
	struct Case {
		const char *text;
		double width;
		size_t left, centred; // characters on the first line, with the blank at its end
	};
	// Aligned left, "abcdef gh " fills the first line with 10 characters and leaves "ij" alone.
	// Centred, it breaks after 7, and "gh ij" go down together. Eight ideographs with room for six
	// a line stand as 6 + 2 on the left and 4 + 4 in the centre.
	for (const Case &c : std::initializer_list<Case>{
			 {"abcdef gh ij", 100, 10, 7},
			 {"abcdef gh ij kl", 100, 10, 10}, // two words are enough
			 {"abcdef ghijklmnop", 100, 7, 7}, // can't be better
			 {"王国的城市在这里", 120, 6, 4},
			 {"王国的城市在这里", 100, 5, 5}, // three characters are enough
		 })
		for (HAlign align : {HAlign::left, HAlign::centre}) {
			auto carets = caretsOf(c.text, {.style = {.font = "fixed", .size = 20}, .hAlign = align, .dimensions = {c.width, 0}});
			size_t first = 0;
			// Counts the carets at the height of the first one. The second line ends the loop, so
			// a text added to the table must be too long for its width.
			while (carets[first].y == carets[0].y)
				first++;
			EXPECT_EQ(first, align == HAlign::left ? c.left : c.centred) << c.text;
		}
}

TEST_F(LabelTest, FontModelsAreShownAtOnce)
{
	auto &models = FontModelMgr::getInstance();
	models.addFontModel(
		R"({"name": "09_BIG", "color": {"r": 255, "g": 0, "b": 10}, "fontSize": 30, "lineHeight": 50, "outline": 2, "outlineColor": {"r": 1, "g": 2, "b": 3}})");
	auto label = fixed("ab");
	label->setFontModelName("09_BIG");
	// The model's size and line height replace those of the label: two letters at size 30 are 30
	// wide, and the line is 50 high instead of 36. The outline adds nothing to the size.
	EXPECT_EQ((Size{30, 50}), label->getContentSize());
	EXPECT_EQ((Color{255, 0, 10, 255}), label->getTextColor());
	EXPECT_EQ(2, label->getDefinition().style.outline.width);

	models.addFontModel(R"({"name": "10_GREEN", "color": {"r": 0, "g": 255, "b": 0}})"); // all else is the label's own again
	label->setFontModelName("10_GREEN");
	EXPECT_EQ((Size{20, 24}), label->getContentSize());
	label->setFontModelName("unknown");
	// An unknown name takes the earlier model away again: the label reports "NONE" and has the
	// colour of a label fresh from fixed().
	EXPECT_EQ("NONE", label->getFontModelName());
	EXPECT_EQ(fixed("ab")->getTextColor(), label->getTextColor());
}

TEST_F(LabelTest, WidgetKeepsTheSizeThatIsSet)
{
	auto text = make<Text>("abcd", 20, "fixed");
	EXPECT_EQ((Size{40, 24}), text->getContentSize());
	// Up to here the size follows the text. From now on the size that is set stays, even for a
	// shorter text, and a clone has it too.
	text->setAdapted(false);
	text->setContentSize(100, 50);
	text->setString("ab");
	EXPECT_EQ((Size{100, 50}), text->getContentSize());
	auto copy = text->clone();
	EXPECT_EQ((Size{100, 50}), copy->getContentSize());
	EXPECT_EQ("ab", copy->as<Text>()->getString());
}

TEST_F(LabelTest, RunsOfRichTextWrapTogether)
{
	auto text = make<RichText>();
	text->pushBackElement({.tag = 1, .text = "one two ", .font = "fixed", .size = 20});
	text->pushBackElement({.tag = 2, .color = {255, 0, 0}, .text = "three", .font = "fixed", .size = 40});
	// Eight characters at 10 and five at 20 make 80 + 100 = 180, and the run of size 40 sets the
	// height of the line.
	EXPECT_EQ((Size{180, 48}), text->getContentSize());
	text->setAdapted(false);
	text->setContentSize(100, 200);
	// At a width of 100 the second run goes to a line of its own. The text is then 24 + 48 high,
	// while the widget keeps the 200 it was given.
	EXPECT_EQ((Size{100, 24 + 48}), text->getTextSize());
	EXPECT_EQ((Size{100, 200}), text->getContentSize());
}

TEST_F(LabelTest, UnchangedTextWritesNothing)
{
	Window window{{.title = "text", .width = 640, .height = 1136, .offscreen = true}};
	auto label = make<Label>("Königreich 王国", 40);
	label->setTextColor({255, 0, 0, 255});
	label->setPosition(director.screen().realSize.width / 2, director.screen().realSize.height / 2);
	director.scene().addChild(label, 0);
	auto reds = [&] {
		Pixels picture = window.picture();
		// The lowest byte of a pixel is its red and the highest its alpha, which is masked out.
		// Only full red without green or blue counts, so pixels blended with the background at the
		// edges of letters are left out.
		return std::count_if(picture.rgba.begin(), picture.rgba.end(), [](uint32_t p) { return (p & 0xffffff) == 0xff; });
	};
	auto first = reds();
	EXPECT_GT(first, 200);
	EXPECT_EQ(first, reds());
	// The second picture shows the same text at the same place, so drawing it has no corner to
	// write.
	EXPECT_EQ(0u, window.painter().cornersWritten());
	label->setString("K");
	EXPECT_LT(reds(), first);
	// One letter is one rectangle, so four corners are written anew.
	EXPECT_EQ(4u, window.painter().cornersWritten());
}

} // namespace
