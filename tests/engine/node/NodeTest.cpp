/*
 * Checks the node tree and what hangs on it: when removed nodes end, how timers, actions and touch
 * listeners fare when callbacks change the tree, and how points and screen sizes are worked out.
 * Tests build nodes under the director's scene and step frames by hand. A Ref turns false once its
 * node has ended, even while the Ref is still held, and many checks read just that. The fixture's
 * destructor takes the director down and then counts living objects, so a test that leaves one
 * behind fails.
 */
#include "engine/base/Errors.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/node/ParallaxNode.h"
#include "engine/node/Touch.h"
#include "engine/node/View.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct NodeTest : testing::Test {
	// The comma makes end() run before the count. The test body's own Refs are gone by now.
	~NodeTest() override { EXPECT_EQ(0, (end(), Object::living())); }
	void end() { director.reset(); }
	std::unique_ptr<Director> director = std::make_unique<Director>();
	Node &scene = director->scene();
};

struct Slide : Action { // 100 points a second
	Ref<Action> copy() const override { return make<Slide>(); }
	double advance(double seconds) override
	{
		double step = std::min(seconds, 1 - elapsed);
		elapsed += step;
		node().setPositionX(node().getPositionX() + 100 * step);
		// A negative result means still running, otherwise the unused time is handed back. With
		// 0.75 elapsed and 1 second given, step is 0.25 and 0.75 is returned.
		return elapsed < 1 ? -1 : seconds - step;
	}
	double elapsed = 0;
};

struct Leaver : View { // takes part in the tree's changes while the scene goes
	using View::View;
	void onExit() override
	{
		exits++;
		if (sibling)
			sibling->removeFromParent();
		if (node.getParent())
			node.getParent()->addChild(make<Node>(), 0);
		// The node is already leaving here. Asking again must not call onExit a second time, which
		// exits would show.
		node.removeFromParent();
	}
	Ref<Node> sibling;
	int exits = 0;
};

} // namespace

TEST_F(NodeTest, TimersWaitForTheNextFrameAndEndInsideTheirOwnCall)
{
	Node &node = scene;
	int inner = 0, late = 0;
	node.after(0, [&] {
		// The handle is known only after schedule has returned, yet the callback needs it, so both
		// share one. The second unschedule reads the captured handle after the timer has ended, so
		// the callback must outlive that.
		auto handle = std::make_shared<Scheduler::Handle>();
		*handle = node.schedule([&, handle](double) {
			inner++;
			node.unschedule(*handle);
			node.unschedule(*handle);
		});
	});
	Ref<Node> gone = make<Node>();
	scene.addChild(gone);
	gone->schedule([&](double) { late++; });
	director->frame(0.1);
	EXPECT_EQ(inner, 0);
	EXPECT_EQ(late, 1);
	gone->removeFromParent();
	director->frame(0.1);
	director->frame(0.1);
	EXPECT_EQ(inner, 1);
	EXPECT_EQ(late, 1);
	EXPECT_FALSE(gone);
	gone->setPosition(1, 2); // harmless
}

TEST_F(NodeTest, ExitHandlersMayChangeTheTreeTheyLeave)
{
	Ref<Node> box = make<Node>(), first = make<Node>(), second = make<Node>();
	scene.addChild(box);
	box->addChild(first);
	box->addChild(second);
	auto leaver = first->as<Leaver>();
	leaver->sibling = second;
	box->removeFromParent();
	EXPECT_EQ(leaver->exits, 1);
	EXPECT_EQ(first->getParent(), nullptr);
	director->frame(0);
	EXPECT_FALSE(box);
	EXPECT_FALSE(second);

	Ref<Node> list = make<Node>();
	std::vector<Ref<Node>> rows;
	scene.addChild(list);
	for (int i = 0; i < 20; i++)
		list->addChild(rows.emplace_back(make<Node>()));
	// From within the removal one row takes out another and adds a new node to the list. All
	// twenty rows must go all the same, and the newcomer stays.
	rows[3]->as<Leaver>()->sibling = rows[12];
	list->removeAllChildren();
	EXPECT_EQ(list->getChildren().size(), 1u); // what has come meanwhile
	director->frame(0);
	for (auto &row : rows)
		EXPECT_FALSE(row);
}

