/*
 * Follows a player through a day in the shop: the free card, a purchase whose answer is lost, a
 * double click, a paid refresh and the new goods at midnight. After the steps that touch it, the
 * purse on the server is compared, so nothing may be charged twice. The steps build on each other:
 * the coins are reckoned from the sum before the first card.
 */
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ShopCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/widget/ScrollView.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

#include <algorithm>

using namespace game;

namespace {

struct ShopTest : test::Game {
	int64_t count(int type, int64_t id) { return server().player("player")->count({type, id}); }
	int64_t coins() { return count(ResourceTypeEnum::PVE_COIN, ResourceIDEnum::PVE_COIN); }
	int64_t crystals() { return count(ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL); }
	bool hasDot() { return ctrl<HintCtrl>().hasHint(gHintType::SHOP_MAIN); }
};

} // namespace

TEST_F(ShopTest, WhatIsFreePutsOutTheOnlyDotAndNobodyPaysTwice)
{
	logIn();
	EXPECT_TRUE(hasDot());
	tapSystem(SystemDef::SystemID::SHOP);
	ASSERT_TRUE(waitFor("ShopMainView"));
	wait(1);
	int64_t before = coins();
	tap("ShopMainView/btnBuy"); // the first card is free
	wait(1);
	EXPECT_FALSE(hasDot());
	EXPECT_EQ(coins(), before);

	server().add({.request = "shopBuy", .late = 60}); // heard, but never answered
	tap("ShopMainView/btnBuy");                       // the tome stands next
	wait(1);
	server().dropAfter(0);
	wait(12);
	EXPECT_EQ(coins(), before - 60);
	EXPECT_EQ(text("ShopMainView/labNote"), "More tomorrow");
	tap("ShopMainView/btnBuy"); // now the folder, for which she hasn't enough
	wait(1);
	EXPECT_TRUE(isShown("TipsMainViews"));
	gUIMgr->closeByName("TipsMainViews", true);
	wait(1);

	auto goods = ctrl<ShopCtrl>().getShelf(1).goods;
	// Goods that may be bought only once would stop the second click by their limit and prove
	// nothing about the double click. goods is a copy, so many stays valid when the shelf changes.
	auto many = std::ranges::find_if(goods, [](const auto &one) { return one.limit > 1 && one.bought == 0; });
	ASSERT_NE(many, goods.end());
	auto list = actor().find("ShopMainView/scrollView")->as<commonAutoScrollList>();
	// The offset counts from 0 and the children here from 1: the first goods are child 1.
	engine::Ref<engine::Node> buy = list->getChildByIndex(int(many - goods.begin()) + 1)->find("btnBuy");
	for (int i = 0; i < 2; i++, wait(0.1)) // a double click
		actor().tap(buy->toWorld({20, 20}));
	wait(1);
	// 60 for the tome and one single price for the two clicks.
	EXPECT_EQ(coins(), before - 60 - Cost::from(many->price).count);

	int64_t gems = crystals();
	tap("ShopMainView/btnRefresh");
	wait(1);
	tap("ItemBuyTip/btnDefine");
	wait(1);
	// The refresh costs 20 crystals, which the box asks about first. The button is gone
	// afterwards.
	EXPECT_EQ(crystals(), gems - 20);
	EXPECT_FALSE(isShown("ShopMainView/btnRefresh"));
	EXPECT_FALSE(hasDot());

	gUIMgr->navigateBack();
	ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::SHOP_HERO_SOUL);
	wait(1);
	EXPECT_EQ(text("ShopMainView/labNote"), "1 left today");
	constexpr int duelCoins = 30, duelCoinsID = 10030;
	int64_t purse = count(duelCoins, duelCoinsID);
	server().pass(86400); // midnight, while it is open
	wait(0.5);
	// The screen still shows yesterday's goods. The tap must neither buy them nor whatever has
	// taken their place, so the purse stays as it was.
	tap("ShopMainView/btnBuy");
	wait(0.1);
	EXPECT_EQ(text("PromptStationTip"), "These goods are gone. There are new ones.") << "nobody has seen them yet";
	EXPECT_EQ(count(duelCoins, duelCoinsID), purse);
	wait(1);
	EXPECT_TRUE(hasDot());
}
