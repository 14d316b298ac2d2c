/*
 * Presses buttons through the director's touches, as fingers would, and checks what they tell and
 * how they look meanwhile. Listeners write into one string, heard, where "+", "~" and "-" stand
 * for a press that begins, moves and ends, "x" for one that is called off, and "!" for a click.
 * Time passes only when a test runs frames, which long presses, pauses between clicks and the
 * press look depend on. When a test is over, no engine object may be left.
 */
#include "engine/widget/Button.h"

#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/ListView.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct ButtonTest : testing::Test {
	~ButtonTest() override
	{
		// The fixture's own references go first and the director with its scene after them. What
		// is still living then is held by something that should have let go.
		for (auto *ref : {&a, &b})
			*ref = nullptr;
		director.reset();
		EXPECT_EQ(Object::living(), 0);
	}
	// The order of the members matters: scene is taken from the director, and a and b are added to
	// the scene while they are made and write to clicks and heard.
	std::unique_ptr<Director> director = std::make_unique<Director>();
	Node &scene = director->scene();
	int clicks = 0;
	std::string heard;
	Ref<Button> a = button({100, 100}), b = button({300, 100});

	Ref<Button> button(Point at, Node *parent = nullptr)
	{
		auto made = make<Button>();
		made->setContentSize(100, 50);
		made->setPosition(at);
		made->setClickCallback([this] {
			clicks++;
			heard += "!";
		});
		// The phase is the index into the string, so the letters have to stand in the order of
		// TouchPhase.
		made->addTouchEventListener([this](Widget &, TouchPhase phase) { heard += "+~-x"[static_cast<int>(phase)]; });
		(parent ? *parent : scene).addChild(made);
		return made;
	}
	void touch(TouchPhase phase, Point at, int finger = 0) { director->touches().touch(finger, phase, at); }
	// Returns how many clicks this one press made. A move is sent only if the finger ends
	// elsewhere, so a tap is heard as "+-!" without a "~".
	int press(Point from, Point to)
	{
		int before = clicks;
		touch(TouchPhase::began, from);
		if (from != to)
			touch(TouchPhase::moved, to);
		touch(TouchPhase::ended, to);
		director->frame(0.1);
		return clicks - before;
	}
	int tap(Point at) { return press(at, at); }
	void pass(double seconds)
	{
		// Rounded, since a product such as 0.35 * 60 may come out just below 21 and would lose a
		// frame if it were cut off.
		for (int i = 0; i < std::lround(seconds * 60); i++)
			director->frame(1 / 60.0);
	}
};

} // namespace

TEST_F(ButtonTest, APressIsEndedAndThenClicked)
{
	tap({100, 100});
	EXPECT_EQ(heard, "+-!");
	heard.clear();
	press({100, 100}, {100, 300}); // lifted elsewhere
	EXPECT_EQ(heard, "+~x");
	press({100, 100}, {140, 100}); // moved, but still on it
	a->setMovableClickDisabled(true);
	// With this setting a press may wander 16 points and still click. At 17 it doesn't, though the
	// finger is still on the button.
	EXPECT_EQ(press({100, 100}, {116, 100}), 1);
	EXPECT_EQ(press({100, 100}, {117, 100}), 0);

	// hidden while it is pressed, and used again: the press still ends, once
	heard.clear();
	touch(TouchPhase::began, {100, 100});
	a->setVisible(false);
	touch(TouchPhase::began, {100, 100}, 1); // what is hidden takes none
	a->setVisible(true);
	touch(TouchPhase::began, {100, 100}, 2); // a second finger on it is ignored
	a->setVisible(false);
	// Fingers 1 and 2 were turned away, so lifting them tells nothing. The press of finger 0 ends
	// with one "x" and without a click, as the button is hidden.
	for (int finger : {2, 0, 1})
		touch(TouchPhase::ended, {100, 100}, finger);
	EXPECT_EQ(heard, "+x");
}

