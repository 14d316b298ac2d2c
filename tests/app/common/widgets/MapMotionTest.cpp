/*
 * Drives a map with simulated touches and frames and checks how it pans, glides, zooms, springs
 * back and travels to a target. The fixture puts the map into the scene, creates its motion
 * manager and points the global gMessage at its own message manager. Touches enter through the
 * director, and glides, springs and travels need further frames to go on. The random test replaces
 * map and manager in each round; the others use the fixture's.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/widgets/mapMoveOrZoomMgr.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "support/Gestures.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Rect;
using engine::TouchPhase;

namespace {

struct MapNodeTest : testing::Test {
	MapNodeTest()
	{
		gMessage = &messages;
		map->setContentSize(2000, 1500);
		director.scene().addChild(map);
		mgr = &mapMoveOrZoomMgr::create(*map, {});
		mgr->setMapPosition({-500, -200});
	}
	// gMessage points at a member, so it is cleared before that member is destroyed.
	~MapNodeTest() override { gMessage = nullptr; }
	// Presses at the first point and moves through the rest, with one frame after each touch. The
	// finger stays down until lift.
	void drag(int finger, std::vector<engine::Point> way, double frame = 1 / 60.0)
	{
		for (size_t i = 0; i < way.size(); i++) {
			director.touches().touch(finger, i ? TouchPhase::moved : TouchPhase::began, way[i]);
			director.frame(frame);
		}
	}
	void lift(int finger, engine::Point at) { director.touches().touch(finger, TouchPhase::ended, at); }

	engine::FileUtils files;
	engine::Director director;
	GlobalVal globals;
	gameMessageManager messages;
	engine::Ref<engine::Node> map = engine::make<engine::Node>();
	mapMoveOrZoomMgr *mgr;
};

} // namespace

TEST_F(MapNodeTest, StaysInsideItsLimitsWhateverFingersDo)
{
	const Size screen = director.screen().size;
	for (double fps : {10, 120})
		for (uint32_t seed = 0; seed < 40 && !HasFailure(); seed++) {
			// The scales are global, so they are reset before the next map; least is then read
			// anew for it.
			globals.mapScales = {};
			map->removeFromParent();
			map = engine::make<engine::Node>();
			// Odd seeds get a wide map, even ones a tall and narrow one.
			map->setContentSize(seed % 2 ? Size{2000, 1500} : Size{700, 1800});
			director.scene().addChild(map);
			mgr = &mapMoveOrZoomMgr::create(*map, {.torrenanceBottom = 30}, 40, 60);
			double least = globals.mapScales.SCALE_MINCROSS;
			test::Gestures fingers(seed, fps, screen, [&] {
				double scale = map->getScale();
				Rect box = map->box();
				// Up to 1.3 is allowed while fingers are at work; after a pause the limit below is
				// 1.2.
				EXPECT_TRUE(scale >= least - 1e-9 && scale <= 1.3 + 1e-9) << scale;
				EXPECT_TRUE(box.x <= 1e-6 && box.right() >= screen.width - 1e-6) << box.x << " " << box.right();
				// The lower edge may rise to 40 plus 30 scaled with the map, so at a scale of 0.8
				// to 64.
				EXPECT_TRUE(box.y <= 40 + 30 * scale + 1e-6 && box.top() >= screen.height - 60 - 1e-6)
					<< box.y << " " << box.top();
			});
			for (int i = 0; i < 100 && !HasFailure(); i++) {
				fingers.gesture();
				if (fingers.chance(0.1))
					mgr->setMapPositionByTarget({320, 500}, {fingers.between(0, 2000), fingers.between(0, 1500)},
												{.scale = fingers.between(least, 1.2)});
				if (!fingers.chance(0.3))
					continue;
				fingers.pass(3);
				EXPECT_LE(map->getScale(), 1.2 + 1e-9);
				Point still = map->getPosition();
				fingers.pass(0.5);
				EXPECT_EQ(map->getPosition(), still);
			}
			EXPECT_FALSE(HasFailure()) << fps << " frames a second, seed " << seed;
		}
}

TEST_F(MapNodeTest, OneFingerPansAndTheMapGlidesOn)
{
	int moves = 0;
	mgr->registerTouchesMovedCallback([&](auto &) { moves++; });
	drag(7, {{300, 300}, {310, 300}, {330, 300}}); // the first steps only tell a pan from a tap
	EXPECT_EQ(map->getPosition(), (engine::Point{-500, -200}));
	EXPECT_EQ(moves, 1);
	drag(7, {});
	// From {330, 300} this is a step of 10 and 20, which takes the map from {-500, -200} to {-490,
	// -180}.
	director.touches().touch(7, TouchPhase::moved, {340, 320});
	EXPECT_EQ(map->getPosition(), (engine::Point{-490, -180}));
	lift(7, {340, 320});
	director.frame(0.1);
	EXPECT_GT(map->getPositionX(), -480);

	bool wasDrag = false;
	// The state must be read inside the callback: it still tells of the drag there, but is reset
	// once the touch is over.
	mgr->registerTouchesEndedCallback([&](auto &) { wasDrag = mgr->isMoveState(); });
	mgr->doModal();
	drag(7, {{300, 300}, {360, 300}});
	lift(7, {360, 300});
	EXPECT_TRUE(wasDrag);
	EXPECT_FALSE(mgr->isMoveState());
}

TEST_F(MapNodeTest, TwoFingersZoomAboutTheirMiddleAndItSpringsBack)
{
	engine::Point middle{300, 400}, before = map->toNode(middle);
	drag(1, {{250, 400}});
	// The fingers start 100 apart and end 124 apart, hence the scale of 1.24. Halfway their middle
	// lies at 306 instead of 300, so x gets a tolerance of 6 while y stays exact.
	drag(2, {{350, 400}, {362, 400}});
	drag(1, {});
	director.touches().touch(1, TouchPhase::moved, {238, 400});
	EXPECT_NEAR(map->getScale(), 1.24, 1e-9);
	engine::Point after = map->toNode(middle);
	EXPECT_NEAR(after.x, before.x, 6);
	EXPECT_NEAR(after.y, before.y, 1e-9);
	lift(2, {362, 400});
	for (int i = 0; i < 10; i++)
		director.frame(0.1);
	EXPECT_DOUBLE_EQ(map->getScale(), 1.2);
}

TEST_F(MapNodeTest, GoesToATargetAndTells)
{
	int told = 0;
	listen(*map, "MESSAGE_UI_MOVEANDZOOMACTION_DONE", [&](const Value &) { told++; });
	EXPECT_DOUBLE_EQ(mgr->moveMapByTarget({320, 568}, {1000, 750}, {.duration = 1, .scale = 0.8}), 1);
	// Three points at a quarter of a second make 0.75 of the one second; the next frame completes
	// it.
	drag(0, {{300, 300}, {400, 400}, {500, 500}}, 0.25); // touches are of no use now
	EXPECT_EQ(told, 0);
	director.frame(0.25);
	EXPECT_EQ(told, 1);
	engine::Point target = map->toWorld({1000, 750});
	EXPECT_NEAR(target.x, 320, 1e-9);
	EXPECT_NEAR(target.y, 568, 1e-9);
	// {150, 200} is 250 long, which takes 2.5 seconds at a speed of 100.
	EXPECT_DOUBLE_EQ(mgr->moveMapToPosition(map->getPosition() + engine::Point{150, 200}, {.speed = 100}), 2.5);
}
