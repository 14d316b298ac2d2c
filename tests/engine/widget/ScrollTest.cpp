/*
 * Drives scroll, list and page views through a real Director, with fingers and time both
 * simulated. A test adds a view to the scene, feeds touch phases to the dispatcher and lets frames
 * pass, then compares container positions and the events that listeners noted. Y grows upwards, so
 * a container 1000 high in a view of 400 shows its top at y = -600 and its bottom at 0. Time moves
 * only through the frames that a test asks for, so moves without frames between them would have no
 * speed.
 */
#include "engine/node/Director.h"
#include "engine/widget/PageView.h"
#include "engine/widget/tapping.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct ScrollTest : testing::Test {
	// The director goes first, because its scene still holds the views. Only after that can the
	// count of living objects be zero, and whatever remains is a leak.
	~ScrollTest() override
	{
		director.reset();
		EXPECT_EQ(Object::living(), 0);
	}
	std::unique_ptr<Director> director = std::make_unique<Director>();
	// Must stay declared below director, from which it is initialised.
	Node &scene = director->scene();

	template <class T> Ref<T> add(Ref<T> view)
	{
		scene.addChild(view);
		return view;
	}
	void touch(TouchPhase phase, Point at, int finger = 0) { director->touches().touch(finger, phase, at); }
	// A finger that goes there evenly, a move a frame; it stays down.
	void draw(Point from, Point to, int moves = 10, double frame = 1 / 60.0)
	{
		touch(TouchPhase::began, from);
		// The frame comes before the move, so that each step takes time and the drag has a speed:
		// 100 points in 6 moves of 1/60 s are 1000 points a second.
		for (int i = 1; i <= moves; i++) {
			director->frame(frame);
			touch(TouchPhase::moved, from + (to - from) * (double(i) / moves));
		}
	}
	double pass(double seconds, double frame = 1 / 60.0)
	{
		// Rounded to whole frames: 0.25 s at 1/60 are 15 frames.
		for (int i = 0; i < std::lround(seconds / frame); i++)
			director->frame(frame);
		return seconds;
	}
};

} // namespace

TEST_F(ScrollTest, JumpsAreThereInTheCallAndTellOfIt)
{
	auto view = add(make<ScrollView>(Size{300, 400}));
	std::vector<double> seen;
	view->addScrollEventListener([&](ScrollView &v, ScrollEvent event) {
		if (event == ScrollEvent::containerMoved)
			seen.push_back(v.getInnerContainerPosition().y);
	});
	view->setInnerContainerSize({100, 1000});
	// The width of 100 is raised to the view's 300, as a container is never smaller than its view.
	EXPECT_EQ(view->getInnerContainerSize(), (Size{300, 1000}));
	view->jumpToPercentVertical(100);
	view->jumpToPercentVertical(0);
	view->jumpToPercentVertical(0);
	view->jumpToPercentVertical(25);
	view->getInnerContainer()->setPosition(0, -100); // by code or by an action
	// The first -600 comes from the new size, which keeps the top in sight. The second jump to 0
	// percent moves nothing and is told all the same. 25 percent of the 600 hidden points gives
	// -600 + 150 = -450.
	EXPECT_EQ(seen, (std::vector<double>{-600, 0, -600, -600, -450, -100}));
	// At y = -100 the top edge lies at 900, which is 500 above the view's 400. With a height of
	// 1200 the same edge needs y = -300.
	view->setInnerContainerSize({300, 1200}); // 500 were hidden above, and still are
	EXPECT_EQ(view->getInnerContainerPosition().y, -300);
	view->setInnerContainerSize({300, 100});
	EXPECT_EQ(view->getInnerContainerSize().height, 400);
	EXPECT_EQ(view->getInnerContainerPosition().y, 0);
}

