/*
 * Has looks made, worn, taken off and run out at the tailor's, for the lord and for a hero. Cloth
 * and silk are given on the server, the screens are worked by taps, and the outcome is checked on
 * three sides: the labels and pictures, the client's controllers and the server's player. The
 * second test also has requests refused, delayed and cut off.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "engine/draw/Sprite.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

namespace {

constexpr int64_t coat = 870100005, admiral = 870700002, cloth = 225020002, silk = 226040001, day = 86400;
constexpr int Rime = 200100002;

struct TailorTest : test::Game {
	server::Player &lord() { return *server().player("player"); }
	void openLook(int64_t id)
	{
		gUIMgr->showBox("TailorSkinHandbook", Value::table({{"skinID", id}, {"lookID", id}}));
		wait(0.5);
	}
	// A name that isn't found gives an empty string. One that is found must belong to a Sprite, as
	// the cast doesn't check it.
	std::string pictureOf(const char *sprite)
	{
		auto found = actor().find(sprite);
		return found ? static_cast<engine::Sprite &>(*found).getSpriteFrame()->name : "";
	}
};

} // namespace

TEST_F(TailorTest, ALookIsMadeWornAndRunsOut)
{
	logIn();
	lord().give({{ResourceTypeEnum::ITEM, cloth, 10}});
	wait(0.3);
	std::string usual = pictureOf("nodeFace/iconPlayerHead");
	tapSystem(65);
	wait(0.5);
	EXPECT_TRUE(isShown("TailorMainView/nodeLock"));
	openLook(coat);
	tap("btnProduce");
	wait(0.5);
	EXPECT_TRUE(ctrl<SkinCtrl>().haveSkin(coat));
	EXPECT_TRUE(isShown("TailorSkinHandbook/btnProduce")) << "it can be made to last longer";
	EXPECT_EQ(text("TailorSkinHandbook/labTime"), "7d 0h left");
	tap("btnGet");
	wait(0.5);
	EXPECT_EQ(text("PlayerDressView/labName"), "Traveller's Coat");
	tap("btnWear");
	wait(0.5);
	EXPECT_EQ(lord().lord().suitID, coat);
	EXPECT_TRUE(isShown("PlayerDressView/iconWorn"));
	// The coat lasts 7 days from its making. Two days and a few seconds of waiting leave a little
	// under 5 days, shown as 4d 23h; the five days passed further down bring it to its end.
	server().pass(2 * double(day));
	wait(2);
	EXPECT_EQ(text("PlayerDressView/labItemLimit"), "4d 23h");
	gUIMgr->closeAllExcept("MainCityView");
	wait(0.5);
	EXPECT_EQ(pictureOf("nodeFace/iconPlayerHead"), "Avatar_head_queen_2_wears_15");

	server().pass(5 * double(day));
	wait(2);
	EXPECT_FALSE(ctrl<SkinCtrl>().haveSkin(coat));
	EXPECT_EQ(lord().lord().suitID, 0);
	EXPECT_EQ(ctrl<PlayerDressCtr>().getMyHeadIcon(), usual);
}

TEST_F(TailorTest, WhatGoesWrongAtTheTailors)
{
	logIn();
	openLook(admiral);
	tap("btnProduce"); // there isn't enough
	wait(0.5);
	EXPECT_TRUE(isShown("TipsMainViews"));
	gUIMgr->closeByName("TipsMainViews");
	lord().give({{ResourceTypeEnum::ITEM, cloth, 20}, {ResourceTypeEnum::ITEM, silk, 20}});
	wait(0.5);

	int64_t before = lord().count({ResourceTypeEnum::ITEM, cloth});
	// There is enough cloth and silk by now, so this refusal comes from the server alone, and the
	// button must stay for another try.
	server().add({.request = "skinUnlock", .error = "NOT_ENOUGH"});
	tap("btnProduce");
	wait(0.5);
	EXPECT_TRUE(isShown("TailorSkinHandbook/btnProduce"));
	// The answer is held back, so the second tap comes while the first request is still open. The
	// look costs 6 cloth; paying twice would take 12.
	server().add({.request = "skinUnlock", .late = 1});
	tap("btnProduce");
	tap("btnProduce"); // pays once
	wait(2);
	EXPECT_EQ(lord().count({ResourceTypeEnum::ITEM, cloth}), before - 6);
	EXPECT_FALSE(isShown("TailorSkinHandbook/btnProduce"));
	EXPECT_EQ(text("TailorSkinHandbook/labHasTip"), "It hangs in your wardrobe.");

	tap("btnGet");
	wait(0.5);
	server().add({.request = "skinWear", .late = 60}); // heard, but never answered
	tap("btnWear");
	server().dropAfter(0);
	wait(12); // the link heals, and the screen shows what the server knows
	EXPECT_TRUE(isShown("HeroSkinShow/iconWorn"));
	EXPECT_EQ(ctrl<heroCtrl>().getHeroAvatarID(Rime), 101310002);
	// On a look that is already worn the same button takes it off, which the server keeps as skin
	// 0.
	tap("btnWear");
	wait(0.5);
	EXPECT_EQ(lord().lord().hero(Rime)->skinID, 0);
	EXPECT_FALSE(isShown("HeroSkinShow/iconWorn"));
}
