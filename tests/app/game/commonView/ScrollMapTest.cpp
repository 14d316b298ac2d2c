/*
 * Puts a scroll map into the running scene and checks, through its offset and scale, how it
 * answers touches and scrollTo calls. Each test moves fingers in view coordinates, lets frames
 * pass so that glides and springs can run, and then reads where the map stands. The fixture builds
 * the map anew for each test, unscrolled and with pinching off, so a test that zooms by fingers
 * has to enable it. The last test plays seeded random gestures and checks limits instead of exact
 * places.
 */
#include "app/game/commonView/lists/ScrollMap.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "engine/widget/tapping.h"
#include "support/Gestures.h"
#include "support/Screens.h"

using namespace game;
using engine::make;
using engine::Node;
using engine::Ref;
using engine::TouchPhase;

namespace {

// A map of 2000 x 1500 in a view of 600 x 500.
struct ScrollMapTest : test::Screens {
	ScrollMapTest()
	{
		Ref<Node> view = make<Node>();
		view->setContentSize(600, 500);
		engine::director().scene().addChild(view, 1000);
		// The pointer is used by all tests while the scene holds the view; the destructor empties
		// the scene again, so nothing is left for the next test.
		map = view->as<ScrollMap>();
		map->setContainerSize({2000, 1500});
		map->setTouchEnabled(true);
	}
	~ScrollMapTest() override { engine::director().scene().removeAllChildren(); }

	// Sends one touch and then runs one frame of a sixtieth of a second. Moves sent one after the
	// other are therefore spread over time, which gives a drag its speed.
	void finger(int id, TouchPhase phase, Point at)
	{
		engine::director().touches().touch(id, phase, at);
		client->frame(1 / 60.0);
	}
	// Measures the straight distance between the points, not each axis by itself, and prints the
	// actual point when it is too far off.
	void near(Point is, Point wanted, double by = 0.5) { EXPECT_LE((is - wanted).length(), by) << is.x << " " << is.y; }
	ScrollMap *map;
};

} // namespace

TEST_F(ScrollMapTest, EdgesGiveWayAndSpringBack)
{
	finger(0, TouchPhase::began, {50, 100});
	finger(0, TouchPhase::moved, {550, 100}); // as far as the band is wide: half of it
	// The offset turns negative when the left edge is pulled into the view: the finger went 500 to
	// the right, the map only 250.
	near(map->getScrollOffset(), {-250, 0});
	finger(0, TouchPhase::ended, {550, 100});
	wait(0.02);
	finger(0, TouchPhase::began, {50, 100}); // caught on its way
	double shown = map->getScrollOffset().x;
	finger(0, TouchPhase::moved, {52, 100});
	near(map->getScrollOffset(), {shown, 0}, 2);
	finger(0, TouchPhase::ended, {52, 100});
	wait(2);
	EXPECT_EQ(map->getScrollOffset(), Point());

	map->setMovementType(gMovementType::Clamped);
	finger(0, TouchPhase::began, {550, 450});
	// The finger goes 500 to the left, and the map can follow, as its offset may reach 2000 - 600
	// = 1400. Downwards it is at its edge already, so y stays exactly 0 without any give.
	finger(0, TouchPhase::moved, {50, 600});
	EXPECT_EQ(map->getScrollOffset(), (Point{500, 0}));
	finger(0, TouchPhase::ended, {50, 600});
}

TEST_F(ScrollMapTest, AFlickCoastsAndARestingFingerDoesNot)
{
	for (double rest : {0.0, 2.0}) {
		// Starts from the middle of the map, at an offset of 700 of 1400, so that no edge cuts the
		// glide short.
		map->scrollTo({1000, 750}, 1);
		double x = 500;
		finger(0, TouchPhase::began, {x, 250});
		for (int i = 0; i < 6; i++)
			finger(0, TouchPhase::moved, {x -= 20, 250});
		wait(rest);
		double before = map->getScrollOffset().x;
		finger(0, TouchPhase::ended, {x, 250});
		wait(1);
		// One check serves both rounds: more than 100 further without a rest, and no such distance
		// after two seconds of holding still.
		EXPECT_EQ(map->getScrollOffset().x > before + 100, rest == 0);
	}
}