TEST_F(ButtonTest, TheAppMayForbidClicks)
{
	auto &hooks = director->touches().buttons;
	std::string cues;
	bool down = true;
	hooks.isLinkDown = [&] { return down; };
	hooks.playSound = [&](const ButtonSound &sound) { cues += sound.cue + ";"; };
	EXPECT_EQ(tap({100, 100}), 0);
	// The button no longer cares about the link and clicks although it is down. A ban, set next,
	// holds for it all the same.
	a->setCheckReconnect(false);
	EXPECT_EQ(tap({100, 100}), 1);
	hooks.clicksBanned = true;
	EXPECT_EQ(tap({100, 100}), 0);
	hooks.clicksBanned = down = false;
	b->setClickCallback([this] { clicks++; }, "sound_tab");
	EXPECT_EQ(tap({300, 100}), 1);
	// Two cues for four taps: those that were refused made no sound. A button without a cue of its
	// own plays the common one.
	EXPECT_EQ(cues, "sound_common_button;sound_tab;");
	b->setClickCallback([this] { clicks++; }, 0.5);
	// The number is the pause between clicks in seconds. A tap runs one frame of 0.1, so the
	// second one comes too early and is dropped.
	EXPECT_EQ(tap({300, 100}) + tap({300, 100}), 1);
	pass(0.5);
	EXPECT_EQ(tap({300, 100}), 1);

	// known to what is decided by the next frame's actions, and gone after it
	bool seen = false;
	touch(TouchPhase::began, {300, 100});
	// The mark is read by an action in the middle of the frame, because it is gone when frame()
	// returns.
	scene.run(call([&] { seen = hooks.pressed; }));
	director->frame(0.1);
	EXPECT_TRUE(seen);
	EXPECT_FALSE(hooks.pressed);
}

TEST_F(ButtonTest, OneButtonOfAGroupActsAtATime)
{
	auto group = ButtonGroup::create();
	scene.addChild(group);
	a->setButtonGroup(group);
	b->setButtonGroup(group);
	touch(TouchPhase::began, {100, 100});
	touch(TouchPhase::began, {300, 100}, 1);
	touch(TouchPhase::ended, {300, 100}, 1);
	touch(TouchPhase::ended, {100, 100});
	// The second button is touched while the first is held, and nothing of that is heard, not even
	// its beginning.
	EXPECT_EQ(heard, "+-!");
	pass(0.1);
	EXPECT_EQ(tap({300, 100}), 1);
}

TEST_F(ButtonTest, InAListTapsClickAndDragsDoNot)
{
	a->removeFromParent();
	b->removeFromParent();
	auto list = make<ListView>(Size{400, 200});
	scene.addChild(list);
	for (int i = 0; i < 10; i++)
		button({}, list.get())->setCheckScroll(list);
	// As with a button that may not be moved, 16 points still count as a tap and 17 as a drag.
	EXPECT_EQ(press({200, 170}, {200, 186}), 1);
	EXPECT_EQ(press({200, 170}, {200, 187}), 0);
	list->jumpToPercentVertical(5); // 15 points: the fifth item is seen by its upper part
	// Ten items of 50 in a list of 200 leave 300 to scroll, and 5 percent of that is 15. The fifth
	// item then reaches from -35 to 15, so a finger lifted at -5 is still on the button, but
	// outside the list that shows it.
	EXPECT_EQ(press({200, 5}, {200, -5}), 0);
}

TEST_F(ButtonTest, AHeldButtonTellsOfTheLongPressAndDoesNotClick)
{
	std::string held;
	a->setLongPressCallback([&](Button &, TouchPhase phase) { held += "+~-x"[static_cast<int>(phase)]; });
	EXPECT_EQ(tap({100, 100}), 1);
	touch(TouchPhase::began, {100, 100});
	pass(0.35);
	EXPECT_EQ(held, "");
	pass(0.1);
	// The long press is told somewhere between 0.35 and 0.45 seconds, while the finger is still
	// down. Its end is told as well, but the click of that press is left out.
	EXPECT_EQ(held, "+");
	touch(TouchPhase::ended, {100, 100});
	EXPECT_EQ(held, "+-");
	EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonTest, ThePressLookAlwaysComesBack)
{
	a->setAnchorPoint({0, 0});
	a->setPosition(50, 75);
	a->setScale(2, 1);
	for (int i = 0; i < 5; i++) { // faster than it can return
		touch(TouchPhase::began, {100, 100});
		pass(0.05);
		EXPECT_LT(a->getScaleX(), 2);
		// Scaled by 2 the button covers 50 to 250 and 75 to 125, with its middle at 150, 100. It
		// shrinks around that middle although its anchor is in the corner, so its position has to
		// change along with the scale.
		Point middle = a->toWorld({50, 25});
		EXPECT_NEAR(middle.x, 150, 1e-9);
		EXPECT_NEAR(middle.y, 100, 1e-9);
		touch(TouchPhase::ended, {100, 100});
		// Cuts the way back short. If the next press took the scale it finds as the true one, the
		// button would get smaller with each round.
		a->stopAllActions();
	}
	a->run(scaleTo(0.1, 3, 3)); // what is asked for meanwhile counts
	pass(1);
	EXPECT_EQ(a->getScaleX(), 3);
	EXPECT_NEAR(a->getPositionX(), 50, 1e-9);
	touch(TouchPhase::began, {100, 100});
	pass(0.05);
	a->removeFromParent(false);
	// No frame runs after the removal, so the scale has to be back at once.
	EXPECT_EQ(a->getScaleX(), 3);
}

