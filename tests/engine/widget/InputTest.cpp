/*
 * Plays a person at sliders, boxes, fields and bars, by touches and keys that go through the
 * director, and checks values, shown texts and the events that are told. A field has to be tapped
 * before it gets keys. Most listeners add a letter or a number per event, so one comparison shows
 * both which events came and in what order. Changes made by code have to stay silent, unlike those
 * of the player.
 */
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/PageView.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/Slider.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct InputTest : testing::Test {
	~InputTest() override
	{
		// The scene goes with the director, and by then the references in the test are gone too.
		// So no engine object may be left here.
		director.reset();
		EXPECT_EQ(Object::living(), 0);
	}
	std::unique_ptr<Director> director = std::make_unique<Director>();
	Node &scene = director->scene();

	template <class T> Ref<T> add(Ref<T> widget, Point at)
	{
		widget->setPosition(at);
		scene.addChild(widget);
		return widget;
	}
	void touch(TouchPhase phase, Point at) { director->touches().touch(0, phase, at); }
	void tap(Point at)
	{
		touch(TouchPhase::began, at);
		touch(TouchPhase::ended, at);
	}
	void type(const std::string &text) // as a window tells it: the key, its text, and that it is let go
	{
		for (char c : text) {
			press(std::tolower(c));
			// The text comes as an event of its own between key down and key up. The key itself is
			// in lower case, and the text keeps the case that was typed.
			director->touches().key({.text = std::string(1, c)});
			director->touches().key({.code = std::tolower(c), .pressed = false});
		}
	}
	void press(int code) { director->touches().key({.code = code}); }
	void draft(const std::string &letters) { director->touches().key({.draft = letters}); } // of an input method
};

} // namespace

TEST_F(InputTest, OnlyThePlayersChangesAreTold)
{
	auto slider = add(make<Slider>(), {200, 200});
	slider->setContentSize(200, 40);
	std::vector<int> seen;
	slider->addSliderEventListener([&](Slider &s, SliderEvent) { seen.push_back(s.getPercent()); });
	auto box = add(make<CheckBox>(), {200, 400});
	box->setContentSize(40, 40);
	int ticks = 0;
	// Switching on counts 1 and off 100, so the sum tells both apart: 101 is once off and once on.
	box->addEventListener([&](CheckBox &, bool on) { ticks += on ? 1 : 100; });
	auto edit = add(make<EditBox>(), {200, 600});
	std::string heard;
	edit->addEditBoxEventListener([&](EditBox &e, EditBoxEvent event) {
		heard += "bcer"[static_cast<int>(event)];
		if (event == EditBoxEvent::changed)
			e.setString(e.getString() + "!");
	});
	for (int i = 0; i < 5; i++) { // as screens do it every frame
		slider->setPercent(i);
		slider->setFraction(0.123456);
		box->setSelected(true);
		edit->setString(std::to_string(i));
		director->frame(0.1);
	}
	// All the counts are added up, and a single event of any of the three would show.
	EXPECT_EQ(seen.size() + static_cast<size_t>(ticks) + heard.size(), 0u);
	EXPECT_NEAR(slider->getFraction(), 0.123456, 1e-12);

	tap({100 + 50, 200});
	touch(TouchPhase::began, {150, 200});
	touch(TouchPhase::moved, {150, 200});
	touch(TouchPhase::moved, {900, 300}); // far beyond the end, and off the bar
	touch(TouchPhase::ended, {900, 300});
	// The bar reaches from 100 to 300, so 150 is 25 percent. Pressing there again changes nothing
	// and isn't told, and the finger far outside is held at 100.
	EXPECT_EQ(seen, (std::vector<int>{25, 100}));
	tap({200, 400});
	tap({200, 400}); // of a double-click, which ticks it once
	EXPECT_EQ(ticks, 100);
	// The second tap was taken for part of a double-click. After this pause a tap counts again.
	director->frame(0.4);
	tap({200, 400});
	EXPECT_EQ(ticks, 101);
	tap({200, 600});
	type("ab");
	press(KeyEvent::enter);
	// The listener adds its "!" after each letter, and the caret stays behind it: "4a" becomes
	// "4a!", then "4a!b" becomes "4a!b!".
	EXPECT_EQ(edit->getString(), "4a!b!");
	// Enter is told first and the end of editing after it. The field has then given up the keys,
	// so what is typed next is lost.
	EXPECT_EQ(heard, "bccre");
	type("lost");
	EXPECT_EQ(edit->getString(), "4a!b!");
}

