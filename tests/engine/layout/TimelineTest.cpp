#include "engine/layout/Timeline.h"
#include "LayoutTest.h"
#include "support/Complaints.h"

namespace {

struct TimelineTest : LayoutTest {
	Ref<Timeline> animation(const Ref<Node> &root, const char *name)
	{
		auto timeline = root->find<AnimationManager>("_animationManager")->getAnimation(name);
		timeline->setFrameEventCallback(owner, [this](const std::string &event) { told += event + " "; });
		timeline->setLastFrameCallback(owner, [this] { told += "| "; });
		return timeline;
	}
	void frames(int count, int each = 1)
	{
		for (int i = 0; i < count; i++)
			director.frame(each / 60.0);
	}
	std::string told;
	Scope owner;
};

const char *const effect = "effect\n"
						   "  nodeAni 50,50 scale=2\n"
						   "    spark 0,0\n"
						   "  @show 30\n"
						   "    . x 0=10 10=20 30=0\n"
						   "    . scale 0=0 10=1 ease=outBack\n"
						   "    spark opacity 0=0 10=100 20=255\n"
						   "    event 0=Begin 12=Hit 30=Next\n"
						   "  @shake 4\n"
						   "    . x 0=0 2=5 4=0\n";

} // namespace

TEST_F(TimelineTest, TellsEventsAndEndsInOrderHoweverLongAFrameTakes)
{
	auto root = load("effect", effect);
	director.scene().addChild(root);
	auto node = root->find("nodeAni");
	auto spark = root->find("spark");
	auto show = animation(root, "show");
	EXPECT_FALSE(root->find<AnimationManager>("_animationManager")->getAnimation("none"));

	node->run(show); // the first frame shows in the call
	EXPECT_EQ(Point(60, 50), node->getPosition());
	EXPECT_EQ(0, node->getScale());
	frames(10);
	EXPECT_EQ(Point(70, 50), node->getPosition());
	EXPECT_EQ(2, node->getScale());
	EXPECT_EQ(100, spark->getOpacity());
	EXPECT_EQ("Begin ", told);
	frames(20);
	EXPECT_EQ("Begin Hit Next | ", told);
	EXPECT_EQ(Point(50, 50), node->getPosition());

	told.clear();
	show->play(true); // the same one again, now for ever, in frames longer than a pass
	frames(1, 75);
	EXPECT_EQ("Begin Hit Next | Begin Hit Next | Begin Hit ", told);
	EXPECT_DOUBLE_EQ(15, show->getCurrentFrame());

	told.clear();
	show->setFrameEvents({{20, "Late"}, {3, "Early"}});
	show->play(2, 20);
	show->setDuration(2);
	frames(120);
	EXPECT_EQ("Early Late | ", told);
	show->setFrameEvents({});
	show->play();
	frames(1, 600);
	EXPECT_EQ("Early Late | | ", told);
	show->hold(10);
	frames(3);
	EXPECT_EQ(Point(70, 50), node->getPosition());

	// broken off, moved by the game and shaken: the node comes to rest where it was put
	node->setPosition(200, 100);
	auto shake = animation(root, "shake");
	node->run(shake);
	frames(2);
	EXPECT_EQ(Point(205, 100), node->getPosition());
	node->stopAllActions();
	node->run(animation(root, "shake"));
	frames(4);
	EXPECT_EQ(Point(200, 100), node->getPosition());
}

TEST_F(TimelineTest, ACallbackMayEndItsNodeOrBeginAgain)
{
	auto root = load("effect", effect);
	director.scene().addChild(root);
	auto copy = root->clone();
	director.scene().addChild(copy);
	auto show = animation(copy, "show"); // copies share the timelines
	int again = 1;
	show->setLastFrameCallback(owner, [&] {
		if (again-- > 0)
			show->play();
		else
			copy->removeFromParent();
	});
	copy->find("nodeAni")->run(show);
	show->setFrameEventCallback(owner, [&](const std::string &event) { told += event + " "; });
	frames(1, 100);
	EXPECT_EQ("Begin Hit Next Begin Hit Next ", told);
	EXPECT_FALSE(copy);
	EXPECT_FALSE(show);
	show->play(true); // harmless
	frames(2);
	EXPECT_TRUE(root);
}

TEST_F(TimelineTest, PlaysKeyframeClipsStepByStep)
{
	test::expectComplaint("a keyframe clip can't be read");
	auto world = make<Node>();
	auto ground = make<Node>(), plane = make<Node>();
	world->addChild(ground, 0, "Ground");
	ground->addChild(plane, 0, "Plane");
	director.scene().addChild(world);
	auto manager = make<AnimationManager>();
	EXPECT_FALSE(manager->addClip("{broken"));
	ASSERT_TRUE(manager->addClip(R"({"name": "March", "speed": 1, "duration": 142,
		"position3D": [{"path": "Ground/Plane", "frames": [{"index": 0, "value": {"x": 0, "y": 0, "z": 1}}, {"index": 72, "value": {"x": 36, "y": 0, "z": 1}}]}],
		"positionX": [{"path": "/", "frames": [{"index": 0, "value": 0, "inTangent": 0, "outTangent": 0}, {"index": 60, "value": 10, "inTangent": 0, "outTangent": 0}]}],
		"event": [{"path": "/", "frames": [{"index": 72, "func": "Wave"}, {"index": 142, "func": "Wave"}]}]})"));
	auto march = manager->getAnimation("March");
	world->run(march);
	march->pause();
	frames(100);
	EXPECT_EQ(0, march->getCurrentFrame());
	std::vector<double> stops;
	march->setFrameEventCallback(owner, [&](const std::string &) {
		march->pause();
		stops.push_back(march->getCurrentFrame());
	});
	march->resume();
	frames(30);
	EXPECT_DOUBLE_EQ(5, world->getPositionX()); // half-way on a smooth curve
	frames(20, 4);
	EXPECT_EQ(Point(36, 0), plane->getPosition());
	march->resume();
	frames(100);
	EXPECT_EQ((std::vector<double>{72, 142}), stops);

	auto back = manager->getAnimation("March");
	back->setWrapMode(Timeline::Wrap::pingPongReverse);
	world->run(back);
	EXPECT_DOUBLE_EQ(142, back->getCurrentFrame());
	frames(1, 142 + 40);
	EXPECT_DOUBLE_EQ(40, back->getCurrentFrame());
}
