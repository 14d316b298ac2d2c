/*
 * Drives the timer, delayed-call and animation helpers frame by frame on a Director of its own and
 * compares what they did with an expected text or position. Callbacks append letters to one
 * string, so a comparison checks the count and the order of calls together. The helpers reach the
 * timers through the global gTimers, which has to be set before a test body runs and is cleared
 * afterwards.
 */
#include "app/common/helpers/timers.h"
#include "app/common/helpers/animations.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/ScrollView.h"
#include "support/Complaints.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct TimersTest : testing::Test {
	TimersTest() { gTimers = &timers; }
	~TimersTest() override
	{
		gTimers = nullptr;
		engine::setLogSink({});
	}
	void pass(double seconds, double frame = 0.1)
	{
		// Rounding keeps an inexact quotient from costing a frame: 1 second at 0.125 makes 8
		// frames, 0.5 at 0.1 makes 5.
		for (int i = 0; i < std::lround(seconds / frame); i++)
			director.frame(frame);
	}
	std::function<void()> hear(std::string what)
	{
		return [this, what] { heard += what; };
	}

	std::string heard;
	engine::FileUtils files;
	engine::LogSink quiet = engine::setLogSink([](std::string_view) {});
	engine::Director director;
	// Declared after director because it takes that director's scheduler, and so it is destroyed
	// before it.
	gameTimerManager timers{Ref<engine::Scheduler>(&director.scheduler())};
	engine::Scope owner;
};

} // namespace

TEST_F(TimersTest, TimersOfAnOwner)
{
	auto other = std::make_unique<engine::Scope>();
	ZadaDCreateTimerEx(owner, [&](double) { heard += "f"; }, 0);
	EXPECT_EQ(ZadaDCreateTimerEx(owner, [&](double) { heard += "never"; }, -1), 0u);
	ZadadCreateTimer(*other, [&](double) { heard += "s"; });
	pass(1, 0.125);
	// An interval of 0 fires in each of the 8 frames, while the timer without an interval fires
	// once, at the full second.
	EXPECT_EQ(heard, "ffffffffs");
	other.reset();
	ZadaDManagerRemoveTimerByTarget(owner);
	pass(2);
	EXPECT_EQ(heard, "ffffffffs");
	for (int i = 0; i < 1000; i++) { // ended ones aren't kept, nor mistaken for what stands in their place
		// Each brief ends with its timer still pending and the next one may get the same address,
		// so has() must not find the old owner's timer there.
		engine::Scope brief;
		EXPECT_FALSE(timers.has(brief));
		ZadaDCreateDelayTimer(brief, hear("never"), 1);
	}
	pass(2);
	EXPECT_EQ(heard, "ffffffffs");
}

TEST_F(TimersTest, CallsThatComeOnce)
{
	for (int i = 0; i < 3; i++) {
		// A repeated "latest" starts its wait anew: asked for at 0, 0.5 and 1.0, it fires at 2.0.
		// With the last argument true the first request stands, so "first" fires at 1.2, within
		// the 1.5 seconds of this loop.
		ZadaDDelayCallOnce(owner, "latest", hear("l"), 1);
		ZadaDDelayCallOnce(owner, "first", hear("f"), 1.2, true);
		pass(0.5);
	}
	EXPECT_EQ(heard, "f");
	pass(2);
	EXPECT_EQ(heard, "fl");

	heard.clear();
	// The first call runs at once and opens a window of 1 second. The second falls into it, gets 0
	// and is dropped, and the "w" at the end of the window comes from the true argument of the
	// first.
	EXPECT_NE(ZadaDIntervalCallOnce(owner, "window", hear("w"), 1, true), 0u);
	EXPECT_EQ(ZadaDIntervalCallOnce(owner, "window", hear("x"), 1, true), 0u);
	EXPECT_EQ(heard, "w");
	pass(1.1);
	EXPECT_EQ(heard, "ww");
	// The callback asks for its own key again while it runs, so the key has to be free by then. It
	// stops when heard has five letters: "ww" and three times "a".
	std::function<void()> again = [&] {
		heard += "a";
		if (heard.size() < 5)
			ZadaDDelayCallOnce(owner, "again", again, 0.1, true);
	};
	again();
	pass(2);
	EXPECT_EQ(heard, "wwaaa");
	auto closed = std::make_unique<engine::Scope>();
	ZadaDDelayCallOnce(*closed, "window", hear("never"), 1);
	closed.reset(); // the key is free again
	EXPECT_NE(ZadaDIntervalCallOnce(owner, "window", hear("w"), 1), 0u);
}

