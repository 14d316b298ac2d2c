/*
 * Drives actions on nodes with hand-fed frames and checks at which frame their changes and
 * callbacks show, then tries easing curves and smoothDamp as plain functions. The fixture's add()
 * puts nodes into the director's scene, and time moves on only through pass() or director.frame(),
 * so what is read between two frames is exact. The easing tests need neither director nor nodes.
 */
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct ActionsTest : testing::Test {
	Ref<Node> add()
	{
		Ref<Node> node = make<Node>();
		director.scene().addChild(node);
		return node;
	}
	void pass(double seconds, double step = 0.1)
	{
		// Rounding keeps a quotient that comes out just under a whole number from losing a frame:
		// 0.75 / 0.05 must give 15.
		for (int i = 0; i < std::lround(seconds / step); i++)
			director.frame(step);
	}
	Director director;
};

} // namespace

TEST_F(ActionsTest, ChangesBeginInTheCallAndWaitsEndOnTheNextFrame)
{
	auto node = add();
	std::string heard;
	// fadeOut(0) takes effect inside run(), but the first call waits for a frame. delay(0) costs
	// one frame more, and then b and c follow together.
	node->run(
		sequence({fadeOut(0), call([&] { heard += "a"; }), delay(0), call([&] { heard += "b"; }), call([&] { heard += "c"; })}));
	EXPECT_EQ(node->getOpacity(), 0);
	EXPECT_EQ(heard, "");
	pass(0.1);
	EXPECT_EQ(heard, "a");
	pass(0.1);
	EXPECT_EQ(heard, "abc");
	node->after(0, [&] { node->run(call([&] { heard += "d"; })); });
	pass(0.1);
	EXPECT_EQ(heard, "abc");
	pass(0.1);
	EXPECT_EQ(heard, "abcd");
}

TEST_F(ActionsTest, RestTimeIsPassedOnSoThatLoopsKeepStep)
{
	Ref<Node> letters[2];
	double ends[2] = {};
	double now = 0;
	for (int i = 0; i < 2; i++) {
		letters[i] = add();
		// One pass lasts 0.25 + 1 + 1/12 + 1 = 7/3 seconds, so a hundred end at 700/3. No step is
		// a multiple of 0.037, and time lost at 400 step ends would go far beyond the tolerance of
		// one frame.
		letters[i]->run(sequence({delay(0.5 * i),
								  repeat(100, sequence({moveBy(0.25, {0, 8}), delay(1), moveBy(1.0 / 12, {0, -8}), delay(1)})),
								  call([&, i] { ends[i] = now; })}));
	}
	while (ends[1] == 0) {
		now += 0.037;
		director.frame(0.037);
	}
	EXPECT_NEAR(ends[0], 700.0 / 3, 0.038);
	EXPECT_NEAR(ends[1] - ends[0], 0.5, 0.038);
	EXPECT_NEAR(letters[0]->getPositionY(), 0, 1e-9);

	// one long frame skips nothing
	auto node = add();
	int passes = 0;
	node->run(forever(sequence({delay(0.1), call([&] { passes++; })})));
	director.frame(1);
	EXPECT_EQ(passes, 10);
	int idle = 0;
	// A pass that takes no time has to wait for the next frame, or the loop would never leave this
	// one.
	node->run(forever(call([&] { idle++; })));
	director.frame(1);
	EXPECT_EQ(idle, 1);
}

TEST_F(ActionsTest, ACallbackMayStopRemoveOrDetachItsNode)
{
	int late = 0;
	auto after = [&] { return call([&] { late++; }); };
	auto stopped = add(), removed = add(), detached = add(), gone = add();
	stopped->run(sequence({call([&] { stopped->stopAllActions(); }), after()}));
	removed->run(repeat(3, sequence({call([&] { removed->removeFromParent(); }), after()})));
	detached->run(sequence({call([&] { detached->removeFromParent(false); }), after()}));
	gone->run(together({removeSelf(), moveBy(1, {10, 0})}));
	pass(0.2);
	EXPECT_EQ(late, 0);
	EXPECT_FALSE(removed);
	EXPECT_FALSE(gone);
	// Detaching without cleanup kept the sequence where it was, so its second call comes now.
	director.scene().addChild(detached);
	pass(0.1);
	EXPECT_EQ(late, 1);
}