TEST_F(NodeTest, WhoComesTooLateOrIsForgottenGoesWithoutATrace)
{
	struct LooksBack : View {
		using View::View;
		~LooksBack() override { node.setTag(1); }
	};
	int before = Object::living();
	{
		Ref<Node> closed = make<Node>(), forgotten = make<Node>();
		scene.addChild(closed);
		scene.addChild(forgotten);
		forgotten->run(forever(delay(1)));
		// Its endless action mustn't keep a detached node alive: once the Ref goes at the end of
		// the block, node and action go too.
		forgotten->removeFromParent(false);
		closed->removeFromParent();
		make<Node>()->as<LooksBack>();
		director->frame(0.1);
		Ref<Node> late = make<Node>();
		closed->addChild(late); // an answer that came after the screen had closed
		EXPECT_TRUE(closed->as<LooksBack>()->hasEnded());
		// late is held by its own Ref, but its parent ends here, so the pointer to the parent has
		// to be cleared.
		closed = nullptr;
		director->frame(0.1);
		EXPECT_EQ(late->getParent(), nullptr);
	}
	director->frame(0.1);
	EXPECT_EQ(Object::living(), before);
}

TEST_F(NodeTest, OneBrokenCallbackStopsNoOther)
{
	Ref<Node> button = make<Node>();
	button->setContentSize(100, 100);
	scene.addChild(button);
	auto fails = [](const Touch &) -> bool { throw std::runtime_error("broken"); };
	int frames = 0;
	auto tryAll = [&] {
		button->after(0, [] { throw std::runtime_error("broken"); });
		button->after(0, [&] { frames++; });
		director->frame(0.1);
		director->touches().touch(0, TouchPhase::began, {5, 5});
	};
	director->touches().listen(*button, {.began = [&](const Touch &) { return frames++, true; }});
	director->touches().listen(*button, {.began = fails, .swallow = true});
	// The throw leaves frame() before the second timer has run and before the touch is sent. That
	// timer stays for the next frame.
	EXPECT_THROW(tryAll(), std::runtime_error); // tests and scripts are to see it
	std::string heard, trace;
	setErrorHandler([&] {
		heard += currentError() + " ";
		trace = throwTrace();
	});
	tryAll();
	// The handler refers to heard and trace, which end with this test, so it is taken off first.
	setErrorHandler({});
	EXPECT_EQ(heard, "broken broken ");
	EXPECT_NE(trace.find("NodeTest.cpp:"), trace.npos) << trace;
	// One from the timer left over, one from the new timer and one from the listener that doesn't
	// throw.
	EXPECT_EQ(frames, 3); // the one that the first try cut off, too
}

TEST_F(NodeTest, ActionsStandStillWithoutCleanupAndEndWithIt)
{
	Ref<Node> node = make<Node>();
	scene.addChild(node);
	node->run(make<Slide>());
	director->frame(0.5);
	node->removeFromParent(false);
	director->frame(1);
	EXPECT_DOUBLE_EQ(node->getPositionX(), 50);
	scene.addChild(node);
	director->frame(0.25);
	EXPECT_DOUBLE_EQ(node->getPositionX(), 75);
	// hold() carries the node over a removal that would otherwise end it. The cleanup drops the
	// slide, so x stays at 75 after the node is back.
	node->hold();
	node->removeFromParent();
	scene.addChild(node);
	director->frame(1);
	EXPECT_DOUBLE_EQ(node->getPositionX(), 75);
	node->release();
}

