/*
 * Checks the helpers that place nodes, hear touches on them and change them over time. The
 * fixture's director holds the scene the nodes are put into and passes touches on to them. Time
 * goes by only when a test steps frames or updates a tween by hand, so nothing has to be waited
 * for. Many expectations depend on what the lines before them left behind, such as a parent, a
 * listener or a changed parameter.
 */
#include "app/common/util/nodes.h"
#include "app/common/util/UtilAction.h"
#include "app/common/util/utilAlign.h"
#include "app/common/widgets/AnimShaker.h"
#include "engine/base/Value.h"
#include "engine/files/localSettingRead.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Node;
using engine::Point;
using engine::Ref;
using engine::TouchPhase;
namespace ua = utilAlign;

namespace {

struct NodesTest : testing::Test {
	// Nodes keep their default anchor at the lower left, so a node at 100 with a width of 50
	// covers 100 to 150.
	Ref<Node> add(double x, double y, double width, double height)
	{
		auto node = engine::make<Node>();
		node->setPosition(x, y);
		node->setContentSize(width, height);
		director.scene().addChild(node);
		return node;
	}
	void touch(TouchPhase phase, Point at) { director.touches().touch(0, phase, at); }
	void pass(double seconds)
	{
		// Rounded, since a quotient such as 0.15 / 0.05 may fall just short of a whole number and
		// lose a frame. Zero seconds step no frame.
		for (int i = 0; i < std::lround(seconds / 0.05); i++)
			director.frame(0.05);
	}
	engine::Director director;
};

// Cuts off the rounding errors of divided gaps, so that lists can be compared as a whole.
std::vector<double> rounded(std::vector<double> list)
{
	for (double &x : list)
		x = std::round(x * 1e6) / 1e6;
	return list;
}

} // namespace

TEST(UtilAlign, Centres)
{
	// Three items of 100 leave 200, shared by four gaps of 50, so the first centre is at 50 + 50.
	ua::Param p{.directionx = ua::Direction::LEFT, .totalWidth = 500, .itemWidth = 100, .numx = 3};
	EXPECT_EQ(ua::calcHGrid(p), (ua::Centres{100, 250, 400}));
	p.marginx = 25;
	// The margin fixes the outer gaps at 25. The two inner ones share 500 - 300 - 50, which is 75
	// each.
	EXPECT_EQ(ua::calcHGrid(p), (ua::Centres{75, 250, 425}));
	EXPECT_EQ(ua::calcHFit(p), (ua::Centres{100, 250, 400}));
	p.directionx = ua::Direction::RIGHT;
	EXPECT_EQ(ua::calcHGrid(p), (ua::Centres{425, 250, 75}));
	// A vertical direction has no meaning for columns, so there are no centres.
	p.directionx = ua::Direction::UP;
	EXPECT_TRUE(ua::calcHGrid(p).empty());
	EXPECT_EQ(ua::calcHGrid({.directionx = ua::Direction::LEFT, .totalWidth = 300, .itemWidth = 100, .numx = 1, .marginx = 10}),
			  (ua::Centres{60}));

	// Without a total height it is built from the items and paddings: 3 * 40 + 2 * 10 is 140. The
	// 20 left over make four gaps of 5. With a margin of 5 the total grows to 150 and the inner
	// gaps become 10.
	ua::Param rows{.itemHeight = 40, .totalNum = 3, .paddingy = 10};
	EXPECT_EQ(rounded(ua::calcHGrids(rows).second), (ua::Centres{25, 70, 115})); // the room is shared with the outer gaps
	rows.marginy = 5;
	EXPECT_EQ(rounded(ua::calcHGrids(rows).second), (ua::Centres{25, 75, 125}));
}

TEST_F(NodesTest, GridsOfNodes)
{
	engine::NodeList nodes;
	for (int i = 0; i < 7; i++)
		nodes.push_back(add(0, 0, 10, 10));
	ua::Param p{.directionx = ua::Direction::LEFT, .totalWidth = 90, .itemWidth = 30, .numx = 3, .itemHeight = 20, .totalNum = 7};
	ua::alignHFits(nodes, p);
	// The sixth node is third in the second row: x is 2 * 30 + 15, y is 20 + 10. The seventh is
	// alone in its row and is centred at 45.
	EXPECT_EQ(nodes[5]->getPosition(), (Point{75, 30}));
	EXPECT_EQ(nodes[6]->getPosition(), (Point{45, 50}));
	// The call writes the length of the last row into the parameter, so one that has been used
	// can't simply be used again.
	EXPECT_EQ(p.numx, 1);
	ua::Param columns{
		.directionx = ua::Direction::LEFT, .itemWidth = 30, .totalHeight = 40, .itemHeight = 20, .numy = 2, .totalNum = 7};
	ua::alignVGrids(nodes, columns);
	// Columns are filled first: with two to a column the fourth node is second in the second
	// column.
	EXPECT_EQ(nodes[3]->getPosition(), (Point{45, 30}));
	ua::Param none{.totalNum = 0};
	ua::alignHGrids(nodes, none);
	EXPECT_EQ(nodes[3]->getPosition(), (Point{45, 30}));
}

