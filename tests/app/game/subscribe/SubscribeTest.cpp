/*
 * Buys a subscription in its box and fetches the first present, then lets two days pass on the
 * server: on the next day there is a present again, and the one that nobody fetched turns up among
 * the rewards left waiting.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

struct SubscribeTest : test::Game {};

TEST_F(SubscribeTest, ASubscriptionIsBoughtAndBringsAPresentADay)
{
	logIn();
	auto crystals = [this] { return server().player("player")->count({.id = game::ResourceIDEnum::CRYSTAL}); };
	game::gUIMgr->showBox("SubscribeNewMainView");
	wait(1);
	EXPECT_EQ(text("SubscribeNewMainView/labState"), "Not running yet");
	tap("SubscribeNewMainView/btnBuy");
	wait(4);
	EXPECT_EQ(text("SubscribeNewMainView/labState"), "30 more days");
	int64_t before = crystals();
	tap("SubscribeNewMainView/btnGet");
	wait(3);
	EXPECT_EQ(crystals(), before + 50);
	EXPECT_FALSE(game::ctrl<game::SubscribeCtrl>().canGet()); // one a day
	server().pass(86400);
	wait(1);
	EXPECT_TRUE(game::ctrl<game::SubscribeCtrl>().canGet());
	// btnGet wasn't tapped on the day that ends here, so its present has to move to
	// leftRewardSync.
	server().pass(86400);
	wait(1);
	constexpr int ticket = 227010001;
	int64_t waiting = 0;
	for (const engine::Value &item : server().player("player")->state("leftRewardSync")["reward"].items())
		waiting += item["id"] == ticket ? item["count"].toWhole() : 0;
	EXPECT_EQ(waiting, 1) << "a day that is paid for isn't lost";
}