TEST_F(InputTest, ASliderInAListIsNotScrolledAway)
{
	auto list = add(make<ScrollView>(Size{300, 400}, ScrollView::both), {0, 0});
	list->setInnerContainerSize({900, 900});
	auto slider = make<Slider>();
	slider->setContentSize(200, 40);
	slider->setPosition(150, 600);
	list->addChild(slider);
	// The slider begins at 50 and is 200 wide, so the last step at 246 stands for 98 percent. Such
	// a way would be long enough to drag the list.
	for (double x = 50; x < 250; x += 4)
		touch(x == 50 ? TouchPhase::began : TouchPhase::moved, {x, 100});
	EXPECT_FALSE(list->isDragging());
	EXPECT_GT(slider->getPercent(), 90);
	touch(TouchPhase::ended, {250, 100});
}

TEST_F(InputTest, FieldsTakeWhatTheirModeAllows)
{
	auto field = add(make<TextField>(), {200, 600}), other = add(make<TextField>(), {200, 500});
	std::string heard;
	// The event is the index into the string: "[" and "]" are the keyboard's opening and closing,
	// "+" is something typed.
	field->addTextFieldEventListener([&](TextField &, TextFieldEvent event) { heard += "[]+-"[static_cast<int>(event)]; });
	struct {
		TextField::Mode mode;
		int most;
		const char *typed, *text;
	} cases[] = {{TextField::Mode::any, 4, "hello", "hell"},
				 {TextField::Mode::numeric, 100, "-1a2-.5", "-12.5"},
				 {TextField::Mode::sentences, 100, "yes. no", "Yes. No"}};
	for (auto &c : cases) {
		field->setMaxLength(c.most);
		field->setInputMode(c.mode);
		field->setString("");
		tap({200, 600});
		type(c.typed);
		EXPECT_EQ(field->getString(), c.text);
	}
	field->setInputMode(TextField::Mode::name);
	field->setString("Odela");
	tap({200, 600});
	tap({100, 500}); // the other one has it now
	tap({200, 600});
	type("Al");
	EXPECT_EQ(field->getString(), "Al") << "the old one is gone with the first letter";
	tap({280, 600});
	type("do");
	EXPECT_EQ(field->getString(), "Aldo") << "he has begun, and only wants to go on elsewhere";
	field->setInputMode(TextField::Mode::sentences);
	field->setString("Yes. No");
	heard.clear();
	press(KeyEvent::home);
	press(KeyEvent::remove);
	press(KeyEvent::right);
	press(KeyEvent::backspace);
	// From the start, remove takes the "Y". After one step to the right, backspace takes the "e"
	// before the caret.
	EXPECT_EQ(field->getString(), "s. No");
	director->touches().key({.code = 'a', .control = true}); // all of it, for the next key
	type("Maybe");
	EXPECT_EQ(field->getString(), "Maybe");
	director->touches().key({.code = 'a', .control = true});
	press(KeyEvent::end); // only the caret moves
	type("!");
	EXPECT_EQ(field->getString(), "Maybe!");
	director->touches().key({.code = 'x', .control = true}); // nothing is chosen
	EXPECT_EQ(field->getString(), "Maybe!");
	director->touches().key({.code = 'a', .control = true});
	director->touches().key({.code = 'x', .control = true});
	EXPECT_EQ(field->getString(), "");
	heard = "--";
	tap({200, 500});
	EXPECT_EQ(heard, "--]");
	EXPECT_TRUE(other->isKeyboardOpen());
	other->removeFromParent();
	director->frame(0.1);
	// The field was removed while it had the keys, and a frame later nobody has them.
	EXPECT_EQ(director->touches().keysNode(), nullptr);

	// right is back where one writes to the left
	field->setString("مرحبا");
	tap({200, 600});
	press(KeyEvent::home);
	press(KeyEvent::left);
	press(KeyEvent::left);
	press(KeyEvent::right);
	press(KeyEvent::backspace);
	// To the left is forward in this text. From the start the caret goes two letters on and one
	// back, so it stands behind the first letter, which backspace takes.
	EXPECT_EQ(field->getString(), "رحبا");
	field->closeKeyboard();

	field->setInputMode(TextField::Mode::numeric); // a number is mostly written anew
	field->setString("10");
	tap({200, 600});
	tap({200, 600});
	heard.clear();
	type("x5");
	EXPECT_EQ(field->getString(), "5");
	// The refused "x" tells nothing, and neither does the loss of the old number: one event for
	// the new digit is all.
	EXPECT_EQ(heard, "+") << "who listens puts a number into an empty field";
	director->frame(1);
	tap({200, 600});
	type("3");
	EXPECT_EQ(field->getString(), "3") << "53 would be dear";
	field->closeKeyboard();

	field->setString("päss");
	field->setPassword(true);
	// One dot for each letter, not for each byte: the "ä" has two. The numeric mode is still on,
	// so it limits what is typed and not what is set.
	EXPECT_EQ(field->getLabel()->getString(), "••••");
	EXPECT_EQ(field->getString(), "päss");
}