TEST_F(ScrollMapTest, TwoFingersZoomAboutTheirMiddle)
{
	map->scrollTo({1000, 750}, 1);
	finger(0, TouchPhase::began, {200, 250});
	finger(1, TouchPhase::began, {400, 250});
	finger(1, TouchPhase::moved, {500, 250});
	EXPECT_EQ(map->getContainerScale(), 1); // pinching is off
	finger(1, TouchPhase::ended, {500, 250});
	finger(0, TouchPhase::ended, {200, 250});

	map->setScaleEnabled(true);
	finger(0, TouchPhase::began, {200, 250});
	finger(1, TouchPhase::began, {400, 250});
	Point under = map->contentContainer->toNode({300, 250});
	finger(0, TouchPhase::moved, {0, 250});
	// The fingers are now 600 apart instead of 200, which asks for a scale of 3, but 2.1 is the
	// limit. Their middle is 300 again, so the same spot of the map must lie under it.
	finger(1, TouchPhase::moved, {600, 250});
	EXPECT_EQ(map->getContainerScale(), 2.1); // as far as it goes under the fingers
	near(map->contentContainer->toNode({300, 250}), under, 1);
	finger(0, TouchPhase::ended, {0, 250});
	near(map->contentContainer->toNode({300, 250}), under, 1); // the other one goes on without a jump
	finger(1, TouchPhase::ended, {600, 250});
	wait(2);
	// With no finger left the scale springs back from 2.1 to 1.8, the most it keeps at rest.
	EXPECT_NEAR(map->getContainerScale(), 1.8, 0.01);
	near(map->contentContainer->toNode({300, 250}), under, 3);
}

TEST_F(ScrollMapTest, ItGoesToAPlaceAndTellsItsArrival)
{
	int arrived = 0;
	map->scrollTo({1000, 750}, 0.1, false, [&] { arrived++; }); // covers the view all the same
	// A scale of 0.1 would leave a map of 200 x 150 in the larger view, so it is raised to 0.7.
	// The arrival isn't told within the call itself but on a later frame, even though another
	// scrollTo has followed by then.
	EXPECT_EQ(map->getContainerScale(), 0.7);
	EXPECT_EQ(arrived, 0);
	map->scrollTo({1500, 300}, 1.5, true);
	wait(2);
	EXPECT_EQ(arrived, 1);
	near(map->contentContainer->toNode({300, 250}), {1500, 300}, 1);
	map->scrollTo({1000, 750}, 1, true, [&] { arrived++; });
	// A touch stops the journey, and a journey that was stopped never tells an arrival, so the
	// count stays at 1.
	finger(0, TouchPhase::began, {300, 250});
	finger(0, TouchPhase::ended, {300, 250});
	wait(2);
	EXPECT_EQ(arrived, 1);
	map->setContainerSize({300, 200}); // smaller than the view, which it covers all the same
	map->scrollTo({150, 100}, 1);
	// The width needs 600 / 300 = 2 and the height 500 / 200 = 2.5, and the larger one covers
	// both. With the asked place in the middle, the offset is 150 * 2.5 - 300 = 75 and 100 * 2.5 -
	// 250 = 0.
	EXPECT_EQ(map->getContainerScale(), 2.5);
	EXPECT_EQ(map->getScrollOffset(), (Point{75, 0}));
}

