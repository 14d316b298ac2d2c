/*
 * Opens the screens that show skeleton figures and checks the figures themselves: their animation,
 * skin, position and time scale. A screen is opened by name, its node is looked up in the scene,
 * and the first skeleton below that node is taken as its figure. The last test goes through
 * further screens just to see that each has a figure and closes.
 */
#include "engine/draw/Groups.h"
#include "engine/media/Skeleton.h"
#include "engine/widget/EditBox.h"
#include "support/Screens.h"

using namespace engine;

struct FiguresTest : test::Screens {
	void open(const char *screen)
	{
		game::gUIMgr->showTip(screen);
		wait(0.5);
	}
	template <class T> Ref<T> found(const char *name) { return director().scene().find<T>(name); }
	// Searches depth first: the node itself, then each child with all that lies below it. The
	// first skeleton met is returned, and an empty Ref if there is none, so callers check it
	// before use.
	static Ref<Skeleton> figureIn(Node &node)
	{
		if (auto *figure = dynamic_cast<Skeleton *>(&node))
			return figure;
		for (auto &child : NodeList(node.getChildren()))
			if (auto figure = figureIn(*child))
				return figure;
		return {};
	}
};

TEST_F(FiguresTest, AvatarsAreFoundByTheirNamesAndMove)
{
	open("testAvatar");
	ASSERT_TRUE(found<EditBox>("inputFilter"));
	tap("inputFilter");
	// The letters arrive as key presses and not through setString, so the tap before has to give
	// the field the focus.
	for (const char *letter : {"w", "o", "l", "f"})
		director().touches().key({.text = letter});
	wait(0.3);
	tap("testAvatar/btnChoose");
	EXPECT_EQ("    103000002", text("currAvatarIDLabel"));
	auto figure = figureIn(*found<Node>("avatarPalaceView"));
	ASSERT_TRUE(figure);
	EXPECT_EQ("idle", figure->getCurrentAnimation());
	for (auto [group, z] : {std::pair("battle_effect_01", -100), {"battle_effect_02", 10000}}) { // where its effects are drawn
		Node *place = director().groups().anchorOf(*figure, director().groups().named(group), nullptr);
		ASSERT_TRUE(place) << group;
		EXPECT_EQ(z, place->getLocalZOrder());
	}
}

TEST_F(FiguresTest, PartsAndSkinsAreExchanged)
{
	open("testSpineReplaceGW");
	auto figure = figureIn(*found<Node>("testSpineReplaceGW"));
	ASSERT_TRUE(figure);
	EXPECT_EQ("hero_10044", figure->getSkin());
	EXPECT_EQ((std::vector<std::string>{"hero_10044", "monster_20066", "monster_20067"}), figure->getSkinNames());
	// The animation is set before the skin, so that the check below shows that a change of skin
	// leaves it running.
	figure->setAnimation(0, "attack", true);
	figure->setSkin("monster_20066");
	EXPECT_EQ("attack", figure->getCurrentAnimation());
}

TEST_F(FiguresTest, AFingerMovesTheFigureAndItsEndStopsOrWakesIt)
{
	open("testRenderTexture");
	auto container = found<Node>("testRenderTexture")->find<Node>("container");
	auto figure = figureIn(*container);
	actor().drag({320, 400}, {360, 470});
	// The container follows the finger: from 320 to 360 is 40 across, from 400 to 470 is 70 up,
	// give or take 1.
	EXPECT_NEAR(40, container->getPositionX(), 1);
	EXPECT_NEAR(70, container->getPositionY(), 1);
	// Letting go after a drag has stopped the figure; the tap below, which moves nothing, sets it
	// going again.
	EXPECT_EQ(0, figure->getTimeScale());
	tap(Point{320, 400});
	EXPECT_EQ(1, figure->getTimeScale());
}

// What each of them needs is there, and closing it in the midst of a movement harms nobody.
TEST_F(FiguresTest, AllScreensOfFiguresOpenAndClose)
{
	for (const char *screen : {"testSpine", "testSpineAnimation", "testSpineReplace", "testSpineAttachEffect", "testSpineUIEfx",
							   "testRenderTexture"}) {
		open(screen);
		ASSERT_TRUE(found<Node>(screen)) << screen;
		EXPECT_TRUE(figureIn(*found<Node>(screen))) << screen;
		tap(std::string(screen) + "/btnBack");
		wait(0.5);
		EXPECT_FALSE(found<Node>(screen)) << screen;
	}
}
