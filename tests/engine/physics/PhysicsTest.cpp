/*
 * Lets bodies fall, collide and be searched for in the shared physics world, and reads most
 * results from the nodes they are attached to. add() builds node, body and shape, and pass() runs
 * director frames, which step the world unless auto step is off. Node and body follow each other
 * both ways: a step moves the node, and a position set on the node places the body, also inside a
 * turned and scaled parent.
 */
#include "engine/node/Director.h"
#include "engine/physics/PhysicsWorld.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct PhysicsTest : testing::Test {
	Ref<Node> add(Point at, const PhysicsShape &shape, bool dynamic = true, Node *to = nullptr)
	{
		Ref<Node> node = make<Node>();
		PhysicsBody &body = PhysicsBody::attach(*node); // before the node has a place
		body.addShape(shape);
		body.setDynamic(dynamic);
		node->setPosition(at);
		(to ? *to : director.scene()).addChild(node);
		return node;
	}
	// Dereferences without a check, so the node must have a body, as those from add() do.
	static PhysicsBody &body(const Ref<Node> &node) { return *node->has<PhysicsBody>(); }
	void pass(double seconds)
	{
		for (int i = 0; i < std::lround(seconds * 60); i++)
			director.frame(1.0 / 60);
	}
	Director director;
};

const PhysicsMaterial dull{0.78, 0, 0.5};

} // namespace

TEST_F(PhysicsTest, NodesFallOntoWhatStandsThereAlsoInTurnedAndScaledParents)
{
	Ref<Node> stage = make<Node>();
	director.scene().addChild(stage);
	stage->setPosition(300, 200);
	stage->setScale(2);
	stage->setRotation(90); // the stage's x leads down
	Ref<Node> floor =
		add({100, 0}, PhysicsShape::box({20, 400}, dull), false, stage.get()); // its top: 160 under the stage, in the world
	Ref<Node> ball = add({0, 0}, PhysicsShape::circle(10, dull), true, stage.get());
	Ref<Node> plank = add({0, 60}, PhysicsShape::polygon({{-5, -20}, {5, -20}, {5, 20}, {-5, 20}}, dull), true, stage.get());
	pass(0.1);
	// Gravity counts in world points whatever the stage's scale: 4.9 of them in 0.1 seconds.
	EXPECT_NEAR(ball->toWorld({}).y, 200 - 980 * 0.01 / 2, 1);
	pass(2);
	// The floor's middle at 100, less half its width of 20 and the ball's radius of 10, gives 80.
	// The plank reaches 5 from its middle and so rests at 85.
	EXPECT_NEAR(ball->getPositionX(), 80, 0.5);
	EXPECT_NEAR(ball->getPositionY(), 0, 0.5);
	EXPECT_NEAR(plank->getPositionX(), 85, 0.5);
	EXPECT_NEAR(plank->getRotation(), 0, 0.5);

	floor->setPosition(300, 0); // who stood on it falls on
	pass(2);
	EXPECT_NEAR(ball->getPositionX(), 280, 0.5);
	ball->setPosition(0, 0); // and goes where it is put
	pass(0.05);
	EXPECT_LT(ball->getPositionX(), 5);
}