TEST_F(ScrollTest, ADragTakesTheTouchFromTheWidgetUnderTheFinger)
{
	auto list = add(make<ListView>(Size{300, 400}));
	std::string heard;
	for (int i = 0; i < 10; i++) {
		auto item = make<Widget>();
		item->setContentSize(300, 100);
		item->setTouchEnabled(true);
		// The letters stand in the order of the phases: began, moved, ended, cancelled.
		item->addTouchEventListener([&](Widget &, TouchPhase phase) { heard += "+~-x"[static_cast<int>(phase)]; });
		list->addChild(item);
	}
	EXPECT_EQ(list->getInnerContainerSize().height, 1000);
	// The first item lies at the top, so its lower edge is at 1000 - 100.
	EXPECT_EQ(list->getItem(0)->getPositionY(), 900);

	draw({150, 250}, {150, 250 + tapReach}, 1); // still a tap
	touch(TouchPhase::ended, {150, 250 + tapReach});
	EXPECT_EQ(heard, "+~-");
	heard.clear();
	draw({150, 200}, {150, 320});
	// Once the list takes over, the item hears one cancel and nothing of the remaining moves.
	EXPECT_EQ(heard, "+~~x");
	EXPECT_TRUE(list->isDragging());
	// The ten moves are 12 points each, and the container may lag behind the finger by one of
	// them.
	EXPECT_NEAR(list->getInnerContainerPosition().y, -600 + 120, 12.1);
	pass(0.2); // the finger rests: no coasting
	double at = list->getInnerContainerPosition().y;
	touch(TouchPhase::ended, {150, 320});
	pass(0.5);
	EXPECT_EQ(list->getInnerContainerPosition().y, at);
	heard.clear();
	draw({150, 200}, {300, 200}); // across the list: the item keeps it
	// Lifted at 290, inside the item's width of 300, so that the item hears an end.
	touch(TouchPhase::ended, {290, 200});
	EXPECT_EQ(heard.front(), '+');
	EXPECT_EQ(heard.back(), '-');
	touch(TouchPhase::began, {150, 450}); // an item is there, but clipped away
	EXPECT_EQ(heard.back(), '-');
}

TEST_F(ScrollTest, AListMayGrowUnderTheFinger)
{
	auto list = add(make<ListView>(Size{300, 400}));
	for (int i = 0; i < 10; i++) {
		auto item = make<Node>();
		item->setContentSize(300, 100);
		list->addChild(item);
	}
	list->jumpToPercentVertical(50);
	draw({150, 300}, {150, 200});
	Ref<Node> item = list->getItem(5);
	// Kept in world coordinates, since the item's place inside the container changes when the list
	// is laid out anew.
	double seen = item->toWorld({0, 0}).y;
	for (int i = 0; i < 5; i++)
		list->addChild(make<Widget>());
	// Nine items of 100 and one of 50 make 950; the five added widgets have no height. What is
	// hidden above stays the same length, so everything below the first item rises by 50.
	list->getItem(0)->setContentSize(300, 50); // found before the next drawing
	director->frame(0.01);
	EXPECT_EQ(list->getInnerContainerSize().height, 950);
	touch(TouchPhase::moved, {150, 190});
	// Up 50 by the shorter first item and down 10 with the finger.
	EXPECT_NEAR(item->toWorld({0, 0}).y, seen + 50 - 10, 1e-9);
	touch(TouchPhase::ended, {150, 190});
	list->getItem(9)->setVisible(false);
	pass(2);
	EXPECT_EQ(list->getInnerContainerSize().height, 850);
	list->scrollToBottom(0.5);
	pass(0.25);
	auto late = make<Node>();
	late->setContentSize(300, 100);
	list->addChild(late);
	pass(0.5);
	// The scroll was aimed at the bottom of 850 points. The late item adds 100 below that, so the
	// old bottom now lies at y = -100, and the running scroll doesn't chase the new one.
	EXPECT_NEAR(list->getInnerContainerPosition().y, -100, 1e-9); // where the bottom was
}

