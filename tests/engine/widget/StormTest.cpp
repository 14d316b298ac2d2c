/*
 * Throws random touches, keys, wheel turns and frames at a tree of widgets whose listeners remove,
 * dispose, resize, hide or scroll whatever they get hold of, often while a call to that very
 * widget is still running. All choices come from one seeded generator. What must hold is that each
 * widget hears presses and their ends in pairs, and that no object outlives the storm. New widgets
 * replace the dead ones at every step, so the screen stays crowded.
 */
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/PageView.h"
#include "engine/widget/Slider.h"

#include <gtest/gtest.h>

#include <random>

using namespace engine;

namespace {

// Fingers, keys and frames on a screen whose widgets, whenever they are called, do something rash to
// themselves and to each other.
struct Storm {
	explicit Storm(unsigned seed) : random(seed) {}

	std::mt19937 random;
	Director director;
	// Declared after the director, so these references are dropped before the director goes.
	NodeList all;
	// Keyed by identity and not by pointer, so that a count belongs to one widget even after it is
	// gone.
	std::unordered_map<uint64_t, int> down; // begun and not ended presses
	int presses = 0;

	// From 0 to count - 1; count must be above zero.
	int pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
	// May give a node that was disposed of during this step, since the list is only cleared when a
	// step begins.
	Ref<Node> any() { return all[static_cast<size_t>(pick(static_cast<int>(all.size())))]; }

	void add()
	{
		Ref<Widget> made;
		switch (pick(8)) {
		case 0: made = make<ListView>(); break;
		case 1: made = make<PageView>(); break;
		case 2: made = make<ScrollView>(Size{300, 300}, ScrollView::both); break;
		case 3: made = make<Slider>(); break;
		case 4: made = make<CheckBox>(); break;
		case 5: made = make<EditBox>(); break;
		// Two of the eight numbers end here, so buttons are twice as frequent as each other kind.
		default: made = make<Button>(); break;
		}
		made->setContentSize(50 + pick(300), 50 + pick(300));
		made->setPosition(pick(600), pick(900));
		made->setTouchEnabled(true);
		// One in three lets the touch through, so that one finger can press several widgets.
		made->setSwallowTouches(pick(3) > 0);
		made->addTouchEventListener([this](Widget &widget, TouchPhase phase) {
			int &count = down[widget.identity()];
			count += phase == TouchPhase::began ? 1 : phase == TouchPhase::moved ? 0 : -1;
			// 2 would be a second press without an end between them, -1 an end without a press.
			EXPECT_TRUE(count == 0 || count == 1) << widget.kind();
			presses += phase == TouchPhase::began;
			doSomething(widget);
		});
		if (auto button = dynamic_cast<Button *>(made.get())) {
			button->setClickCallback([this, button] { doSomething(*button); });
			button->setLongPressCallback([this](Button &b, TouchPhase) { doSomething(b); });
		}
		if (auto view = dynamic_cast<ScrollView *>(made.get())) {
			// Widgets begin at most 349 points wide and high, so there is something to scroll in
			// both directions.
			view->setInnerContainerSize({800, 800});
			view->setBounceEnabled(pick(2));
			view->addScrollEventListener([this](ScrollView &v, ScrollEvent) { doSomething(v); });
		}
		if (auto pages = dynamic_cast<PageView *>(made.get()))
			pages->addPageEventListener([this](PageView &v, PageEvent) { doSomething(v); });
		if (auto edit = dynamic_cast<EditBox *>(made.get()))
			edit->addEditBoxEventListener([this](EditBox &e, EditBoxEvent) { doSomething(e); });
		Ref<Node> parent = any();
		// The chosen parent may be dead, cut off from the scene or already hold 13 children; the
		// scene takes the new widget then, so that fingers can reach it.
		if (!parent || !parent->isInside(director.scene()) || parent->getChildren().size() > 12)
			parent = Ref<Node>(&director.scene());
		parent->addChild(made);
		all.push_back(made);
	}

	int depth = 0;
	void doSomething(Node &self)
	{
		// What is done here can call listeners, which come back here. The depth allows four calls
		// inside each other, and one chance in six keeps most calls harmless.
		if (depth > 3 || pick(6) > 0)
			return;
		depth++;
		Ref<Node> node = pick(2) ? Ref<Node>(&self) : any();
		// The scene is spared, for the director lives with it. Everything else in the list was
		// made as a Widget, on which the cast in case 4 relies.
		if (node != &director.scene())
			switch (pick(9)) {
			case 0: node->removeFromParent(); break;
			case 1: node->dispose(); break;
			case 2: node->setVisible(pick(2)); break;
			case 3: node->removeFromParent(false); break;
			case 4: static_cast<Widget &>(*node).setTouchEnabled(pick(2)); break;
			case 5: node->setContentSize(pick(400), pick(400)); break;
			// Strikes later, within a frame and not within the listener that started it.
			case 6: node->run(sequence({scaleTo(0.1, 1), removeSelf()})); break;
			case 7:
				if (auto view = dynamic_cast<ScrollView *>(node.get()))
					pick(2) ? view->scrollToPercentVertical(pick(100), 0.2) : view->jumpToBottom();
				else if (auto edit = dynamic_cast<EditBox *>(node.get()))
					pick(2) ? edit->openKeyboard() : edit->closeKeyboard();
				break;
			default: director.touches().cancelAll();
			}
		depth--;
	}

	void run(int steps)
	{
		all.push_back(Ref<Node>(&director.scene()));
		for (int i = 0; i < steps; i++) {
			std::erase_if(all, [](auto &node) { return !node; });
			if (Ref<Node> old = any(); i % 20 == 0 && old != &director.scene())
				old->dispose(); // else there are ever more that are hidden or switched off
			// The scene counts as one of the 30, so there are at least 29 widgets.
			while (all.size() < 30)
				add();
			int finger = pick(3);
			Point at{double(pick(640)), double(pick(1000))};
			switch (pick(8)) {
			case 0:
			case 1: director.touches().touch(finger, TouchPhase::began, at); break;
			case 2: director.touches().touch(finger, TouchPhase::ended, at); break;
			case 3: director.touches().key({.text = "x"}); break;
			case 4: director.touches().wheel(at, {0, 1}); break;
			case 5: director.frame(0.05); break;
			default: director.touches().touch(finger, TouchPhase::moved, at);
			}
		}
		// Above the limit in doSomething, so the listeners go on counting but change nothing.
		// Lifting all three fingers must then bring every living widget's count back to 0.
		depth = 100; // quiet now
		for (int finger = 0; finger < 3; finger++)
			director.touches().touch(finger, TouchPhase::ended, {});
		for (auto &node : all)
			if (node) {
				EXPECT_EQ(down[node->identity()], 0) << node->kind();
			}
	}
};

} // namespace

TEST(StormTest, WidgetsLiveThroughWhateverTheirListenersDo)
{
	for (unsigned seed = 1; seed <= 20; seed++) {
		{
			// The inner block ends the storm with its director and references before the living
			// objects are counted.
			Storm storm(seed);
			storm.run(3000);
			// Shows that the fingers did reach widgets; a storm that pressed nothing would prove
			// nothing.
			EXPECT_GT(storm.presses, 50);
		}
		EXPECT_EQ(Object::living(), 0);
		if (testing::Test::HasFailure()) {
			ADD_FAILURE() << "with seed " << seed;
			break;
		}
	}
}
