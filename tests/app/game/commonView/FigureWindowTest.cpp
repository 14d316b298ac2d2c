/*
 * Stands the palace figures of five avatars, one after the other, in a window of 230 by 400 and
 * checks that the box around each stays inside at both sides and at the top.
 */
#include "app/game/commonView/figures/gameUnitViews.h"
#include "engine/node/Director.h"
#include "support/Game.h"

struct FigureWindowTest : test::Game {};

// Wings, staffs and tall hats are as much of a hero as his face.
TEST_F(FigureWindowTest, NobodyIsCutByTheWindowHeStandsIn)
{
	auto window = engine::make<engine::Node>(), place = engine::make<engine::Node>();
	window->setContentSize(230, 400);
	window->setClippingEnabled(true);
	window->addChild(place);
	place->setPosition(115, 10);
	place->setScale(0.6);
	auto view = game::gameUnitViewsUtils::createAvatarPalaceView();
	place->addChild(view->getNode());
	engine::director().scene().addChild(window);
	for (int avatar : {101000020, 101000022, 101000018, 101000003, 101000001}) {
		game::gameUnitViewsUtils::updateAvatarPalaceView(*view, avatar);
		// Brings the box into the window's coordinates: 650 above the place's origin comes out as
		// 650 * 0.6 + 10 = 400, just the upper edge.
		engine::Rect all = place->transform().box(view->getViewNode()->getStandingBox());
		EXPECT_GE(all.x, 0) << avatar;
		EXPECT_LE(all.x + all.width, 230) << avatar;
		EXPECT_LE(all.y + all.height, 400) << avatar;
		// An empty figure would pass the limits above, so some real height is asked for too.
		EXPECT_GT(all.height, 150) << avatar;
	}
	window->removeFromParent();
}
