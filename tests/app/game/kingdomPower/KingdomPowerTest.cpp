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

	auto guardsAre = [this](int64_t power, int64_t highest) {
		server().push(
			"kingdomPowerSync",
			Value::table({{"powers", Value::list({Value::table({{"type", int(KingdomPowerEnum::GUARD)}, {"value", power}})})},
						  {"highest", highest}}));
		wait(0.5);
	};
	guardsAre(9000, 0);
	EXPECT_EQ(text("KingdomPowerMainView/labTotal"), "16,476");
	EXPECT_EQ(text("labSource"), "Barracks");
	wait(1);
	tap("btnGo");
	EXPECT_TRUE(waitFor("GuardMainView"));

	tap("btnBack");
	wait(1);
	tap("btnTagNormal"); // the last one: milestones
	wait(0.5);
	guardsAre(0, 16476);
	EXPECT_EQ(text("KingdomPowerMainView/labTotal"), "7,476");
	EXPECT_EQ(text("labHighest"), "11,424 to go") << "what he had once still counts, and the next one is as far as it is now";
}

TEST_F(KingdomPowerTest, TheBannerTellsWhatThisDeedHasBroughtAndNotWhatWasSeenElsewhere)
{
	logIn();
	auto &power = ctrl<KingdomPowerCtrl>();
	int64_t heroes = power.getPower(KingdomPowerEnum::HERO);
	auto grow = [&](int64_t gain, double later) {
		wait(later);
		heroes += gain;
		Value part = Value::table({{"type", int(KingdomPowerEnum::HERO)}, {"value", heroes}});
		server().push("kingdomPowerSync", Value::table({{"powers", Value::list({part})}, {"highest", 0}}));
		wait(0.1);
	};
	auto told = [&] { return power.getPowerListAdd({KingdomPowerEnum::HERO, KingdomPowerEnum::COUNCIL}); };
	grow(400, 0); // on the heroes' own page
	grow(15, 5);
	grow(7, 0.2); // one deed may be told in two parts
	EXPECT_EQ(told(), 22);
	EXPECT_EQ(told(), 0);
	grow(400, 5);
	power.keepRecord(); // a box in which he rises twice
	grow(10, 5);
	grow(20, 5);
	EXPECT_EQ(told(), 30);
	grow(400, 5);
	wait(600);
	EXPECT_EQ(told(), 0) << "long ago";
}
