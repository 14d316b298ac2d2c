/*
 * Spends 1600 crystals on the server's side, which brings VIP 2 and a hint of presents, then opens
 * the view from the VIP button, takes them all and expects the hint to be gone and the items
 * delivered.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

struct VipViewsTest : test::Game {};

TEST_F(VipViewsTest, TheBadgeLeadsToThePresents)
{
	logIn();
	EXPECT_FALSE(ctrl<HintCtrl>().hasHint(gHintType::VIP_REWARD)); // Mira has had that of her level
	server::Player &mira = *server().player("player");
	mira.pay({{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, 1600}});
	wait(0.5);
	EXPECT_TRUE(ctrl<HintCtrl>().hasHint(gHintType::VIP_REWARD));
	tap("btnVip");
	ASSERT_TRUE(waitFor("VipInfoView"));
	EXPECT_EQ(text("VipInfoView/labLevel"), "VIP 2");
	wait(1);
	tap("btnAll");
	wait(3);
	EXPECT_FALSE(ctrl<HintCtrl>().hasHint(gHintType::VIP_REWARD));
	EXPECT_EQ(mira.count({ResourceTypeEnum::ITEM, 226080001}), 12);
}
