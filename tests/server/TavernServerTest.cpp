/*
 * Checks the tavern's calls for hero shards: their odds, the wish, the price in tokens and the
 * free call of the day. Requests go through call(), while tokens(), calls() and missing() read the
 * player and the tables on the server's side. What a pool can bring depends on which heroes are
 * still incomplete, so the test of the odds hands its shards back and the test of the price keeps
 * them until a pool is used up.
 */
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/heroShards.h"
#include "support/OtherPlayer.h"

#include <algorithm>

using namespace test;
using serverEnum::ResourceTypeEnum;

namespace {

struct TavernServerTest : ServerTest {
	static constexpr server::Item token{ResourceTypeEnum::ITEM, 227020002, 1};
	// The values are the pool IDs of the requests and the row keys in recruit_pool, so common must
	// stay 1 and high 2.
	enum Pool { common = 1, high };

	std::unique_ptr<Server> run = start();
	std::unique_ptr<OtherPlayer> client = std::make_unique<OtherPlayer>(*run, "mira");
	server::Player &mira() { return *run->player("mira"); }
	int64_t tokens() { return mira().count(token); }
	int64_t calls() { return mira().state("recruitSync")["calls"].toWhole(); }

	server::Answer call(int poolID, int times, bool isFree = false)
	{
		return run->ask(mira(), "recruitCall", Value::table({{"poolID", poolID}, {"times", times}, {"isFree", isFree}}));
	}
	// Pays away exactly what a call brought.
	void take(const Value &brought) // so that nobody is ever complete
	{
		mira().pay({{ResourceTypeEnum::ITEM, brought["reward"]["id"].toWhole(), brought["reward"]["count"].toWhole()}});
	}
	// Counts the shards of one pool that belong to heroes who are still incomplete; 0 means that
	// the pool has nobody left to bring.
	size_t missing(int poolID)
	{
		auto all = server::missingHeroes(mira());
		size_t count = 0;
		for (const Value &shard : run->world().table("recruit_pool")[poolID]["shards"].items())
			count += std::ranges::count(all, shard.toWhole(), &server::HeroShards::shardID) > 0;
		return count;
	}
};

} // namespace

TEST_F(TavernServerTest, CallsKeepToTheOddsAndAWishComesTrue)
{
	constexpr int all = 5000;
	constexpr int64_t nyx = 200100019;
	EXPECT_EQ(run->ask(mira(), "recruitWish", Value::table({{"poolID", common}, {"heroID", nyx}})).error, "");
	mira().give({{token.type, token.id, all}});
	std::map<int64_t, int> counts;
	std::map<int64_t, int64_t> heroes;
	// Shards of the wished hero since the last full twenty, and the calls they took. If the
	// twentieth comes with call 38, longest becomes at least 38 and both start again from 0. Gifts
	// count here too, but not in the two maps.
	int64_t ofNyx = 0;
	int sinceNyx = 0, longest = 0;
	for (int i = 0; i < all; i++) {
		server::Answer answer = call(common, 1);
		ASSERT_EQ(answer.error, "");
		Value brought = answer.content["results"].at(1), gift = answer.content["gift"];
		counts[brought["reward"]["count"].toWhole()]++;
		heroes[brought["heroID"].toWhole()]++;
		sinceNyx++;
		for (const Value &one : {brought, gift})
			if (one["heroID"] == nyx)
				ofNyx += one["reward"]["count"].toWhole();
		if (ofNyx >= 20) {
			longest = std::max(longest, sinceNyx);
			ofNyx = sinceNyx = 0;
		}
		take(brought);
		if (gift)
			take(gift);
	}
	EXPECT_EQ(tokens(), 0);
	// The first entry of each odd is a percentage: 10 would mean 500 of the 5000 calls, give or
	// take 110.
	for (const Value &odd : run->world().table("recruit_variable")[1]["counts"].items())
		EXPECT_NEAR(counts[odd.at(2).toWhole(20)], all * odd.at(1).toInt() / 100, 110) << odd.at(2).toText();
	// The wished hero takes half of the calls, 2500; the other eight share the rest, 312.5 each.
	for (auto [heroID, times] : heroes)
		EXPECT_NEAR(double(times), heroID == nyx ? all * 0.5 : all * 0.5 / 8, 120) << heroID;
	EXPECT_LE(longest, 40);
}

TEST_F(TavernServerTest, NobodyPaysForNothingOrTwice)
{
	EXPECT_EQ(call(high, 1, true).error, "TAVERN_NOT_FREE") << "while somebody is missing at the other table";
	EXPECT_EQ(call(common, 1, true).error, "");
	EXPECT_EQ(call(common, 1, true).error, "TAVERN_NOT_FREE");
	EXPECT_EQ(calls(), 1);

	mira().give({{token.type, token.id, 2}});
	// Three calls with two tokens are refused as a whole: none is made and both tokens stay.
	EXPECT_EQ(call(common, 3).error, "NOT_ENOUGH");
	EXPECT_EQ(tokens(), 2);
	Value brought = call(common, 2).content;
	EXPECT_EQ(brought["results"].size(), 2U);
	EXPECT_EQ(tokens(), 0);

	now += 86400;
	run->poll();
	EXPECT_EQ(call(common, 1, true).error, "");

	mira().give({{token.type, token.id, 300}});
	while (missing(common) > 0) { // the last of them is complete in the midst of ten calls
		int64_t before = tokens();
		brought = call(common, 10).content;
		// Ten are asked for, but the pool can run dry on the way. If only four results come back,
		// only four tokens may be gone.
		EXPECT_EQ(before - tokens(), int64_t(brought["results"].size()));
	}
	int64_t left = tokens();
	EXPECT_EQ(call(common, 1).error, "TAVERN_NOBODY");
	EXPECT_EQ(tokens(), left);
	// The heroes still listed belong to the other pool, and nobody who has all shards may be among
	// them.
	for (const server::HeroShards &one : server::missingHeroes(mira()))
		EXPECT_LT(one.owned, one.needed);
	now += 86400;
	run->poll();
	EXPECT_EQ(call(high, 1, true).error, "") << "the free one has moved on";
}
