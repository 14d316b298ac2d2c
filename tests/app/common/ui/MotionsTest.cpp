/*
 * Plays the motions of lists, bars, buttons, icons, bone effects and labels in a scene, and
 * compares the nodes with the state they should reach. Most tests build their nodes by hand, start
 * a motion, let time run with wait() and look at the nodes halfway, at the end, or both. What
 * happens when a motion is stopped, started twice or given new content matters as much as its
 * normal end. The last test needs no scene and checks the calendar sums alone.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/effects.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/valueAnimations.h"
#include "engine/draw/Sprite.h"
#include "engine/space/SceneTable.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct MotionsTest : test::Screens {
	// The scale of 2 and the places off the origin are there to be noticed: a motion that ends at
	// a standard scale or position fails in isAtRest.
	engine::NodeList column(size_t count)
	{
		engine::NodeList nodes;
		for (size_t i = 0; i < count; i++) {
			auto node = engine::make<engine::Node>();
			node->setContentSize(100, 50);
			node->setScale(2);
			node->setPosition(10, 50 * double(i));
			engine::director().scene().addChild(node);
			nodes.push_back(node);
		}
		return nodes;
	}
	// Expects node i where column() put it, so the list must keep its order. An empty entry counts
	// as at rest. Positions may differ by a rounding error, opacity and scale may not.
	static bool isAtRest(const engine::NodeList &nodes, double scale)
	{
		for (size_t i = 0; i < nodes.size(); i++)
			if (nodes[i] && (nodes[i]->getOpacity() != 255 || nodes[i]->getScale() != scale ||
							 std::hypot(nodes[i]->getPositionX() - 10, nodes[i]->getPositionY() - 50 * double(i)) > 1e-6))
				return false;
		return true;
	}
};

} // namespace

TEST_F(MotionsTest, ListsComeInAndAreAtRestHoweverThatEnds)
{
	struct Way {
		std::string name;
		std::function<void(const engine::NodeList &)> play;
		// The scale that the nodes end with. "spring" leaves them at 1, the others at the 2 they
		// came with.
		double scale = 2;
	};
	std::vector<Way> ways{{"grow", [](auto &nodes) { UIUtil::playScrollViewAction(nodes); }},
						  {"spring", [](auto &nodes) { UIUtil::playScrollViewActionStyle2(nodes); }, 1},
						  {"slide", [](auto &nodes) { UIUtil::playScrollViewActionStyle3(nodes); }},
						  {"rise", [](auto &nodes) { UIUtil::playScrollViewActionStyle4(nodes); }},
						  {"waves", [](auto &nodes) { UIUtil::playScrollTileAction(nodes, {.colNum = 3}); }}};
	for (auto &way : ways) {
		auto whole = column(7), stopped = column(7), shrinking = column(7);
		way.play(whole);
		// The last node must be hidden as soon as play returns, or it would be seen before its
		// turn.
		EXPECT_EQ(whole[6]->getOpacity(), 0) << way.name;
		wait(1);
		EXPECT_TRUE(isAtRest(whole, way.scale)) << way.name;

		way.play(stopped);
		// The list is left after 0.16 seconds, and starting another must bring it to rest at once,
		// without a further frame. Then a node is taken out of the running list, which must not
		// keep the others from arriving.
		wait(0.16);
		way.play(shrinking); // ends the other
		EXPECT_TRUE(isAtRest(stopped, way.scale)) << way.name;
		shrinking[3]->removeFromParent();
		wait(1);
		EXPECT_TRUE(isAtRest(shrinking, way.scale)) << way.name;
	}
}

TEST_F(MotionsTest, BarsClimbAndFallOverLevels)
{
	auto bar = engine::make<engine::ProgressBar>();
	engine::director().scene().addChild(bar);
	std::string told;
	auto full = [](int level) { return 100.0 * level; };
	// A level holds 100 times its number, so the bar goes from 50 of 100 to 150 of 300. That is
	// half a level, the whole of level 2 and another half. After one second half of this is done
	// and the bar stands in the middle of level 2. The callback comes once, not at each level.
	UIUtil::playBarChangeAction(
		{.bar = bar, .startLevel = 1, .startValue = 50, .toLevel = 3, .toValue = 150, .levelValue = full, .maxLevel = 4}, {},
		[&] { told += "up "; });
	wait(1); // half of the first, half of the second
	EXPECT_NEAR(bar->getPercent(), 50, 4);
	wait(1.2);
	EXPECT_EQ(told, "up ");
	EXPECT_DOUBLE_EQ(bar->getPercent(), 50);

	UIUtil::playBarChangeAction(
		{.bar = bar, .startLevel = 3, .startValue = 150, .toLevel = 2, .toValue = 20, .levelValue = full, .maxLevel = 4}, {},
		[&] { told += "down "; });
	wait(0.1);
	UIUtil::stopBarChangeAction();
	// Stopping jumps to the goal, 20 of the 200 in level 2, which is 10 percent, and the callback
	// is still called.
	EXPECT_DOUBLE_EQ(bar->getPercent(), 10);
	EXPECT_EQ(told, "up down ");

	UIUtil::playBarIncreaseAction({.bar = bar, .toPercent = 60});
	wait(0.25);
	// Halfway from the 10 where the bar stood to 60.
	EXPECT_NEAR(bar->getPercent(), 35, 3);
	wait(0.4);
	EXPECT_DOUBLE_EQ(bar->getPercent(), 60);
}

TEST_F(MotionsTest, WhatIsPressedGivesWayAndComesBackAsItWas)
{
	// Pressing gives 0.85 of the resting scale: 2 becomes 1.7, and a mirrored -1 becomes -0.85
	// while the height stays positive. A resting scale of 0 counts as 1, so in the last case the
	// mirroring is gone after the release.
	struct {
		double x, y, rest, pressed;
	} cases[] = {{1, 1, 0, 0.85}, {2, 2, 2, 1.7}, {-1, 1, -1, -0.85}, {-1, 1, 0, 0.85}}; // mirrored, as arrows are in Arabic
	for (auto &c : cases) {
		auto node = engine::make<engine::Node>();
		engine::director().scene().addChild(node);
		node->setScale(c.x, c.y);
		UIUtil::playButtonAction(node, engine::TouchPhase::began, {.defaultScale = c.rest});
		wait(0.1);
		EXPECT_DOUBLE_EQ(node->getScaleX(), c.pressed);
		EXPECT_DOUBLE_EQ(node->getScaleY(), std::abs(c.pressed));
		UIUtil::playButtonAction(node, engine::TouchPhase::ended, {.defaultScale = c.rest});
		wait(0.1);
		EXPECT_EQ(engine::Point(node->getScaleX(), node->getScaleY()), engine::Point(c.rest != 0 ? c.x : 1, c.y));
	}
}

TEST_F(MotionsTest, TheHourglassBesideACountdownTurns)
{
	auto row = engine::make<engine::Node>();
	auto glass = engine::make<engine::Sprite>("icon_hourglass"), other = engine::make<engine::Sprite>("icon_coin");
	auto label = engine::make<engine::Label>("", 20);
	for (const Ref<engine::Node> &one : {Ref<engine::Node>(glass), Ref<engine::Node>(other), Ref<engine::Node>(label)})
		row->addChild(one);
	engine::director().scene().addChild(row);
	for (int i = 0; i < 2; i++) { // twice is not faster
		label->as<TimeText>()->startCountdown(30);
		ZadaDShowCountDownIconAni(glass);
	}
	wait(1.75);
	EXPECT_NEAR(glass->getRotation(), 90, 15);
	EXPECT_EQ(other->getRotation(), 0);
	ZadaDShowCountDownIconAni(nullptr);
}

TEST_F(MotionsTest, EffectsOfAFiguresBonesAreMadeOnceAGroup)
{
	auto figure = engine::loadModel("et_eagle04"); // with a bone that it hasn't, too
	BoneEffects burning{{"tipLeft", {{.plist = "et_flame1_display.plist"}}}, {"tail", {{.plist = "et_flame1_display.plist"}}}};
	Ref<engine::Node> bone = figure->find("tipLeft");
	size_t bare = bone->getChildren().size();
	// The bone may have children of its own, so only those added since are counted.
	auto effects = [&] { return bone->getChildren().size() - bare; };
	auto isShown = [&] { return bone->getChildren().back()->isVisible(); };
	// The group's name ties these calls together. Hiding keeps the effect as an unseen child, and
	// creating it again shows that child instead of adding a second. Hiding with true removes it,
	// so the next call has to make a new one.
	ZadaDCreatePuEffect(*figure, burning, "wings");
	VellHidePuEffect(*figure, {"other", "wings"});
	EXPECT_EQ(effects(), 1u);
	EXPECT_FALSE(isShown());
	ZadaDCreatePuEffect(*figure, burning, "wings");
	EXPECT_EQ(effects(), 1u);
	EXPECT_TRUE(isShown());
	VellHidePuEffect(*figure, {"wings"}, true);
	EXPECT_EQ(effects(), 0u);
	ZadaDCreatePuEffect(*figure, burning, "wings");
	EXPECT_EQ(effects(), 1u);
}

TEST_F(MotionsTest, LongNamesAreCutOrPassBy)
{
	auto name = engine::make<engine::Label>("Bartholomew of the Seven Silver Rivers", 20);
	engine::director().scene().addChild(name);
	name->setDimensions(160, 30);
	auto cut = name->as<LabelOmission>();
	EXPECT_TRUE(cut->isOmission());
	EXPECT_TRUE(name->getString().starts_with("Barth") && name->getString().ends_with("...")) << name->getString();
	// The omission follows later texts too: this one fits into 160 and stays whole.
	name->setString("Tom");
	EXPECT_FALSE(cut->isOmission());
	EXPECT_EQ(name->getString(), "Tom");

	auto news = engine::make<engine::Label>("The merchant has come, and nobody knows how long he will stay", 20);
	news->setAnchorPoint({0, 0.5});
	engine::director().scene().addChild(news);
	// What sticks out of a window 120 wide is the distance to go. It is also the last argument of
	// the call, so the expected times don't depend on the width of the letters: half the way after
	// 1.5 seconds, all of it after 2.5.
	double way = news->getContentSize().width - 120;
	ZadaDCreateScrollLabel(news, 120, way);
	wait(1.5);
	EXPECT_NEAR(news->getPositionX(), -way / 2, way / 20);
	wait(1);
	EXPECT_NEAR(news->getPositionX(), -way, 1);
	news->setString("Nothing new");
	EXPECT_EQ(news->getPositionX(), 0);

	auto title = engine::make<engine::Label>("Tom", 20);
	engine::director().scene().addChild(title);
	title->setHAlign(engine::HAlign::centre);
	title->setDimensions(120, 30);
	title->setPosition(300, 100);
	ZadaDCreateScrollLabel(title, 120, 20);
	EXPECT_NEAR(title->box().x + title->box().width / 2, 300, 1); // what fits stays in the middle
	title->setString("Bartholomew of the Seven Silver Rivers");
	// A text that is too long begins at the window's left edge, 300 - 120 / 2 = 240.
	EXPECT_NEAR(title->box().x, 240, 1);
}

TEST(TimeToolsTest, DaysBeginAtMidnightAndWeeksOnMonday)
{
	constexpr TimeTools::Time wednesday = 1766534400, hour = TimeTools::ONEHOUR, day = TimeTools::ONEDAY; // 24 December 2025
	EXPECT_EQ(TimeTools::ConversionTimeToTime_TomorrowZero(wednesday + 5 * hour), wednesday + day);
	// These times lie between Monday, two days before, and Sunday, four days after, so the next
	// week begins five days after that Wednesday. The midnight of a Monday already belongs to the
	// new week, so it leads to the Monday after it.
	for (auto time : {wednesday, wednesday + 5 * hour, wednesday + 4 * day, wednesday - 2 * day})
		EXPECT_EQ(TimeTools::ConversionTimeToTime_NextWeekZero(time), wednesday + 5 * day);
	EXPECT_EQ(TimeTools::ConversionTimeToTime_NextWeekZero(wednesday + 5 * day), wednesday + 12 * day);
}