TEST_F(NodeTest, APrivatePairMovesOnlyItsTree)
{
	Ref<Node> battle = make<Node>(), unit = make<Node>(), bar = make<Node>();
	auto scheduler = director->newScheduler();
	auto actions = director->newActionManager();
	scene.addChild(battle);
	scene.addChild(bar);
	int ticks = 0;
	auto ticking = unit->schedule([&](double) { ticks++; }); // made before, moves along
	battle->setTiming(scheduler, actions);
	battle->addChild(unit); // added later, follows all the same
	unit->run(make<Slide>());
	bar->run(make<Slide>());
	// The director doesn't step a private pair, so unit stands still while bar moves by 0.1 * 100
	// = 10.
	director->frame(0.1);
	EXPECT_DOUBLE_EQ(unit->getPositionX(), 0);
	EXPECT_DOUBLE_EQ(bar->getPositionX(), 10);
	EXPECT_EQ(0, ticks);
	scheduler->step(0.2);
	actions->step(0.2);
	EXPECT_DOUBLE_EQ(unit->getPositionX(), 20);
	EXPECT_EQ(1, ticks);
	// twice as fast, or standing still: the others don't mind
	double passed = 0;
	unit->schedule([&](double seconds) { passed += seconds; });
	scheduler->setTimeScale(2);
	scheduler->step(0.1);
	EXPECT_DOUBLE_EQ(passed, 0.2);
	battle->pause(true);
	scheduler->step(0.1);
	actions->step(0.2);
	director->frame(0.1);
	EXPECT_DOUBLE_EQ(passed, 0.2);
	EXPECT_DOUBLE_EQ(unit->getPositionX(), 20);
	EXPECT_DOUBLE_EQ(bar->getPositionX(), 20);
	unit->unschedule(ticking);
	battle->resume(true);
	scheduler->step(0.2);
	// The second tick came with the step at double speed. Paused and then unscheduled, the timer
	// adds none.
	EXPECT_EQ(2, ticks);
	double told = 0; // a timer with an interval is told each moment once
	unit->schedule([&](double seconds) { told += seconds; }, 0.25);
	scheduler->setTimeScale(1);
	for (int i = 0; i < 10; i++)
		scheduler->step(0.1);
	// Ten steps make 1 second. Time since the last call is not told yet, so the sum lies between
	// 0.8 and 1, and a moment told twice could push it over.
	EXPECT_NEAR(told, 0.9, 0.100001);

	// the pair ends with its last user
	int before = Object::living();
	battle->removeFromParent();
	battle = unit = nullptr;
	scheduler = nullptr;
	actions = nullptr;
	director->frame(0);
	// The slide has done 0.2 of its second, so it still exists and is the fifth. The test's own
	// Refs had to go first, as they count as users.
	EXPECT_EQ(before - Object::living(), 5) << "two nodes, two of a pair, an action";
}

TEST_F(NodeTest, TheTopmostOfEqualsIsTouchedFirstAndGetsOneEnd)
{
	std::vector<std::string> heard;
	auto window = [&](const char *name, int z) {
		Ref<Node> node = make<Node>();
		node->setContentSize(100, 100);
		scene.addChild(node, z, name);
		auto note = [&heard, name](const char *what) {
			return [&heard, name, what](const Touch &) { heard.push_back(std::string(name) + what); };
		};
		director->touches().listen(*node, {.began =
											   [&heard, name](const Touch &) {
												   heard.push_back(std::string(name) + "+");
												   return true;
											   },
										   .moved = note("~"),
										   .ended = note("-"),
										   .cancelled = note("x"),
										   .swallow = true});
		return node;
	};
	auto a = window("a", 0), b = window("b", 0), c = window("c", 0);
	auto touches = &director->touches();
	touches->touch(0, TouchPhase::began, {5, 5});
	a->setLocalZOrder(0); // on top of its equals now
	// A plain listener is asked whether its node is visible or not, so a takes the second touch
	// all the same.
	a->setVisible(false);
	touches->touch(1, TouchPhase::began, {5, 5});
	touches->touch(0, TouchPhase::ended, {5, 5});
	touches->touch(0, TouchPhase::ended, {5, 5});
	touches->cancelAll();
	EXPECT_EQ(heard, (std::vector<std::string>{"c+", "a+", "c-", "ax"}));
}

TEST_F(NodeTest, TheScreenLiesBetweenItsInsets)
{
	// The factor is the smaller of width / 640 and height / 1136, and the real width stops at
	// 1050. For 1280 x 2772 the factor is 2: insets of 88 and 68 pixels take 78 points from 1386,
	// leaving 1308, and the centre is at 34 + 1308 / 2 = 688.
	struct {
		Size pixels;
		Insets insets;
		Size real, size;
		Point centre;
		double factor;
	} cases[] = {{{640, 1136}, {}, {640, 1136}, {640, 1136}, {320, 568}, 1},
				 {{1280, 2772}, {0, 0, 88, 68}, {640, 1386}, {640, 1308}, {320, 688}, 2},
				 {{1500, 2000}, {}, {852, 1136}, {852, 1136}, {426, 568}, 2000 / 1136.0}, // a tablet
				 {{3000, 1136}, {}, {1050, 1136}, {1050, 1136}, {525, 568}, 1}};
	for (auto &c : cases) {
		director->setScreen(c.pixels, c.insets);
		const ScreenMetrics &screen = director->screen();
		EXPECT_EQ(screen.realSize, c.real) << c.pixels.width;
		EXPECT_EQ(screen.size, c.size) << c.pixels.width;
		EXPECT_EQ(screen.centre(), c.centre) << c.pixels.width;
		EXPECT_DOUBLE_EQ(screen.contentScaleFactor, c.factor);
	}
}