TEST_F(ScrollMapTest, ItsButtonsAreTappedOrTheMapIsDragged)
{
	int clicks = 0;
	auto button = make<engine::Button>("btn_green");
	button->setPosition(300, 250);
	button->setClickCallback([&] { clicks++; });
	map->addContentView(button);
	tap({300, 250});
	EXPECT_EQ(clicks, 1);
	actor().drag({300, 250}, {300, 250 + engine::tapReach}, 0.1); // as a thumb slides
	EXPECT_EQ(clicks, 2);
	wait(1);
	actor().drag({300, 250}, {330, 250});
	// Short enough to see the map still pulled off its left edge, before it has sprung back to 0.
	wait(0.1);
	EXPECT_EQ(clicks, 2);
	EXPECT_LT(map->getScrollOffset().x, 0);

	map->scrollTo({0, 0}, 1);
	map->setScaleEnabled(true);
	wait(1);
	finger(0, TouchPhase::began, button->toWorld({20, 20})); // the thumb holds still while the other finger zooms
	finger(1, TouchPhase::began, {500, 400});
	finger(1, TouchPhase::moved, {580, 450});
	finger(1, TouchPhase::ended, {580, 450});
	finger(0, TouchPhase::ended, button->toWorld({20, 20}));
	wait(0.1);
	EXPECT_EQ(clicks, 2);

	for (int id : {0, 1}) // one thumb rests on the map, the other one taps
		finger(id, TouchPhase::began, id ? button->toWorld({20, 20}) : Point{500, 100});
	finger(1, TouchPhase::ended, button->toWorld({20, 20}));
	finger(0, TouchPhase::ended, {500, 100});
	EXPECT_EQ(clicks, 3);
}

TEST_F(ScrollMapTest, WhoStopsAGlidingMapTapsOnNothing)
{
	int clicks = 0;
	auto land = make<engine::Button>("btn_green");
	land->setAnchorPoint({0, 0});
	// As large as the whole map, so every touch in this test falls on the button and only the
	// map's movement decides whether it counts.
	land->setContentSize(2000, 1500);
	land->setMovableClickDisabled(true);
	land->setClickCallback([&] { clicks++; });
	map->addContentView(land);
	map->scrollTo({1000, 750}, 1);
	actor().drag({500, 250}, {350, 250}, 0.1);
	wait(0.2);
	double before = map->getScrollOffset().x;
	tap({300, 250});
	EXPECT_EQ(clicks, 0);
	EXPECT_NEAR(map->getScrollOffset().x, before, 1) << "it stands";
	tap({300, 250});
	EXPECT_EQ(clicks, 1);
	actor().drag({300, 250}, {314, 250}, 0.07); // a tap throws nothing, so the next one counts at once
	tap({300, 250});
	// Two more than before: the slide of 14 counts as a tap, and so does the tap after it.
	EXPECT_EQ(clicks, 3);
	map->setScrollVertical(false);
	actor().drag({300, 350}, {300, 200}, 0.1); // nor does a swipe the way that it doesn't go
	tap({300, 250});
	EXPECT_EQ(clicks, 4);
}

TEST_F(ScrollMapTest, StaysWithinItsBandsWhateverFingersDo)
{
	map->setScaleEnabled(true);
	for (double fps : {10, 120})
		for (uint32_t seed = 0; seed < 15 && !HasFailure(); seed++) {
			test::Gestures fingers(seed, fps, {600, 500}, [&] {
				double scale = map->getContainerScale(), x = map->getHorizontalElasticWidth() + 1e-6,
					   y = map->getVerticalElasticHeight() + 1e-6;
				Point at = map->getScrollOffset();
				// Under the fingers the scale may go beyond what it keeps at rest, hence 2.1 here
				// and not 1.8.
				EXPECT_TRUE(scale >= 0.5 && scale <= 2.1) << scale;
				// The far edge moves with the scale: at 0.5 the map is 1000 wide, so x ends at 400
				// plus the elastic band. The tiny 1e-6 in x and y only absorbs rounding.
				EXPECT_TRUE(at.x >= -x && at.x <= 2000 * scale - 600 + x && at.y >= -y && at.y <= 1500 * scale - 500 + y)
					<< at.x << " " << at.y << " at " << scale;
			});
			for (int i = 0; i < 100 && !HasFailure(); i++) {
				fingers.gesture();
				if (fingers.chance(0.2))
					fingers.pass(2);
			}
			// The frame rate and the seed are what it takes to play a failing run again; the loops
			// stop at the first failure so that these belong to it.
			EXPECT_FALSE(HasFailure()) << fps << " frames a second, seed " << seed;
		}
}
