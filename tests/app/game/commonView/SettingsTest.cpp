/*
 * Plays through the settings box: choosing a skin for the bars, choosing a language and redeeming
 * a code. Each test logs in, opens the box by its name, taps as a player would and reads the
 * sprites and texts that are then on the screen. The waits between the steps let boxes open and
 * answers arrive, and a tap needs its box to be there.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Json.h"
#include "engine/files/Table.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "support/Game.h"

using namespace game;

struct SettingsTest : test::Game {
	std::string bar(const char *part = "bgBottom") // a picture of the lower one
	{
		return static_cast<engine::Sprite &>(*actor().find("MainBottomView")->find(part)).getSpriteFrame()->name;
	}
};

TEST_F(SettingsTest, TheBarsAreAsThePlayerWantsThem)
{
	logIn();
	EXPECT_EQ(bar(), "bg_top_01");
	EXPECT_EQ(bar("icon"), "btn_maincity_06.png"); // the city, which is shown
	gUIMgr->showBox("SettingMainView");
	wait(0.5);
	tap("btnSkin");
	wait(0.2);
	EXPECT_EQ(actor().find("btnSkin")->as<engine::Button>()->getTitleText(), "Oak");
	gUIMgr->closeByName("SettingMainView");
	wait(0.5);
	EXPECT_EQ(bar(), "bg_top_oak");
	EXPECT_EQ(static_cast<engine::Sprite &>(*actor().find("bgHead")).getSpriteFrame()->name, "bg_cityplate_oak");
	// The client is ended and started anew, so the skin must come from what was kept and not from
	// memory.
	end();
	start();
	logIn();
	EXPECT_EQ(bar(), "bg_top_oak");
	EXPECT_EQ(bar("icon"), "icon_castle");
}

TEST_F(SettingsTest, TheLanguageIsChosenFromAList)
{
	logIn();
	gUIMgr->showBox("SettingMainView");
	wait(0.5);
	EXPECT_EQ(text("SettingMainView/txtTitle"), "SETTINGS");
	tap("btnLanguage");
	wait(0.5);
	auto german = actor()
					  .find("LanguageSwitchView/scrollView")
					  ->as<commonAutoScrollList>()
					  ->getChildByIndex(2)
					  ->find<engine::Button>("btnLanguage");
	EXPECT_EQ(german->getTitleText(), "Deutsch");
	german->simulateClick();
	wait(0.5);
	EXPECT_FALSE(isShown("LanguageSwitchView"));
	EXPECT_EQ(text("SettingMainView/txtTitle"), "OPTIONEN");
	EXPECT_EQ(actor().find("btnLanguage")->as<engine::Button>()->getTitleText(), "Deutsch");
}

TEST_F(SettingsTest, ACodeBringsItsPresentAndIsAskedForOnlyWhileOneCounts)
{
	logIn();
	gUIMgr->showBox("SettingMainView");
	wait(0.5);
	EXPECT_FALSE(isShown("btnCode"));
	Value codes = server().world().table("redeem_code"); // shared
	codes.set("LARKSONG", Value::table({{"reward", Value::list({Value::list({1, 10001, 500})})}}));
	// The code was added without telling the client, which learns of it when it logs in again
	// after the lost link.
	server().dropAfter(0);
	wait(12);
	tap("btnCode");
	wait(0.5);

	auto enter = [&](const char *code) {
		auto field = actor().find("inputCode")->as<engine::EditBox>();
		// Emptied first, or the second code would be typed behind the first one.
		field->setString("");
		field->openKeyboard();
		engine::director().touches().key({.text = code});
		tap("btnRedeem");
	};
	int64_t gold = server().player("player")->count({1});
	enter("lark");
	wait(1);
	EXPECT_EQ(text("labProblem"), "There is no such code.");
	// Small letters are accepted for a code that is stored in capitals.
	enter("larksong");
	tap("btnRedeem"); // once more, before the answer is there
	ASSERT_TRUE(waitFor("GetItemViewNew"));
	tapBeside();
	wait(1);
	EXPECT_FALSE(isShown("ExchangeCodeView"));
	// Exactly one reward of 500, although the button was tapped twice.
	EXPECT_EQ(server().player("player")->count({1}), gold + 500);
}