TEST_F(TimersTest, BarsGrowAndListsSwingIn)
{
	auto bar = engine::make<engine::ProgressBar>();
	director.scene().addChild(bar);
	std::vector<double> steps;
	auto hearStep = [&](double percent) { steps.push_back(percent); };
	ZadaDLoadingBarAction(*bar, 20, hearStep);
	EXPECT_EQ(steps, (std::vector<double>{20}));
	// 500 is cut to 100, and the way from 20 to 100 in 4 steps gives 20 a step.
	ZadaDLoadingBarAction(*bar, 500, hearStep, 4); // beyond the end there is nothing
	pass(1);
	EXPECT_EQ(steps, (std::vector<double>{20, 40, 60, 80, 100}));

	auto list = engine::make<engine::ScrollView>(engine::Size{100, 200});
	list->setInnerContainerSize({100, 500});
	director.scene().addChild(list);
	ZadaDActJumpToTop(*list);
	// The top of a list 500 high in a view of 200 lies at 200 - 500 = -300; the swing starts 100
	// below that and has to be over within 0.4 seconds.
	EXPECT_EQ(list->getInnerContainerPosition().y, -400);
	pass(0.4);
	EXPECT_EQ(list->getInnerContainerPosition().y, -300);
}

TEST_F(TimersTest, TimelinesOfLayouts)
{
	test::expectComplaint("nowhere");
	engine::Layouts layouts;
	layouts.define(
		"fx",
		"fx\n  nodeAni\n    glow\n  @first 30\n    glow x 0=0 30=30\n    event 12=Next\n  @second 60\n    glow y 0=0 60=60\n");
	auto parent = engine::make<Node>();
	director.scene().addChild(parent);
	auto loop = ZadaDPlayCreatorAnim(owner, {.layout = "fx", .addToObj = parent, .addCheck = true, .loop = true});
	ASSERT_TRUE(loop.action);
	EXPECT_EQ(loop.action->getName(), "first");
	// With addCheck a second play of a layout that already hangs in the parent gives no node.
	EXPECT_FALSE(ZadaDPlayCreatorAnim(owner, {.layout = "fx", .addToObj = parent, .addCheck = true}).node);
	EXPECT_FALSE(ZadaDPlayCreatorAnim(owner, {.layout = "nowhere"}).node);

	auto once = ZadaDPlayCreatorAnim(owner, {.layout = "fx",
											 .addToObj = parent,
											 .targetName = "once",
											 .speed = 2,
											 .frameCallFunc = [&](auto &event) { heard += event; },
											 .isAutoRemove = true,
											 .onAutoRemoveHandle = [&] { heard += parent->childByName("once") ? "!" : "."; }});
	// At double speed the event at frame 12 falls into the first 0.2 seconds and the end at frame
	// 30 into the next. The "." shows that the node has left its parent before onAutoRemoveHandle
	// is called, so only the looping one remains.
	pass(0.2);
	EXPECT_EQ(heard, "Next");
	pass(0.2);
	EXPECT_EQ(heard, "Next.");
	EXPECT_EQ(parent->getChildren().size(), 1u);

	auto still = ZadaDResetCsbAnimation("fx", nullptr, 10);
	parent->addChild(still);
	pass(1);
	// The glow moves one unit a frame, so frame 10 puts it at 10, and it is still there a second
	// later because nothing plays.
	EXPECT_EQ(still->find("glow")->getPositionX(), 10);
}
