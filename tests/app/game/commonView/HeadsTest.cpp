#include "app/common/ui/UIUtil.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/PlayerDressCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "support/Game.h"

using namespace game;

struct HeadsTest : test::Game {};

TEST_F(HeadsTest, LordsLookAsTheyAreDressed)
{
	struct {
		int headID, suitID, imageHeadID;
		const char *icon;
	} cases[] = {{0, 0, 0, ""},
				 {0, 0, 5, "Avatar_head_king_5"},
				 {2, 2, 2, "Avatar_head_queen_2"},
				 {1, 101, 2, "Avatar_head_king_3"},     // the suit hides who wears it
				 {101, 101, 2, "Avatar_head_king_4"},   // and a head of its own the suit's
				 {0, 0, 999, "Avatar_head_king_1"}};
	for (auto &one : cases)
		EXPECT_EQ(PlayerDressCtr::getHeadIconFromDress(one.headID, one.suitID, one.imageHeadID), one.icon);
}

TEST_F(HeadsTest, AnyNodeBecomesAHerosHead)
{
	logIn();
	auto place = make<Node>();
	place->setContentSize(48, 48);
	auto *head = place->as<heroHeadBox>();
	head->initData(200100002);
	EXPECT_EQ(place->find<Label>("labLevel")->getString(), "20");
	EXPECT_LE(place->getChildren()[0]->getScale(), 0.5); // it fits into the node
	int tapped = 0;
	head->setHandle([&](const Hero &hero) { tapped = hero.getHeroID(); });
	place->find<Button>("btnTouch")->simulateClick();
	EXPECT_EQ(tapped, 200100002);
	head->init(nullptr);
	place->find<Button>("btnTouch")->simulateClick();
	EXPECT_FALSE(place->find("nodeHead")->isVisible());
	place->dispose();
}