TEST_F(NodesTest, TouchesOnPlainNodes)
{
	auto node = add(100, 100, 50, 50), clip = add(120, 100, 50, 50);
	std::string heard;
	// The letter is picked by the phase's number, so the text follows the order began, moved,
	// ended, cancelled.
	auto hear = [&](Node &, TouchPhase phase, Point) { heard += "bmec"[static_cast<int>(phase)]; };
	util::addTouch(*node, hear, false, clip);
	auto swipe = [&](Point from, Point to) {
		heard.clear();
		touch(TouchPhase::began, from);
		touch(TouchPhase::moved, to);
		touch(TouchPhase::ended, to);
		return heard;
	};
	EXPECT_EQ(swipe({150, 150}, {110, 110}), "bme"); // edges count; the clip node matters only at the start
	// An end outside the node is heard as a cancel. The next swipe starts on the node but outside
	// the clip node, which begins at 120, so nothing is heard.
	EXPECT_EQ(swipe({130, 130}, {151, 130}), "bmc");
	EXPECT_EQ(swipe({110, 110}, {110, 110}), "");
	node->setVisible(false);
	EXPECT_EQ(swipe({130, 130}, {130, 130}), "");
	node->setVisible(true);
	util::delTouch(*node);
	EXPECT_EQ(swipe({130, 130}, {130, 130}), "");
}

TEST_F(NodesTest, TouchesAsEvents)
{
	auto node = add(0, 0, 100, 100);
	std::string heard;
	auto listener = util::transferTouchEvent2Handler(*node, [&](const Value &event) {
		heard += event["name"].toText() + event["x"].toText() + "<" + event["prevX"].toText() + " ";
		// The answer to "began" decides whether the touch is taken: 60 is refused and its later
		// phases are not heard, 10 is taken.
		return event["x"].toInt() < 50;
	});
	for (int x : {60, 10}) {
		touch(TouchPhase::began, {double(x), 1});
		touch(TouchPhase::moved, {double(x + 5), 1});
		touch(TouchPhase::cancelled, {double(x + 5), 1});
	}
	// The former place comes only with "moved"; elsewhere it is missing and adds no text.
	EXPECT_EQ(heard, "began60< began10< moved15<10 cancelled15< ");
	director.touches().remove(listener);

	heard.clear();
	int clicks = 0;
	util::bindNodeTouchEvent(*node, {.onTouch = [&](TouchPhase phase, Point) { heard += "bmec"[static_cast<int>(phase)]; },
									 .clickListener = [&](Node &, Point) { clicks++; },
									 .isMultiTouches = true});
	for (auto [finger, phase] : {std::pair{0, TouchPhase::began}, {1, TouchPhase::began}, {1, TouchPhase::ended}})
		director.touches().touch(finger, phase, {5, 5});
	EXPECT_EQ(clicks, 0); // the second finger's end is none
	director.touches().touch(0, TouchPhase::ended, {5, 5});
	EXPECT_EQ(clicks, 1);
	EXPECT_EQ(heard, "bbee");
}

TEST_F(NodesTest, ClicksAndRestingFingers)
{
	auto node = add(0, 0, 100, 100);
	int clicks = 0;
	// A reference that keeps changing with the touch, so press reads it while the finger is still
	// down.
	util::TouchStatus &status =
		util::bindNodeTouchEvent(*node, {.clickListener = [&](Node &, Point) { clicks++; }, .interval = 0.1});
	auto press = [&](Point to, double seconds) {
		clicks = 0;
		touch(TouchPhase::began, {50, 50});
		touch(TouchPhase::moved, to);
		pass(seconds);
		EXPECT_EQ(status.began, Point(50, 50));
		EXPECT_EQ(status.isMoved, to.x > 60);
		touch(TouchPhase::ended, to);
		// Clicks that went on after the finger was lifted would be counted here too.
		pass(1);
		return clicks;
	};
	// A finger may stray by 10 units and still click; 11 make it a move, which also stops the
	// repeated clicks.
	EXPECT_EQ(press({60, 50}, 0), 1);
	EXPECT_EQ(press({61, 50}, 0), 0);
	EXPECT_EQ(press({61, 50}, 1), 0);
	// Ten intervals fit into the second, yet about five clicks are expected, with one more or less
	// allowed for the frames.
	EXPECT_NEAR(press({50, 50}, 1), 5, 1);
}