TEST_F(InputTest, ADraftIsShownWhereItWillBeTypedAndIsNoPartOfTheText)
{
	auto field = add(make<TextField>(), {200, 600});
	field->setPlaceHolder("your name");
	field->setMaxLength(6);
	std::string heard;
	field->addTextFieldEventListener([&](TextField &, TextFieldEvent event) { heard += "[]+-"[static_cast<int>(event)]; });
	auto shown = [&] { return field->getLabel()->getString(); };
	tap({200, 600});
	draft("ni'hao");
	EXPECT_EQ(shown(), "ni'hao");
	EXPECT_FALSE(field->getHint()->isVisible());
	draft("");
	EXPECT_TRUE(field->getHint()->isVisible());

	field->setString("abcd");
	press(KeyEvent::home);
	press(KeyEvent::right);
	draft("ni'hao");
	// The draft stands at the caret, behind the "a". With it ten letters are shown though six are
	// allowed, as a draft doesn't count towards the length.
	EXPECT_EQ(shown(), "ani'haobcd");
	EXPECT_EQ(field->getString(), "abcd");
	// Only the opening was told. A draft is no change of the text, and the clone below doesn't
	// show it either.
	EXPECT_EQ(heard, "[");
	EXPECT_EQ(static_cast<TextField &>(*field->clone()).getLabel()->getString(), "abcd");
	director->touches().key({.text = "你"}); // what has been typed and what is left come in either order
	draft("hao");
	EXPECT_EQ(shown(), "a你haobcd");
	draft("");
	// Here the draft is emptied before the typed sign comes, the other way round than above, and
	// the result has to be the same.
	director->touches().key({.text = "好"});
	EXPECT_EQ(shown(), "a你好bcd");

	draft("ma");
	tap({295, 600}); // behind all that is shown
	EXPECT_EQ(shown(), "a你好bcdma");
	for (int i = 0; i < 3; i++)
		press(KeyEvent::right);
	press(KeyEvent::backspace);
	// The tap put the caret at the end, where further steps to the right do nothing. Backspace
	// takes the "d" of the text and no letter of the draft.
	EXPECT_EQ(field->getString(), "a你好bc");

	director->touches().key({.code = 'a', .control = true});
	EXPECT_EQ(shown(), "ma") << "it will replace what is chosen";
	// Without the draft the chosen text is seen again, so it was hidden and not deleted.
	draft("");
	EXPECT_EQ(shown(), "a你好bc");
	draft("ma");
	tap({295, 600});
	EXPECT_EQ(shown(), "maa你好bc") << "a tap beside what is chosen gives it back";
	field->setPassword(true);
	// Two dots for the draft and five for the text. Closing the keyboard drops the draft, and five
	// are left.
	EXPECT_EQ(shown(), "•••••••");
	field->closeKeyboard();
	EXPECT_EQ(shown(), "•••••");
}

TEST_F(InputTest, BarsKeepRealPercentsWithinTheirEnds)
{
	auto bar = add(make<ProgressBar>(), {200, 200});
	for (auto [set, kept] :
		 {std::pair(33.3, 33.3), std::pair(-5.0, 0.0), std::pair(250.0, 100.0), std::pair(std::nan(""), 0.0)}) {
		bar->setPercent(set);
		EXPECT_EQ(bar->getPercent(), kept);
	}
	bar->setPercent(60);
	Ref<Node> copy = bar->clone();
	EXPECT_EQ(dynamic_cast<ProgressBar &>(*copy).getPercent(), 60);
}
