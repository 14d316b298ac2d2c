/*
 * Plays real battles and reads the node tree to see that the land behind them moves on with the
 * fight and fits the screen. The fixture measures the walk by the ground's texture offset and by
 * the heights of the plants. The last test needs no battle, as it asks for the camera's angle
 * directly.
 */
#include "app/game/commonView/figures/BattleWorld.h"

#include "app/game/battleView/BattleScene.h"
#include "engine/draw/Program.h"
#include "engine/space/World3D.h"
#include "support/BattlePlayer.h"

using engine::Node;

namespace {

struct BattleWorldTest : test::Battle {
	engine::Ref<Node> node(const char *name) { return view().node.find(name); }
	double walked()
	{
		return -std::get<std::array<float, 4>>(node("Plane_Ground")->getProgramState()->uniforms().at("_MainTex_ST"))[3];
	}
	double nearestPlant()
	{
		double least = 1e9;
		for (auto &plant : node("Wayside")->getChildren())
			least = std::min(least, plant->getPositionY());
		return least;
	}
};

} // namespace

TEST_F(BattleWorldTest, OneWalksOnFromWaveToWave)
{
	begin(100);
	EXPECT_TRUE(node("nodeWorld")->isShown());
	EXPECT_FALSE(node("bg_qx_top")->isShown());
	EXPECT_FLOAT_EQ(walked(), 0.65); // up to the first enemies
	auto plant = node("Wayside")->getChildren()[0];
	double before = plant->getPositionY();
	while (view().battleCount == 1 && !game::BattleActor::isOver())
		player().playRound();
	ASSERT_TRUE(player().waitForTurn());
	EXPECT_FLOAT_EQ(walked(), 1.3);
	// A plant may be put back 81 further up on the way. Sinking 15.6 then reads as 15.6 - 81 =
	// -65.4, and the 81 added before fmod makes it 15.6 again.
	EXPECT_NEAR(std::fmod(before - plant->getPositionY() + 81, 81), 0.65 * 24, 1e-3); // what grows there stays in its place
	EXPECT_GE(nearestPlant(), 7);

	view().scene->playShakerEffect(0.2, 10);
	wait(0.1);
	if (node("Camera")->getPosition() == engine::Point()) // it may pass there by chance
		wait(0.03);
	EXPECT_NE(node("Camera")->getPosition(), engine::Point());
	wait(0.2);
	EXPECT_EQ(node("Camera")->getPosition(), engine::Point());
}

TEST_F(BattleWorldTest, AFlatLandCoversTheScreenAndShowsThePartThatCounts)
{
	begin(100);
	engine::director().setScreen({1400, 900});
	view().scene->showScene(103004199); // its top
	EXPECT_FALSE(node("nodeWorld")->isShown());
	auto land = node("bg_qx_top");
	engine::Size size = land->getContentSize(), screen = land->getParent()->getContentSize();
	EXPECT_NEAR(size.width / size.height, 640.0 / 1136, 0.01);
	EXPECT_GE(size.width, screen.width - 0.1);
	// On a screen this wide the picture is taller than the view, so the anchor decides which edge
	// is cut off.
	EXPECT_NEAR(land->getPositionY() + size.height / 2, screen.height, 0.1);
	view().scene->setSceneResVAnchor(game::BattleDef::SceneResVAnchorType::Bottom);
	EXPECT_NEAR(land->getPositionY(), size.height / 2, 0.1);
}

TEST(BattleWorldView, WiderScreensSeeMoreAtTheSides)
{
	auto angle = [](double width, double height) {
		return game::BattleWorld::getVerticalFieldOfView({640, 960}, {width, height});
	};
	EXPECT_NEAR(angle(750, 1000), 47.22, 0.01);
	EXPECT_NEAR(angle(640, 960), 40.59, 0.01);
	// Against 640 x 960 the tangent of half the angle grows from 0.370 to 0.438, just as the
	// aspect falls from 0.667 to 0.5625, so the width seen stays the same.
	EXPECT_NEAR(angle(1080, 1920), 47.34, 0.01);
}
