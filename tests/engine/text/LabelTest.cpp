#include "engine/node/Director.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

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

TEST_F(LabelTest, SizeIsRightInTheNextLine)
{
	struct Case {
		const char *text;
		Size dimensions;
		Overflow overflow;
		bool wrap;
		Size size;
		int lines;
	};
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
			 {"one two three", {70, 24}, Overflow::shrink, true, {70, 24}, 1},
		 }) {
		auto label = fixed(c.text);
		label->setWrap(c.wrap);
		label->setOverflow(c.overflow);
		label->setDimensions(c.dimensions);
		EXPECT_EQ(c.size, label->getContentSize()) << c.text;
		EXPECT_EQ(c.lines, label->getLineCount()) << c.text;
		EXPECT_EQ(c.size, measure(c.text, label->getDefinition())) << c.text;
	}
}

struct Cutter : View { // writes what it makes of a text with the same setter
	using View::View;
	bool onSetString(const std::string &text) override
	{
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

TEST_F(LabelTest, ViewsTakeTheTextOverOneAfterTheOther)
{
	auto label = fixed("");
	label->as<Cutter>();
	label->as<Shouter>();
	label->setString("abcdef");
	EXPECT_EQ("abc!", label->getString());
	label->__setString("xyz1");
	EXPECT_EQ("xyz!", label->getString());
}

} // namespace
