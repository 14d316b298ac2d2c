#include "app/common/gameMessageManager.h"
#include "app/common/widgets/mapMoveOrZoomMgr.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

#include <gtest/gtest.h>
#include <random>

using namespace game;
using engine::TouchPhase;

namespace {

struct BareMap : MapMotion {
	BareMap(MapScales &given, Size size, Screen on) : MapMotion(given, on)
	{
		map = {size, {0, 0}, {0, 0}, 1};
		paddingBottom_ = 40;
		paddingTop_ = 60;
		torrenanceBottom_ = 30;
		raiseLimits();
		setMapPosition({0, paddingBottom_});
	}
	Map getMap() const override { return map; }
	void setMap(const Map &now) override { map = now; }
	Map map;
	double least = 0;
};

class Fingers {
public:
	Fingers(BareMap &on, uint32_t seed, double fps) : map(on), random(seed), frame(1 / fps) {}

	double between(double from, double to) { return std::uniform_real_distribution<double>(from, to)(random); }
	void touch(TouchPhase phase, std::vector<MapMotion::TouchPoint> points)
	{
		map.onTouches({phase, std::move(points)}, now);
		check();
	}
	void pass(double seconds)
	{
		for (double passed = 0; passed < seconds; passed += frame) {
			now += frame;
			map.update(frame);
			check();
		}
	}
	void check()
	{
		auto &m = map.map;
		double left = m.position.x - m.size.width * m.scale * m.anchor.x, low = m.position.y - m.size.height * m.scale * m.anchor.y;
		EXPECT_GE(m.scale, map.least - 1e-9);
		EXPECT_LE(m.scale, 1.3 + 1e-9);
		EXPECT_LE(left, 1e-6);
		EXPECT_GE(left + m.size.width * m.scale, 640 - 1e-6);
		EXPECT_LE(low, 40 + 30 * m.scale + 1e-6);
		EXPECT_GE(low + m.size.height * m.scale, 1136 - 60 + 20 - 1e-6);
	}
	void gesture()
	{
		int fingers = between(0, 1) < 0.6 ? 2 : 1, steps = static_cast<int>(between(0, 25));
		std::vector<MapMotion::TouchPoint> down;
		for (int id = 0; id < fingers; id++) {
			down.push_back({{between(0, 640), between(0, 1136)}, id});
			if (id == 1 && between(0, 1) < 0.1)
				down[1].at = down[0].at; // on the very same place
			touch(TouchPhase::began, {down.back()});
		}
		for (int i = 0; i < steps; i++) {
			for (auto &finger : down)
				finger.at = finger.at + engine::Point{between(-90, 90), between(-90, 90)};
			touch(TouchPhase::moved, down);
			if (between(0, 1) < 0.5)
				pass(frame);
		}
		while (!down.empty()) {
			touch(between(0, 1) < 0.8 ? TouchPhase::ended : TouchPhase::cancelled, {down.back()});
			down.pop_back();
			if (between(0, 1) < 0.5)
				pass(between(0, 0.3));
		}
		if (between(0, 1) < 0.1)
			map.setMapPositionByTarget({320, 500}, {between(0, 2000), between(0, 1500)}, {.scale = between(map.least, 1.2)});
		if (between(0, 1) < 0.3) {
			pass(3);
			EXPECT_LE(map.map.scale, 1.2 + 1e-9);
			auto still = map.map.position;
			pass(0.5);
			EXPECT_EQ(map.map.position, still);
		}
	}

	BareMap &map;
	std::mt19937 random;
	double frame, now = 0;
};

} // namespace

TEST(MapMotion, StaysInsideItsLimitsWhateverFingersDo)
{
	for (double fps : {10, 120})
		for (uint32_t seed = 0; seed < 40 && !HasFailure(); seed++) {
			MapScales scales;
			BareMap map(scales, seed % 2 ? engine::Size{2000, 1500} : engine::Size{700, 1800}, {{640, 1136}, 20});
			map.least = scales.SCALE_MINCROSS;
			Fingers fingers(map, seed, fps);
			for (int i = 0; i < 100 && !HasFailure(); i++)
				fingers.gesture();
			EXPECT_FALSE(HasFailure()) << fps << " frames a second, seed " << seed;
		}
}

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
	~MapNodeTest() override { gMessage = nullptr; }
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

TEST_F(MapNodeTest, OneFingerPansAndTheMapGlidesOn)
{
	int moves = 0;
	mgr->registerTouchesMovedCallback([&](auto &) { moves++; });
	drag(7, {{300, 300}, {310, 300}, {330, 300}}); // the first steps only tell a pan from a tap
	EXPECT_EQ(map->getPosition(), (engine::Point{-500, -200}));
	EXPECT_EQ(moves, 1);
	drag(7, {});
	director.touches().touch(7, TouchPhase::moved, {340, 320});
	EXPECT_EQ(map->getPosition(), (engine::Point{-490, -180}));
	lift(7, {340, 320});
	director.frame(0.1);
	EXPECT_GT(map->getPositionX(), -480);
}

TEST_F(MapNodeTest, TwoFingersZoomAboutTheirMiddleAndItSpringsBack)
{
	engine::Point middle{300, 400}, before = map->toNode(middle);
	drag(1, {{250, 400}});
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
	drag(0, {{300, 300}, {400, 400}, {500, 500}}, 0.25); // touches are of no use now
	EXPECT_EQ(told, 0);
	director.frame(0.25);
	EXPECT_EQ(told, 1);
	engine::Point target = map->toWorld({1000, 750});
	EXPECT_NEAR(target.x, 320, 1e-9);
	EXPECT_NEAR(target.y, 568, 1e-9);
	EXPECT_DOUBLE_EQ(mgr->moveMapToPosition(map->getPosition() + engine::Point{150, 200}, {.speed = 100}), 2.5);
}
