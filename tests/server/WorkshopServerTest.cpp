/*
 * Plays the player mira against a local server and checks how two houses make, refund, research
 * and refuse things, and that the recipe table fits the item table. The fixture starts the server,
 * logs her in and gives her materials. The tests then send requests, move `now` by hand and
 * compare her stock and the stored queues, so what is finished depends on where `now` is moved
 * between two requests.
 */
#include "server/ServerFixture.h"
#include "server/rank.h"
#include "support/OtherPlayer.h"

using namespace test;

namespace {

constexpr int workshop = 14, camp = 47;
constexpr int64_t ore = 225010001, thread = 225010002, herb = 225010003, ingots = 225020001, essence = 225020003;
constexpr int64_t feast = 222010032, elixir = 222010031, fireScroll = 222010008, frostStone = 222010013, rareBadge = 10018;
constexpr int elixirRecipe = 102010003, frostRecipe = 102030001;

struct WorkshopServerTest : ServerTest {
	std::unique_ptr<Server> run = start();
	std::optional<OtherPlayer> mira;
	WorkshopServerTest()
	{
		logIn();
		for (int64_t material : {ore, thread, herb})
			player().give({{99, material, 100}});
		player().give({{1, 10001, 200000}});
	}
	// Needed again after a restart, as the connection made before belongs to the server that is
	// gone.
	void logIn()
	{
		mira.emplace(*run, "mira");
		mira->ask("loadData");
	}
	server::Player &player() { return *run->player("mira"); }
	int64_t has(int64_t item) { return player().count({99, item}); }
	int64_t grain() { return player().count({2}); }
	// An extra of 0 puts in no optional material.
	Value order(int64_t product, int count, int64_t extra = 0, int house = workshop)
	{
		return Value::table({{"queue", house}, {"productID", product}, {"count", count}, {"extraID", extra}});
	}
	int refusal(const char *request, const Value &asked) { return mira->ask(request, asked).userData.toInt(); }
	// Reads the server's own record instead of an answer. An empty Value comes back if that house
	// has no queue.
	Value house(int system)
	{
		for (const Value &one : player().state("produceSync")["queues"].items())
			if (one["queue"] == system)
				return one.clone();
		return {};
	}
	static Value in(int system) { return Value::table({{"queue", system}}); }
};

} // namespace

TEST_F(WorkshopServerTest, WorkGoesOnWhileNobodyIsThereAndMaterialsComeBack)
{
	int64_t herbs = has(herb), feasts = has(feast), food = grain(), merit = player().count({9});
	ASSERT_EQ(refusal("produceAdd", order(feast, 4, essence)), server::errorCode("NOT_ENOUGH")) << "there is no essence";
	ASSERT_EQ(refusal("produceAdd", order(feast, 4)), 0);
	EXPECT_EQ(has(feast), feasts + 1) << "one was done already";
	// The whole order is paid at once: 4 feasts at 2 herbs and 1500 grain each.
	EXPECT_EQ(has(herb), herbs - 8);
	EXPECT_EQ(grain(), food - 6000);

	run.reset();
	// At 1800 seconds a feast, 4500 seconds finish two and leave the third half made.
	now += 2.5 * 1800;
	run = start();
	logIn();
	EXPECT_EQ(house(workshop)["produceOverNum"], 2);
	EXPECT_EQ(mira->ask("produceCollect", in(workshop)).content["reward"].at(1)["count"], 2);
	// The one found finished at the first order and the two collected now.
	EXPECT_EQ(has(feast), feasts + 3);
	EXPECT_EQ(player().hasDone(server::DeedEnum::SYNTHESISED), 3);
	// Two feasts are left, so 10 is more than there is to cancel and still accepted. The one
	// already begun gives its herbs back too: of 8 spent, 2 x 2 return.
	ASSERT_EQ(refusal("produceCancel", Value::table({{"queue", workshop}, {"count", 10}})), 0);
	EXPECT_EQ(has(herb), herbs - 4);
	EXPECT_EQ(grain(), food - 6000) << "tasks count it";
	EXPECT_EQ(house(workshop)["recipeID"], 0);

	// what is done is in nobody's way, and comes with the next order
	ASSERT_EQ(refusal("produceResearch", Value::table({{"recipeID", elixirRecipe}})), 0);
	int64_t gold = player().count({1}), power = server::powerOf(run->world(), player().lord());
	EXPECT_EQ(refusal("produceResearch", Value::table({{"recipeID", elixirRecipe}})), 0) << "the answer was lost";
	EXPECT_EQ(player().count({1}), gold);
	now += 4 * 3600;
	// Four hours finish the research, and the answer to the next order tells of it.
	EXPECT_EQ(mira->ask("produceAdd", order(fireScroll, 2)).content["recipeID"], elixirRecipe);
	EXPECT_EQ(server::powerOf(run->world(), player().lord()), power + 40);
	now += 3600;
	EXPECT_EQ(mira->ask("produceAdd", order(elixir, 1)).content["reward"].at(1)["id"], fireScroll);

	ASSERT_EQ(refusal("produceAdd", order(rareBadge, 10, 0, camp)), 0) << "the other house works beside it";
	now += 86400;
	// Queue 0 collects from both houses: the elixir and the badges.
	Value both = mira->ask("produceCollect", in(0)).content["reward"];
	EXPECT_EQ(both.size(), 2u);
	EXPECT_EQ(player().count({18}), 10);
	EXPECT_EQ(player().count({9}), merit - 600);
}