TEST_F(NodeTest, PointsGoThroughAnchorsScalesAndTurns)
{
	Ref<Node> parent = make<Node>(), child = make<Node>();
	scene.addChild(parent);
	parent->addChild(child);
	parent->setContentSize(200, 100);
	parent->setAnchorPoint({0.5, 0.5});
	parent->setPosition(300, 300);
	parent->setRotation(90); // clockwise: what was right is below
	child->setPosition(200, 50);
	// The child sits 100 to the right of the parent's anchor, which the turn makes 100 below: 300
	// - 100 = 200.
	Point world = child->toWorld({0, 0});
	EXPECT_NEAR(world.x, 300, 1e-9);
	EXPECT_NEAR(world.y, 200, 1e-9);
	Point back = child->toNode(world);
	EXPECT_NEAR(back.x, 0, 1e-9);
	EXPECT_NEAR(back.y, 0, 1e-9);
	EXPECT_TRUE(parent->hits({300, 390}));
	EXPECT_FALSE(parent->hits({390, 300}));
	parent->setScale(0);
	EXPECT_FALSE(parent->hits({300, 390})) << "nobody can touch what has shrunk to nothing";
}

TEST_F(NodeTest, FarLayersFollowLess)
{
	auto sky = make<ParallaxNode>();
	scene.addChild(sky);
	Ref<Node> far = make<Node>(), near = make<Node>();
	sky->addChild(far, 0, {0.25, 0}, {30, 40});
	sky->addChild(near, 1, {1, 1}, {10, 10});
	Ref<Node> copy = sky->clone();
	scene.addChild(copy);
	for (auto &one : {Ref<Node>(sky), copy}) {
		one->setPosition(100, 20);
		// Position times ratio plus offset: 100 * 0.25 + 30 = 55 and 20 * 0 + 40 = 40.
		EXPECT_EQ(one->getChildren()[0]->toWorld({0, 0}), Point(55, 40));
		EXPECT_EQ(one->getChildren()[1]->toWorld({0, 0}), Point(110, 30));
	}
	far->removeFromParent();
	sky->setPosition(0, 0);
	// near has moved up to index 0 and must keep its own offset; far's would give 30, 40.
	EXPECT_EQ(sky->getChildren()[0]->toWorld({0, 0}), Point(10, 10));
}

TEST_F(NodeTest, turnsAreExactForQuartersAndCloseForAll)
{
	auto node = make<Node>();
	auto expectTurn = [&](double degrees, double cosine, double sine, double most) {
		node->setRotation(degrees); // clockwise
		const Affine &m = node->transform();
		EXPECT_NEAR(m.a, cosine, most) << degrees;
		EXPECT_NEAR(m.b, -sine, most) << degrees;
		EXPECT_NEAR(m.c, sine, most) << degrees;
		EXPECT_NEAR(m.d, cosine, most) << degrees;
	};
	constexpr double cosines[] = {1, 0, -1, 0}, sines[] = {0, 1, 0, -1};
	// quarter & 3 works below zero too: -9 & 3 is 3, and -810 degrees is the same turn as 270. The
	// tolerance of 0 asks for exact values.
	for (int quarter = -9; quarter <= 9; quarter++)
		expectTurn(90 * quarter, cosines[quarter & 3], sines[quarter & 3], 0);
	for (double degrees = -800; degrees < 800; degrees += 0.7)
		expectTurn(degrees, std::cos(degrees * M_PI / 180), std::sin(degrees * M_PI / 180), 1e-10);
	node->setRotation(0);
	node->setRotation3D({0, 90, 0}); // seen from its edge
	EXPECT_EQ(node->transform().a, 0);
	EXPECT_EQ(node->transform().d, 1);
}
