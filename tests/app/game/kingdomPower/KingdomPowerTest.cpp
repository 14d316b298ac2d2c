#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "server/PlayerEnum.h"
#include "support/Game.h"

using namespace game;

struct KingdomPowerTest : test::Game {};

TEST_F(KingdomPowerTest, ThePagesPartsMakeTheWholeAndLeadThere)
{
	logIn();
	tap("btnPower");
	ASSERT_TRUE(waitFor("KingdomPowerMainView"));
	EXPECT_EQ(text("KingdomPowerMainView/labTotal"), "7,856");
	int64_t sum = 0;
	for (const Value &one : server().player("player")->state("kingdomPowerSync")["powers"].items())
		sum += one["value"].toWhole();
	EXPECT_EQ(sum, ctrl<KingdomPowerCtrl>().getTotalPower());
	EXPECT_EQ(text("labSource"), "Heroes"); // the strongest

	constexpr int64_t guards = 9000;
	server().push(
		"kingdomPowerSync",
		Value::table({{"powers", Value::list({Value::table({{"type", int(KingdomPowerEnum::GUARD)}, {"value", guards}})})},
					  {"highest", 0}}));
	wait(0.5);
	EXPECT_EQ(text("KingdomPowerMainView/labTotal"), "16,476");
	EXPECT_EQ(text("labSource"), "Barracks");
	wait(1);
	tap("btnGo");
	EXPECT_TRUE(waitFor("GuardMainView"));
}