TEST_F(NodesTest, PlacesAgainstSizesAndNodes)
{
	auto node = add(0, 0, 20, 10), other = add(100, 100, 40, 40);
	util::alignNode(*node, {100, 50}, Anchor::TOP_LEFT, 20);
	// The margin counts from the upper left: x is 20, and the top is at 50 - 20 = 30, which puts
	// the lower edge at 20.
	EXPECT_EQ(node->box(), (engine::Rect{20, 20, 20, 10}));
	auto parent = add(10, 10, 0, 0);
	node->moveTo(*parent);
	util::alignRelative(*node, *other, {1, 1}, Point{0, 0}, {5, 0}); // its upper right to the other's lower left
	engine::Rect box = node->box();
	// The box is in the parent's space, so the parent's place of 10, 10 is added to compare it
	// with the other node's corner.
	EXPECT_EQ((Point{box.right() + 10, box.top() + 10}), (Point{105, 100}));

	auto inner = engine::make<Node>();
	inner->setContentSize(30, 30);
	inner->setPosition(200, 0);
	node->addChild(inner);
	// The inner node reaches from 200 to 230, far beyond its parent's own width of 20.
	EXPECT_EQ(util::calMaxBox(*parent).width, 230);
	EXPECT_EQ(util::findRealNode(parent), node);
}

TEST_F(NodesTest, CallsForAWhile)
{
	auto node = add(0, 0, 1, 1);
	std::string heard;
	util::scheduleInDuration(
		*node, [&](bool isLast, int index) { heard += std::to_string(index) + (isLast ? "!" : ""); }, 1, 0.25);
	// Three times the duration, to show that no call follows the last one. A delay of 0, below,
	// doesn't wait for a frame.
	pass(3);
	EXPECT_EQ(heard, "1234!");
	util::delayCall(*node, [&] { heard += "now"; }, 0);
	EXPECT_EQ(heard, "1234!now");
}

TEST_F(NodesTest, AShakenNodeReturnsExactly)
{
	test::TempFolder folder;
	engine::localSettingRead settings; // which tell whether the player wants calm
	auto node = add(0.1, 0.7, 1, 1);
	auto shaker = node->as<AnimShaker>();
	shaker->run(0.2, {.diff_max = 10, .diff_scale = 0.01});
	double farthest = 0;
	for (int i = 0; i < 30; i++) {
		director.frame(0.01);
		farthest = std::max(farthest, std::abs(node->getPositionX() - 0.1));
	}
	EXPECT_GT(farthest, 0);
	// The largest offset is 10 * 0.01.
	EXPECT_LE(farthest, 0.1);
	EXPECT_FALSE(shaker->isRunning());
	// Neither number has an exact binary form, so adding and subtracting offsets could drift; the
	// resting place has to be put back.
	EXPECT_EQ(node->getPosition(), (Point{0.1, 0.7}));
	settings.setItem("Game:Plot:BriefModel-integer", 2);
	shaker->run(5);
	EXPECT_FALSE(shaker->isRunning()) << "calm";
	settings.clear();
	shaker->run(5);
	director.frame(0.01);
	shaker->run(5); // from its resting place, not from where it was shaken to
	// The node leaves while it is shaken, and the frames after that must cope with it.
	node->removeFromParent();
	pass(0.1);
}

TEST_F(NodesTest, TweensSteppedByHand)
{
	double value = 0;
	int ends = 0;
	auto tween = util::ValueTo([&](double now) { value = now; }, 2, 4);
	tween.setFinishCb([&] { ends++; });
	tween.startWithDuration(nullptr, 0.5);
	tween.updateByTime(0.25);
	EXPECT_EQ(value, 3);
	// Far beyond the end: the value stops at 4 and the finish callback is called once.
	tween.updateByTime(9);
	EXPECT_EQ(value, 4);
	EXPECT_EQ(ends, 1);
	EXPECT_TRUE(tween.isFinish());
	auto instant = util::ValueTo([&](double now) { value = now; }, 2, 7);
	instant.updateByTime(0);
	EXPECT_EQ(value, 7);

	auto node = add(0, 0, 10, 10);
	node->setScale(2);
	util::ScaleTo(1, 3).update(node, 0.5);
	util::ScaleTo(1, 3).update(node, 0.5);
	// Each update adds its share to the scale the node has: (3 - 1) * 0.5 is 1, so 2 becomes 3 and
	// then 4.
	EXPECT_EQ(node->getScale(), 4);
	// The fade turns at 0.5, so a quarter and three quarters are both halfway between 255 and 170.
	for (auto [p, opacity] : {std::pair{0.25, 212.5}, {0.5, 170}, {0.75, 212.5}}) {
		util::FadeTimeTo(255, 170, 255, 0.5).update(node, p);
		EXPECT_EQ(node->getOpacity(), opacity);
	}
}
