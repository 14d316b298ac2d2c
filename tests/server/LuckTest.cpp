/*
 * Checks that chance is repeatable and fair: a draw hangs on the player, a feature's name and a
 * running number, and follows the given weights. It also checks which heroes' shards the server
 * still counts as missing, and how that list shrinks when shards or the hero arrive.
 */
#include "server/luck.h"

#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/heroShards.h"
#include "support/OtherPlayer.h"

using namespace test;

namespace {

struct LuckTest : ServerTest {
	std::unique_ptr<Server> run = start();
	OtherPlayer client{*run, "mira"};
	server::Player &mira = *run->player("mira");
};

} // namespace

TEST_F(LuckTest, EqualDrawsAreEqualAndWeightsHold)
{
	auto drawn = [&](const char *what, int64_t count) {
		battle::NRand luck = server::luckOf(mira, what, count);
		return server::drawByWeight(luck, std::vector{70, 0, 25, 5});
	};
	std::array<int, 4> times{};
	int alike = 0;
	constexpr int draws = 10000;
	for (int i = 0; i < draws; i++) {
		times[drawn("tavern", i)]++;
		alike += drawn("tavern", i) == drawn("hunt", i);
		EXPECT_EQ(drawn("tavern", i), drawn("tavern", i));
	}
	EXPECT_NEAR(times[0], 7000, 200);
	EXPECT_EQ(times[1], 0);
	EXPECT_NEAR(times[2], 2500, 200);
	EXPECT_NEAR(times[3], 500, 100);
	// Draws that ignored each other would agree in 0.7² + 0.25² + 0.05² = 55.5 % of cases, about
	// 5550 of 10000, so 6500 leaves room but catches names that make no difference.
	EXPECT_LT(alike, draws * 65 / 100); // two features don't draw the same
	battle::NRand luck;
	EXPECT_EQ(server::drawByWeight(luck, {}), 0U);
}

TEST_F(LuckTest, ShardsAreWantedUntilTheyMakeTheHero)
{
	constexpr int64_t lumensShard = 223010014, thornsShard = 223010033; // she has 34 of 30, and 12 of 20
	auto thorn = [&] {
		for (const server::HeroShards &one : server::missingHeroes(mira)) {
			EXPECT_NE(one.shardID, lumensShard);
			EXPECT_LT(one.owned, one.needed);
			if (one.shardID == thornsShard)
				return one.needed - one.owned;
		}
		// Zero stands for a shard that isn't in the list, which is how the hero's arrival shows
		// although just 19 of 20 are held.
		return int64_t(0);
	};
	EXPECT_EQ(thorn(), 8);
	mira.give({{server::ResourceTypeEnum::ITEM, thornsShard, 7}});
	EXPECT_EQ(thorn(), 1);
	mira.give({{server::ResourceTypeEnum::HERO, 200100033, 1}});
	EXPECT_EQ(thorn(), 0);
}
