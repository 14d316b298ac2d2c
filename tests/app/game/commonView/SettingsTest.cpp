#include "app/common/ui/UIMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"
#include "support/Game.h"

using namespace game;

struct SettingsTest : test::Game {
	std::string bar() // the picture of the lower one
	{
		return static_cast<engine::Sprite &>(*actor().find("MainBottomView/bgBottom")).getSpriteFrame()->name;
	}
};

TEST_F(SettingsTest, TheBarsAreAsThePlayerWantsThemFromTheNextLoginOn)
{
	logIn();
	EXPECT_EQ(bar(), "bg_top_01");
	gUIMgr->showBox("SettingMainView");
	wait(0.5);
	tap("btnSkin");
	wait(0.2);
	EXPECT_EQ(actor().find("btnSkin")->as<engine::Button>()->getTitleText(), "Oak");
	end();
	start();
	logIn();
	EXPECT_EQ(bar(), "bg_top_oak");
}