TEST_F(ScrollTest, CoastsAndSpringsBackAlikeAtEveryFrameRate)
{
	double rest[2], overshoot[2];
	int k = 0;
	// Coasting reckoned per frame instead of per second would carry the view to different places
	// at these two rates.
	for (double frame : {1 / 30.0, 1 / 120.0}) {
		auto view = add(make<ScrollView>(Size{300, 400}));
		view->setInnerContainerSize({300, 3000});
		view->setBounceEnabled(true);
		std::string events;
		view->addScrollEventListener([&](ScrollView &, ScrollEvent event) {
			// Indexed by the event's number. The letters b and r occur twice, so it is their place
			// in the result that tells which event was meant.
			if (event != ScrollEvent::containerMoved)
				events += "b.erTBLRtblr"[static_cast<int>(event)];
		});
		// 3 moves at 30 frames a second, 12 at 120: the same 100 points in the same tenth of a
		// second.
		draw({150, 100}, {150, 200}, static_cast<int>(std::lround(0.1 / frame)), frame); // 1000 points a second
		touch(TouchPhase::ended, {150, 200});
		EXPECT_TRUE(view->isAutoScrolling());
		pass(4, frame);
		EXPECT_EQ(events, "ber");
		rest[k] = view->getInnerContainerPosition().y;
		// The start is -(3000 - 400) = -2600. The finger itself brings 100, so more than 200 must
		// come from coasting.
		EXPECT_GT(rest[k], -2600 + 300);

		// 5 percent of 2600 leaves 130 points to the bottom. The drag uses about 100 of them, and
		// the coasting runs over the end.
		view->jumpToPercentVertical(95);
		events.clear();
		draw({150, 100}, {150, 200}, static_cast<int>(std::lround(0.1 / frame)), frame);
		touch(TouchPhase::ended, {150, 200});
		overshoot[k] = 0;
		for (int i = 0; i < 3 / frame; i++) {
			director->frame(frame);
			// Beyond the bottom y is above 0, so the largest y is how far it overshot.
			overshoot[k] = std::max(overshoot[k], view->getInnerContainerPosition().y);
		}
		EXPECT_EQ(events, "bebBr") << frame;
		EXPECT_EQ(view->getInnerContainerPosition().y, 0);
		EXPECT_GT(overshoot[k], 5);
		view->removeFromParent();
		k++;
	}
	EXPECT_NEAR(rest[0], rest[1], 25);
	EXPECT_NEAR(overshoot[0], overshoot[1], 8);
}

TEST_F(ScrollTest, WhatSpringsBackStopsAtItsOwnEnd)
{
	auto map = add(make<ScrollView>(Size{300, 400}, ScrollView::both));
	map->setInnerContainerSize({900, 900});
	map->setBounceEnabled(true);
	map->jumpToPercentBothDirection({0, 100}); // the lower left
	// The two axes are 200 and 30 points beyond their ends. Each has to stop at its own 0, though
	// one has much further to go.
	draw({50, 100}, {250, 130});               // far beyond the left, hardly beyond the bottom
	touch(TouchPhase::ended, {250, 130});
	pass(3);
	EXPECT_EQ(map->getInnerContainerPosition(), (Point{0, 0}));

	// more is loaded below while the list springs back: it goes on from where it is
	map->jumpToPercentVertical(100);
	draw({50, 100}, {50, 300});
	touch(TouchPhase::ended, {50, 300});
	pass(0.05);
	// The container's top edge as seen from the view. It is the thing to compare, because y itself
	// jumps when the height goes from 900 to 2000.
	double above = map->getInnerContainerPosition().y + 900;
	map->setInnerContainerSize({900, 2000});
	pass(3);
	EXPECT_NEAR(map->getInnerContainerPosition().y + 2000, above, 150);
	EXPECT_FALSE(map->isAutoScrolling());
}