TEST_F(PhysicsTest, MasksSayWhoIsPushedAndWhoIsReported)
{
	struct Case {
		uint32_t category, contactTest, collision;
		bool pushed, reported;
	} cases[] = {
		{2, 1, ~0u, true, true}, {2, 1, ~1u, false, true},  {2, 0, ~0u, true, false},
		{2, 0, 0, false, false}, {16, 1, ~0u, true, false},
	};
	// A contact is reported when the contactTest of both sides holds the other's category: 16
	// isn't in 2 | 4, so the last case stays silent. For pushing, one refusal is enough, as with
	// ~1u, which leaves out the ball's category 1. A ball that isn't pushed gets from -100 to
	// about 200.
	for (const Case &c : cases) {
		Ref<Node> wall = add({0, 0}, PhysicsShape::edgeSegment({0, -100}, {0, 100}, dull, 4), false);
		Ref<Node> ball = add({-100, 0}, PhysicsShape::circle(10, dull));
		body(wall).category = c.category;
		body(wall).contactTest = c.contactTest;
		body(wall).collision = c.collision;
		body(ball).category = 1;
		body(ball).contactTest = 2 | 4;
		body(ball).setGravityEnabled(false);
		body(ball).setVelocity({600, 0});
		int reports = 0;
		// Declared after reports and inside the loop, so the listener is gone before the counter
		// it refers to.
		Scope scope;
		physicsWorld().onContactBegin(scope, [&](const PhysicsContact &contact) {
			EXPECT_FALSE(contact.points.empty());
			reports++;
			return true;
		});
		pass(0.5);
		EXPECT_EQ(ball->getPositionX() < 0, c.pushed) << c.category << " " << c.collision;
		EXPECT_EQ(reports, c.reported) << c.category << " " << c.contactTest;
		ball->removeFromParent();
		wall->removeFromParent();
	}
}

TEST_F(PhysicsTest, NobodyIsPressedThroughALightPlankHoweverManyPush)
{
	// The blocks reach from 115 to 320 on both sides with their tops at 0, which leaves a gap of
	// 230 under the plank.
	for (int side : {-1, 1}) { // a pit between two walls
		add({side * 217.5, -100}, PhysicsShape::box({205, 200}, dull), false);
		add({side * 335.0, 0}, PhysicsShape::box({30, 1400}, dull), false);
	}
	for (int count : {1, 8, 24})
		for (int frames : {30, 60}) {
			physicsWorld().setGravity({0, -980});
			Ref<Node> plank = make<Node>();
			PhysicsBody &pieces = PhysicsBody::attach(*plank);
			for (double x = -300; x < 300; x += 15)
				pieces.addShape(PhysicsShape::polygon({{x, -5}, {x + 15, -5}, {x + 15, 5}, {x, 5}}, {0.78, 0, 0}));
			plank->setPosition(0, 8);
			director.scene().addChild(plank);
			std::vector<Ref<Node>> heavy;
			for (int i = 0; i < count; i++) {
				heavy.push_back(add({i % 8 * 70.0 - 245, 100 + i / 8 * 70.0}, PhysicsShape::circle(29, {100, 0, 0})));
				body(heavy.back()).setGravityEnabled(false);
			}
			for (int frame = 0; frame < 10 * frames; frame++) {
				for (size_t i = 0; i < heavy.size(); i++)
					if (frame % 20 == int(i) % 20) {
						// A ball is aimed anew at a point deep in the pit once in 20 frames. The
						// turns are spread by index, so balls 0 and 20 share a frame but 0 and 1
						// don't.
						Point way = Point{0, -120} - heavy[i]->getPosition();
						body(heavy[i]).setVelocity(way * (600 / way.length()));
					}
				director.frame(1.0 / frames);
			}
			for (auto &one : heavy) {
				// On the resting plank, whose top is at 10, a ball's centre would be at 10 + 29 =
				// 39. Below 10 it is in the plank or through it.
				EXPECT_GT(one->getPositionY(), 10) << count << " at " << frames;
				one->removeFromParent();
			}
			plank->removeFromParent();
		}
}

TEST_F(PhysicsTest, ACallbackMayRefuseTheContactAndEndBodies)
{
	Ref<Node> wall = add({0, 0}, PhysicsShape::box({10, 200}, dull), false);
	Ref<Node> ghost = add({-60, 0}, PhysicsShape::circle(10, dull)), mortal = add({60, 0}, PhysicsShape::circle(10, dull));
	for (auto &node : {wall, ghost, mortal})
		body(node).contactTest = ~0u;
	body(ghost).setVelocity({300, 0});
	body(mortal).setVelocity({-300, 0});
	body(ghost).setGravityEnabled(false);
	Ref<Node> born;
	physicsWorld().onContactBegin(*wall, [&](const PhysicsContact &contact) {
		// The two bodies may come in either order, so both are looked at. One body is added and
		// one removed while the contact is still being told.
		for (PhysicsBody *touched : {&contact.a, &contact.b})
			if (&touched->node == mortal.get()) {
				born = add({500, 500}, PhysicsShape::circle(10, dull));
				mortal->removeFromParent();
			}
		return &contact.a.node != ghost.get() && &contact.b.node != ghost.get();
	});
	pass(1);
	// The refused contact doesn't hold the ghost up: -60 + 300 * 1 = 240.
	EXPECT_GT(ghost->getPositionX(), 200);
	EXPECT_FALSE(mortal);
	EXPECT_LT(born->getPositionY(), 400);
}