TEST_F(ButtonTest, ACardGivesWayForItsButtonAndStillTakesTheTap)
{
	auto card = make<Node>();
	card->setAnchorPoint({0.5, 0.5});
	card->setContentSize(100, 50);
	card->setPosition(500, 100);
	scene.addChild(card);
	auto over = button({50, 25}, card.get());
	over->enableClickAction(false); // as layouts have it, since it isn't seen
	over->setActionTarget(card);
	Point atItsRim{451, 100};
	touch(TouchPhase::began, atItsRim);
	pass(0.1);
	// The button has no press look of its own, yet its target shrinks. At 0.94 the card reaches
	// from 453 to 547, so the finger at 451 is no longer above it, and the click has to come
	// nevertheless.
	EXPECT_NEAR(card->getScaleX(), 0.94, 1e-9);
	touch(TouchPhase::ended, atItsRim);
	EXPECT_EQ(clicks, 1);
	pass(1);
	touch(TouchPhase::began, atItsRim);
	pass(0.1);
	// This is at 439, which is 11 points outside the unshrunk card and still counts as a click.
	touch(TouchPhase::ended, atItsRim - Point{12, 0}); // the thumb has slid off it
	EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonTest, EveryCallbackMayEndItsButton)
{
	// Each round ends the button in another callback: when the press begins, when it ends, in the
	// touch event for its end, and in the click.
	for (int which = 0; which < 4; which++) {
		auto one = button({500, 100});
		auto end = [&, i = which](int mine) {
			if (i == mine)
				one->removeFromParent(), one->dispose();
		};
		one->addTouchEventListener([end](Widget &, TouchPhase phase) { end(phase == TouchPhase::began ? 0 : 1); });
		one->setTouchEvent([end](Button &, TouchPhase phase) { end(phase == TouchPhase::ended ? 2 : -1); });
		one->setClickCallback([end, this] {
			clicks++;
			end(3);
		});
		tap({500, 100});
		// Nobody has cleared this reference: it turns empty because its object was disposed of.
		EXPECT_FALSE(one);
		// Only the last round gets as far as the click. In the others the button is gone before
		// it.
		EXPECT_EQ(clicks, which == 3);
	}
}

TEST_F(ButtonTest, CopiesLookAlikeAndDoNothing)
{
	a->setTitleText("Buy");
	a->setVisible(false);
	Ref<Node> copy = a->clone();
	auto *button = dynamic_cast<Button *>(copy.get());
	ASSERT_TRUE(button);
	EXPECT_FALSE(copy->isVisible());
	EXPECT_EQ(button->getTitleText(), "Buy");
	EXPECT_EQ(copy->getContentSize(), a->getContentSize());
	copy->setVisible(true);
	scene.addChild(copy);
	// The original is still hidden and can't take the tap, and the copy has its looks but not its
	// callback.
	EXPECT_EQ(tap({100, 100}), 0);

	// a hidden row that lists are made of: its copies are as it stands, and begin anew
	auto row = make<Widget>();
	row->setVisible(false);
	scene.addChild(row, 3, "row");
	auto name = make<Label>("Mira", 30);
	name->enableOutline({255, 0, 0}, 2);
	row->addChild(name, 0, "labName");
	name->run(forever(moveBy(1, {10, 0})));
	name->schedule([this](double) { clicks += 100; });
	director->frame(1);
	// What is scheduled runs though the row is hidden. The count is set back here, so that it
	// shows below whether a copy is scheduled too.
	EXPECT_EQ(std::exchange(clicks, 0), 100);
	Ref<Node> second = row->clone();
	EXPECT_FALSE(second->isVisible());
	EXPECT_EQ(second->getName(), "row");
	auto label = second->find<Label>("labName");
	ASSERT_TRUE(label);
	EXPECT_EQ(label->getString(), "Mira");
	EXPECT_EQ(label->getDefinition(), name->getDefinition());
	EXPECT_EQ(label->getContentSize(), name->getContentSize());
	// Taken out, the original can't add its own 100 to the count in the next frame.
	row->removeFromParent();
	scene.addChild(second);
	director->frame(1);
	// The label was copied at 10, where the first frame had moved it. It would be at 20 now if the
	// endless movement had been copied as well.
	EXPECT_EQ(label->getPosition(), Point(10, 0));
	EXPECT_EQ(clicks, 0);
}