TEST_F(ScrollTest, AListThatGetsShorterWhileItScrollsRestsAtItsEnd)
{
	auto view = add(make<ScrollView>(Size{300, 400}));
	view->setInnerContainerSize({300, 2000});
	view->jumpToTop();
	view->scrollToPercentVertical(50, 0.5, true);
	pass(0.1);
	// The scroll was heading for 800 points hidden above, but a height of 600 hides at most 200,
	// so it must end at the bottom.
	view->setInnerContainerSize({300, 600});
	pass(1);
	EXPECT_EQ(view->getInnerContainerPosition().y, 0);
}

TEST_F(ScrollTest, AListenerMayEndTheViewAtAnyMoment)
{
	// Each round ends the view inside another event, so that every one of these calls is tried as
	// the last.
	for (auto last : {ScrollEvent::dragBegan, ScrollEvent::containerMoved, ScrollEvent::dragEnded, ScrollEvent::bouncedBottom,
					  ScrollEvent::reachedBottom, ScrollEvent::autoScrollEnded}) {
		auto view = add(make<PageView>(Size{300, 400}, ScrollView::vertical));
		for (int i = 0; i < 3; i++)
			view->addPage(make<Widget>());
		// On the last page a drag upwards pulls beyond the bottom, which is what brings the
		// bouncing events about.
		view->setCurrentPageIndex(2);
		int after = 0;
		view->addScrollEventListener([&](ScrollView &v, ScrollEvent event) {
			// Counts calls that still come after the view was disposed of.
			after += !v.alive();
			if (event == last)
				v.dispose();
		});
		draw({150, 100}, {150, 300});
		touch(TouchPhase::ended, {150, 300});
		pass(1);
		EXPECT_EQ(after, 0);
		view->dispose();
	}
}

TEST_F(ScrollTest, PagesTurnBeyondTheThreshold)
{
	auto outer = add(make<ScrollView>(Size{300, 400}));
	outer->setInnerContainerSize({300, 1000});
	auto pages = make<PageView>(Size{300, 400});
	outer->addChild(pages);
	// The outer view begins at its top, showing the heights 600 to 1000 of its container, and the
	// pages fill just that.
	pages->setPosition(0, 600);
	std::string heard;
	// Each letter is followed by the page that is current at that moment, so the result also shows
	// when the index changes.
	pages->addPageEventListener(
		[&](PageView &v, PageEvent event) { heard += "tbe"[static_cast<int>(event)] + std::to_string(v.getCurrentPageIndex()); });
	for (int i = 0; i < 3; i++)
		pages->addPage(make<Widget>());
	struct {
		double drag;
		int page;
		const char *events;
		int moves = 20;
	} cases[] = {{-90, 0, "b0e0"},   {-110, 1, "b0t1e1"},  {-290, 2, "b1t2e2"},  {-200, 2, "b2e2"},
				 {110, 1, "b2t1e1"}, {60, 0, "b1t0e0", 5}, {-60, 1, "b0t1e1", 5}}; // the last ones are flicks
	for (auto &c : cases) {
		heard.clear();
		draw({150, 200}, {150 + c.drag, 200}, c.moves);
		touch(TouchPhase::ended, {150 + c.drag, 200});
		pass(1);
		EXPECT_EQ(pages->getCurrentPageIndex(), c.page) << c.drag;
		EXPECT_EQ(heard, c.events) << c.drag;
		EXPECT_EQ(pages->getInnerContainerPosition().x, -300 * c.page);
	}
	heard.clear();
	pages->scrollToPage(0, 0);
	pages->setCurrentPageIndex(2);
	pages->scrollToPage(1);
	pass(1);
	// A scroll of no duration tells all three events within the call. Setting the index tells
	// none, and the next scroll simply begins from page 2.
	EXPECT_EQ(heard, "b1t0e0b2t1e1");
	draw({150, 200}, {150, 300}); // the other axis is the outer view's
	EXPECT_TRUE(outer->isDragging());
	EXPECT_FALSE(pages->isDragging());
}
