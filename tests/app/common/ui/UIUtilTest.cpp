/*
 * Checks that texts are fitted into the room they are given and that a scroll list moves to one of
 * its nodes. Widths are measured at run time from labels of the same kind and then made a little
 * larger or smaller, so the expectations follow the fonts and hold no glyph widths of their own.
 * The list test puts its nodes into the director's scene, because places in the world are compared
 * there.
 */
#include "app/common/ui/UIUtil.h"
#include "support/Screens.h"

using namespace game;
using engine::Overflow;

namespace {

struct UIUtilTest : test::Screens {
	engine::Ref<engine::Label> label(double size = 30) { return engine::make<engine::Label>("", size); }
};

// Joins the copies with single spaces. The text starts with one word, so a count of zero or less
// still gives one.
std::string words(int count, const char *word = "word")
{
	std::string text = word;
	while (--count > 0)
		text += std::string(" ") + word;
	return text;
}

} // namespace

TEST_F(UIUtilTest, ATitleIsScaledIntoItsBoxAtOnce)
{
	auto title = label();
	title->setString(words(12));
	engine::Size size = title->getContentSize();
	// The tighter side decides: half the width gives 0.5, a quarter of the height 0.25. Twice the
	// room gives 1, as a title is not enlarged.
	for (auto [width, height, scale] : {std::tuple{size.width / 2, size.height, 0.5},
										{size.width, size.height / 4, 0.25},
										{size.width * 2, size.height * 2, 1.0}}) {
		UIUtil::labelTitleAutoFit(*title, words(12), width, height);
		EXPECT_NEAR(title->getScale(), scale, 1e-9);
		EXPECT_EQ(title->getContentSize().width, size.width);
	}
}

TEST_F(UIUtilTest, ATextTakesTheFirstFontThatFits)
{
	auto widthIn = [&](const std::string &font, const std::string &text) {
		auto measured = label();
		measured->setFontModelName(font);
		return UIUtil::GetMeasureSizeEx(*measured, text).width;
	};
	auto &fonts = UIUtil::usualFonts;
	std::string text = words(3);
	auto fontFor = [&](double width) {
		auto fitted = label();
		UIUtil::labelAutoHeightByFontModel(*fitted, text, fonts, width);
		EXPECT_LE(fitted->getContentSize().width, width);
		return fitted->getFontModelName() + (fitted->getLineCount() > 1 ? " wrapped" : "");
	};
	// One unit of spare width lets the text fit on one line, one unit too few in fonts[2] makes it
	// wrap there.
	EXPECT_EQ(fontFor(widthIn(fonts[0], text) + 1), fonts[0]);
	EXPECT_EQ(fontFor(widthIn(fonts[2], text) + 1), fonts[2]);
	EXPECT_EQ(fontFor(widthIn(fonts[2], text) - 1), fonts[2] + " wrapped");

	auto twoLines = label();
	// The width holds two of the three words, so the first font is kept with the third word on a
	// second line.
	UIUtil::labelAutoHeightByFontModel2(*twoLines, text, fonts, widthIn(fonts[0], words(2)) + 1);
	EXPECT_EQ(twoLines->getFontModelName() + " " + std::to_string(twoLines->getLineCount()), fonts[0] + " 2");
}

TEST_F(UIUtilTest, AShrinkingLabelHasRoomForOneLineOrTwo)
{
	auto text = label(30);
	UIUtil::labelAutoHeightByShrinkType(*text, "One two");
	EXPECT_EQ(text->getDimensions().height, 0);
	text->setOverflow(Overflow::shrink);
	for (auto [words, height] : {std::pair{"One", 40.0}, {"One two", 80.0}}) {
		UIUtil::labelAutoHeightByShrinkType(*text, words, false, 200);
		EXPECT_EQ(text->getDimensions(), (engine::Size{200, height}));
		EXPECT_EQ(text->getString(), words);
	}
	UIUtil::labelHeightFontSize(*text, 1000);
	EXPECT_EQ(text->getFontSize(), 30);
}

TEST_F(UIUtilTest, AListGoesToANode)
{
	auto list = engine::make<engine::ScrollView>(engine::Size{100, 400});
	engine::director().scene().addChild(list);
	auto node = engine::make<engine::Node>();
	node->setContentSize(100, 100);
	node->setAnchorPoint({0, 0});
	list->addChild(node);
	UIUtil::ScrollViewJumpNode(*list, *node, 0); // all of it is seen
	list->setInnerContainerSize({100, 1000});
	// Of 1000 units 400 are seen, which leaves 600 to scroll. At y 600 the node's top is at 700,
	// 300 below the upper end, so 300 / 600 is 50 percent. At y 0 it would take 900, which is held
	// at 100 percent.
	for (auto [y, percent] : {std::pair{900.0, 0.0}, {600.0, 50.0}, {0.0, 100.0}}) {
		node->setPosition(0, y);
		UIUtil::ScrollViewJumpNode(*list, *node, 0);
		EXPECT_NEAR(list->getScrolledPercentVertical(), percent, 1e-6);
	}
	auto other = engine::make<engine::Node>();
	other->setPosition(30, 30);
	engine::director().scene().addChild(other);
	// Taken before the move, as the node's own position means another place under another parent.
	engine::Point seen = node->toWorld({0, 0});
	UIUtil::CoverParent(node, *other);
	EXPECT_EQ(node->getParent(), other.get());
	EXPECT_EQ(node->toWorld({0, 0}), seen);
}