TEST_F(WorkshopServerTest, AMaterialHalvesTheTimeAndCrystalsTheRest)
{
	player().give({{99, ingots, 1}});
	int64_t before = has(ingots);
	player().state("produceSync").set("known", Value::list({frostRecipe}));
	ASSERT_EQ(refusal("produceAdd", order(frostStone, 3, ingots)), 0);
	EXPECT_EQ(house(workshop)["overTime"], int64_t(now) + 3 * 1800);
	ASSERT_EQ(refusal("produceCancel", Value::table({{"queue", workshop}, {"count", 3}})), 0);
	EXPECT_EQ(has(ingots), before) << "nothing has been made with it";

	ASSERT_EQ(refusal("produceAdd", order(frostStone, 3, ingots)), 0);
	now += 1800;
	// One of the three is done by now. The added stone gets the halved time without ingots of its
	// own, so 3 x 1800 = 5400 seconds remain.
	ASSERT_EQ(refusal("produceAdd", order(frostStone, 1)), 0) << "one more, while it works";
	// The end time is read once and sent twice: the second request finds the work finished and
	// takes no further 30 crystals.
	Value finish = Value::table({{"queue", workshop}, {"overTime", house(workshop)["overTime"]}});
	int64_t crystals = player().count({3});
	for (int times : {1, 2}) {
		EXPECT_EQ(refusal("producePromptlyOver", finish), 0) << times;
		EXPECT_EQ(player().count({3}), crystals - 30) << "an hour and a half, once";
	}
	EXPECT_EQ(house(workshop)["produceOverNum"], 4);
	ASSERT_EQ(refusal("produceCollect", in(workshop)), 0);
	EXPECT_EQ(has(ingots), before - 1);
}

TEST_F(WorkshopServerTest, WhatIsRefusedCostsNothing)
{
	auto learn = [](int recipe) { return Value::table({{"recipeID", recipe}}); };
	auto cancel = [](int system, int count) { return Value::table({{"queue", system}, {"count", count}}); };
	player().give({{99, essence, 1}});
	ASSERT_EQ(refusal("produceAdd", order(fireScroll, 8)), 0);
	struct Case {
		const char *request;
		Value asked;
		const char *error;
	};
	auto refuseAll = [&](std::initializer_list<Case> cases) {
		for (const Case &one : cases) {
			// Taken anew before each request, so that what the test itself changes between the
			// cases doesn't count.
			auto purse = std::pair(player().resources(), player().items());
			EXPECT_EQ(refusal(one.request, one.asked), server::errorCode(one.error)) << one.request << " " << one.error;
			EXPECT_EQ(std::pair(player().resources(), player().items()), purse) << one.request << " " << one.error;
		}
	};
	// Eight scrolls are under way: another product or a research has to wait, and three more
	// scrolls would make eleven.
	refuseAll({{"produceAdd", order(feast, 1), "PRODUCE_BUSY"},
			   {"produceResearch", learn(elixirRecipe), "PRODUCE_BUSY"},
			   {"produceAdd", order(fireScroll, 3), "PRODUCE_FULL"},
			   {"produceAdd", order(fireScroll, 0), "WRONG_PARAMETER"},
			   {"produceAdd", order(fireScroll, -1), "WRONG_PARAMETER"},
			   {"produceAdd", order(fireScroll, 1, essence), "WRONG_PARAMETER"}, // it works already
			   {"produceAdd", order(fireScroll, 1, 0, camp), "WRONG_PARAMETER"}, // the other house's
			   {"produceAdd", order(fireScroll, 1, 0, 15), "WRONG_PARAMETER"},
			   {"produceCollect", in(0), "WRONG_PARAMETER"},
			   {"produceCancel", cancel(workshop, 0), "WRONG_PARAMETER"},
			   {"produceCancel", cancel(camp, 1), "WRONG_PARAMETER"}});
	now += 86400;
	// A day finishes the scrolls, so the elixir now fails for its unlearned recipe and not for a
	// busy house, and nothing is left to cancel.
	refuseAll({{"produceAdd", order(elixir, 1), "PRODUCE_UNKNOWN"},
			   {"produceAdd", order(fireScroll, 1, essence), "WRONG_PARAMETER"}, // it wants cloth
			   {"produceCancel", cancel(workshop, 1), "WRONG_PARAMETER"}});
	player().state("produceSync").clear();
	player().lord().playerLev = 12;
	refuseAll(
		{{"produceAdd", order(fireScroll, 1), "WRONG_PARAMETER"}, {"produceResearch", learn(elixirRecipe), "WRONG_PARAMETER"}});
}

TEST_F(WorkshopServerTest, RecipesNameWhatThereIs)
{
	server::World &world = run->world();
	std::set<std::pair<int, int64_t>> products; // each once in a house
	auto exists = [&](const Value &thing) { return thing.at(1) != 99 || world.table("item_base")[thing.at(2)]; };
	for (auto [id, row] : world.table("synthesis").entries()) {
		EXPECT_TRUE(exists(row["product"])) << id.toText();
		// `second` is false if the pair was there before, so two recipes for one product in the
		// same house fail here.
		EXPECT_TRUE(products.emplace(row["type"].toInt(), row["product"].at(2).toWhole()).second) << id.toText();
		for (const Value &cost : row["cost"].items())
			EXPECT_TRUE(exists(cost)) << id.toText();
		// An optional material is named by item type and rarity, not by id, so the two together
		// have to match exactly one item.
		for (const Value &kind : row["optionalConsume"].at(1).items()) {
			int items = 0;
			for (const Value &item : world.table("item_base").items())
				items += item["itemType"] == kind.at(1) && item["rarity"] == kind.at(2);
			EXPECT_EQ(items, 1) << id.toText() << ": the player isn't asked which";
		}
	}
}