TEST_F(PhysicsTest, ShapesAreFoundAtAPointAndBetweenTwo)
{
	physicsWorld().setGravity({});
	Ref<Node> box = add({0, 0}, PhysicsShape::box({100, 40}), false);
	Ref<Node> ring = add({300, 0}, PhysicsShape::edgeBox({200, 200}, {}, 10), false);
	Ref<Node> shield = add({600, 0}, PhysicsShape::circle(30));
	body(shield).category = 0;
	std::vector<Point> circle;
	for (int i = 0; i < 24; i++)
		circle.push_back({40 * std::cos(i * 0.2618), 40 * std::sin(i * 0.2618)});
	Ref<Node> round = add({0, 300}, PhysicsShape::polygon(circle)); // more corners than a solver's polygon
	// Names the bodies found by their node's x. No frame runs in this test, so queries must see at
	// once what has been placed, turned or disabled.
	auto at = [](Point point) {
		std::string found;
		physicsWorld().queryPoint(point, [&](PhysicsBody &body, const PhysicsShape &) {
			found += std::to_string(int(body.node.getPositionX())) + " ";
			return true;
		});
		return found;
	};
	EXPECT_EQ(at({49, -19}), "0 ");
	EXPECT_EQ(at({51, 0}), "");
	EXPECT_EQ(at({300, 0}), "");      // in the ring
	// The border of 10 lies half on either side of the edge at 200, so it covers 195 to 205.
	EXPECT_EQ(at({204, 0}), "300 ");  // on it
	EXPECT_EQ(at({204, 96}), "300 "); // in its corner, once
	EXPECT_EQ(at({194, 0}), "");
	// A category of 0 doesn't hide the shield from queries.
	EXPECT_EQ(at({620, 10}), "600 ");
	for (Point point : circle)
		EXPECT_EQ(at(Point{0, 300} + point * 0.97), "0 ");
	auto met = [](Point from, Point to) {
		int count = 0;
		physicsWorld().rayCast(from, to, [&](PhysicsBody &, const PhysicsShape &) { return ++count, true; });
		return count;
	};
	EXPECT_EQ(met({-100, 0}, {700, 0}), 4); // the ring twice
	EXPECT_EQ(met({210, 0}, {390, 0}), 0);
	EXPECT_EQ(met({0, 100}, {0, 100}), 0);
	box->setRotation(90);
	EXPECT_EQ(at({0, 49}), "0 ");
	body(box).setEnabled(false);
	EXPECT_EQ(at({0, 0}), "");
}

TEST_F(PhysicsTest, TheWorldIsGivenBackAsItWasFound)
{
	physicsWorld().setGravity({0, -10});
	Ref<Node> ball = add({0, 0}, PhysicsShape::circle(10));
	{
		// The settings are put back when the loan ends at the closing brace, which is why the
		// checks for -10, auto step and the missing debug node stand after the block.
		PhysicsLoan loan;
		loan->setGravity({0, -980});
		loan->setAutoStep(false);
		loan->setDebugDraw(true);
		pass(0.5);
		EXPECT_EQ(ball->getPositionY(), 0);
		loan->step(0.5); // as many steps as it needs
		EXPECT_NEAR(ball->getPositionY(), -980 * 0.25 / 2, 5);
		EXPECT_TRUE(director.scene().find("physicsShapes"));
	}
	EXPECT_EQ(physicsWorld().getSettings().gravity.y, -10);
	EXPECT_TRUE(physicsWorld().getSettings().autoStep);
	EXPECT_FALSE(director.scene().find("physicsShapes"));
}