TEST_F(ActionsTest, KindsReachTheirEndsExactlyAndAddUp)
{
	auto node = add();
	node->setOpacity(100);
	node->run(moveBy(1, {100, 0}));
	node->run(moveBy(0.5, {0, 30}));
	node->run(jumpBy(1, {0, 0}, 50, 2));
	node->run(eased(scaleTo(1, 2, 3), "EaseBackOut"));
	node->run(fadeIn(1));
	node->run(tintTo(1, {0, 100, 200}));
	auto turn = node->run(eased(sequence({rotateTo(0.5, 90), rotateBy(0.5, 90)}), "EaseIn", 2));
	EXPECT_DOUBLE_EQ(turn->duration(), 1);
	pass(0.25, 0.05);
	// After a quarter second the first of two jumps is at its top, 50, and the move adds 15 of its
	// 30. EaseIn with 2 squares the time, so 1/16 of the 180 degrees is done.
	EXPECT_NEAR(node->getPositionX(), 25, 1e-9);
	EXPECT_NEAR(node->getPositionY(), 15 + 50, 1e-9);
	EXPECT_NEAR(node->getRotation(), 180 / 16.0, 1e-9);
	EXPECT_NEAR(node->getOpacity(), 100 + 155 / 4.0, 1e-9);
	pass(0.75, 0.05);
	EXPECT_NEAR(node->getPositionX(), 100, 1e-9);
	EXPECT_NEAR(node->getPositionY(), 30, 1e-9);
	EXPECT_EQ(node->getScaleX(), 2);
	EXPECT_EQ(node->getScaleY(), 3);
	EXPECT_NEAR(node->getRotation(), 180, 1e-9);
	EXPECT_EQ(node->getColor(), (Color{0, 100, 200}));
	EXPECT_EQ(node->getActionManager().running(*node), 0);
	auto other = add();
	other->run(turn->copy());
	pass(1);
	EXPECT_NEAR(other->getRotation(), 180, 1e-9);
}

TEST(EasingTest, EveryCurveGoesFromStartToEndByName)
{
	int known = 0;
	for (std::string family : {"Quad", "Cubic", "Quart", "Quint", "Sine", "Expo", "Circ", "Elastic", "Back", "Bounce"})
		for (std::string form : {"in", "out", "inOut", "outIn"}) {
			std::string name = form + family;
			known += Easing::isKnown(name);
			Easing easing = Easing::named(name);
			EXPECT_NEAR(easing(0), 0, 1e-12) << name;
			EXPECT_NEAR(easing(1), 1, 1e-12) << name;
			EXPECT_NEAR(easing(0.5 - 1e-7), easing(0.5 + 1e-7), 0.01) << name;
			if (form == "inOut") {
				EXPECT_NEAR(easing(0.2) + easing(0.8), 1, 1e-9) << name;
			}
		}
	EXPECT_EQ(known, 40);
	EXPECT_NEAR(Easing::named("EaseSineIn")(1 / 3.0), 1 - std::sqrt(3) / 2, 1e-9);
	EXPECT_NEAR(Easing::named("EaseIn", 3)(0.5), 0.125, 1e-9);
	EXPECT_NEAR(Easing::bounceOut()(1 / 2.75), 1, 1e-9);
	EXPECT_FALSE(Easing::isKnown("EaseAction"));
	// An unknown name runs straight: 10 + 20 * 1/4 = 15. The fourth argument is the change, not
	// the end.
	EXPECT_DOUBLE_EQ(easingValue("inNothing", 1, 10, 20, 4), 15);
	EXPECT_DOUBLE_EQ(easingValue("outQuad", 2, 10, 20, 4), 25);
}

TEST(EasingTest, SmoothDampIsTheSameAtEveryFrameRate)
{
	double at[2] = {100, 100}, velocity[2] = {300, 300};
	for (int i = 0; i < 30; i++)
		at[0] = smoothDamp(at[0], 0, velocity[0], 0.1, 0, 1 / 120.0);
	// Velocity is carried from call to call, so one step of 0.25 seconds lands where 30 steps of
	// 1/120 did.
	at[1] = smoothDamp(at[1], 0, velocity[1], 0.1, 0, 0.25);
	EXPECT_NEAR(at[0], at[1], 1e-9);
	EXPECT_GT(at[0], 0);
	EXPECT_LT(at[0], 10);
	double none = 5;
	EXPECT_EQ(smoothDamp(3, 7, none, 0, 0, 0.1), 7);
}
