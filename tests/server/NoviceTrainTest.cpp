/*
 * Reports exercises of the novice training as done and checks that the reward waits for all four
 * of them and is paid once.
 */
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "support/OtherPlayer.h"

using namespace test;

TEST_F(ServerTest, WhoHasWonAllExercisesIsRewardedOnce)
{
	auto run = start();
	OtherPlayer mira(*run, "mira");
	mira.ask("loadData");
	auto done = [&](int trainID) { return mira.ask("noviceTrainDone", Value::table({{"trainID", trainID}})).userData.toInt(); };
	auto claim = [&] { return mira.ask("noviceTrainReward").content["reward"].size(); };
	int refused = server::errorCode("WRONG_PARAMETER");
	for (int unknown : {0, -1, 5})
		EXPECT_EQ(done(unknown), refused) << unknown;
	// Repeats are accepted but add nothing: five reports cover three exercises, so the reward has
	// to wait.
	for (int trainID : {1, 2, 2, 3, 3})
		EXPECT_EQ(done(trainID), 0);
	EXPECT_EQ(claim(), 0u) << "the fourth is missing";
	EXPECT_EQ(done(4), 0);
	int64_t gold = run->player("mira")->count({server::ResourceTypeEnum::GOLD});
	EXPECT_EQ(claim(), 1u);
	EXPECT_EQ(claim(), 0u);
	EXPECT_EQ(run->player("mira")->count({server::ResourceTypeEnum::GOLD}), gold + 10000);
	EXPECT_TRUE((*mira.heard("noviceTrainSync"))["isRewarded"].toBool());
}
