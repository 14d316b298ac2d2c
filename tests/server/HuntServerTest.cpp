/*
 * Tests the hunts, which are battles with a number left for each day, and the shelf where their
 * coins are spent. A hunt runs from battleBegin, which stores the open fight, to battleEnd, which
 * gets a report worked out from that fight. The saved huntSync state holds how many hunts are
 * left, the best stage beaten and what was taken from the shelf. Tests set these fields directly
 * to reach a case without playing up to it.
 */
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/World.h"
#include "support/HonestReport.h"

#include <numeric>

using namespace test;
using namespace serverEnum;

namespace {

struct HuntServerTest : ServerTest {
	static constexpr int first = 906000001, second = 906000002, third = 906000003;
	static constexpr server::Item coins{ResourceTypeEnum::HUNT_COIN, ResourceIDEnum::HUNT_COIN, 1};
	// The order of these members matters: mira and own are both made from run, and the
	// constructor's body needs mira.
	std::unique_ptr<Server> run = start();
	Client mira{*run};
	server::Player &own = *run->player("mira");
	HuntServerTest() { enterKingdom(mira); }

	// A clone is a snapshot. Without it, a state kept for comparison would change along with the
	// live one.
	Value state() { return std::as_const(own).state("huntSync").clone(); }
	int code(const char *name, const Value &asked = {}) { return mira.ask(name, asked).userData.toInt(); }
	Value battle(int stage)
	{
		Value hero = Value::table({{"posID", 1}, {"heroID", own.lord().heroInfos.at(0).heroID}});
		return Value::table({{"battleType", int(BattleTypeEnum::HUNT)},
							 {"chapterID", 41},
							 {"sectionID", stage},
							 {"party", Value::table({{"heroInfos", Value::list({hero})}})}});
	}
	// A battle must be open, as the report is made from the stored fight. The section's strength
	// is lowered to 1 in the world's table and stays so for later fights of the same server.
	Value end(int stage, bool isWin = true) // of the battle that runs
	{
		Value(run->world().table("battle_section")[stage]).set("strength", 1);
		auto fight = engine::fromRecord<battle::Fight>(own.state("battle")["open"]["fight"]);
		Value report = honestReport(run->world(), fight, !isWin);
		return mira.ask("battleEnd", Value::table({{"sectionID", stage}, {"btResult", report}})).content;
	}
	Value hunt(int stage, bool isWin = true)
	{
		EXPECT_EQ(code("battleBegin", battle(stage)), 0) << stage;
		return end(stage, isWin);
	}
	void set(const char *field, const Value &value) { own.state("huntSync").set(field, value); }
	Value draw(int times) { return mira.ask("huntDraw", Value::table({{"times", times}})).content; }
};

} // namespace

// After each refusal the whole hunt state and the coins are compared, so a hunt or coin taken
// before the check would show.
TEST_F(HuntServerTest, WhatCannotBeIsRefusedAndCostsNothing)
{
	// A draw costs 10, so nine coins are one too few.
	own.give({{coins.type, coins.id, 9}});
	struct {
		const char *request;
		Value asked;
		const char *error;
		// The defaults describe a lord who may hunt the first stage. A case changes what makes it
		// fail: level 13, no hunt left, or a stage whose forerunner isn't beaten.
		int level = 14, left = 3, best = 0;
	} const refused[] = {{"battleBegin", battle(first), "HUNT_NONE_LEFT", 13},
						 {"battleBegin", battle(second), "HUNT_NONE_LEFT"},
						 {"battleBegin", battle(902010001), "HUNT_NONE_LEFT"},
						 {"battleBegin", battle(first), "HUNT_NONE_LEFT", 14, 0, first},
						 {"huntQuick", {}, "WRONG_PARAMETER"},
						 {"huntQuick", {}, "HUNT_NONE_LEFT", 14, 0, first},
						 {"huntDraw", Value::table({{"times", 0}}), "WRONG_PARAMETER"},
						 {"huntDraw", Value::table({{"times", 11}}), "WRONG_PARAMETER"},
						 {"huntDraw", Value::table({{"times", 1}}), "NOT_ENOUGH"}};
	for (auto &[request, asked, error, level, left, best] : refused) {
		own.lord().playerLev = level;
		set("left", left), set("best", best);
		Value before = state();
		EXPECT_EQ(code(request, asked), server::errorCode(error)) << request << asked.dump() << best;
		EXPECT_EQ(state(), before);
		EXPECT_EQ(own.count(coins), 9);
	}
}

TEST_F(HuntServerTest, OnlyVictoriesOverBeatenBeastsTakeAHunt)
{
	set("left", 0);
	EXPECT_FALSE(hunt(first, false)["isWin"]);
	EXPECT_EQ(state()["best"], 0);
	// No hunt is left, yet the battle may begin and pays, because this stage wasn't beaten before.
	Value answer = hunt(first);
	EXPECT_EQ(answer["firstReward"].size(), 4u) << "crystals besides";
	EXPECT_EQ(own.count(coins), 10);
	EXPECT_EQ(state()["best"], first);
	hunt(second);
	// 10 coins from the first stage and 12 from the second. The defeat before them isn't counted
	// as a hunt, so two are done.
	EXPECT_EQ(own.count(coins), 22);
	EXPECT_EQ(own.hasDone(server::DeedEnum::HUNTED), 2);

	set("left", 1);
	hunt(first, false);
	EXPECT_EQ(state()["left"], 1) << "a defeat costs nothing";
	ASSERT_EQ(code("battleBegin", battle(first)), 0);
	// Midnight sets the hunts back to 3, and the victory then takes one of these, not the one that
	// was left when the battle began.
	now += 86400; // it outlasts the day, and is one of the new day's
	run->poll();
	EXPECT_EQ(state()["left"], 3);
	EXPECT_EQ(end(first)["resultReward"].size(), 3u);
	EXPECT_EQ(state()["left"], 2);

	// This battle stays open while huntQuick uses up both remaining hunts at 12 coins each. Its
	// victory then finds none left: it pays nothing and isn't counted, so the sum is 2 + 1 + 2 =
	// 5.
	ASSERT_EQ(code("battleBegin", battle(first)), 0);
	int64_t before = own.count(coins);
	answer = mira.ask("huntQuick").content;
	EXPECT_EQ(answer["hunts"], 2);
	EXPECT_EQ(own.count(coins), before + 2 * 12) << "of the strongest one";
	EXPECT_TRUE(end(first)["resultReward"].empty()) << "no hunt was left for it any more";
	EXPECT_EQ(own.count(coins), before + 2 * 12);
	EXPECT_EQ(own.hasDone(server::DeedEnum::HUNTED), 5);
}

// Empties one shelf of 40 things and checks that every place gave exactly its count. The draws are
// 4, then 32, then the last 4 although 10 are asked for.
TEST_F(HuntServerTest, TheShelfGivesWhatLiesThereAndItsLastThingTheRewardOnce)
{
	const Value &shelf = run->world().table("hunt_shop");
	own.give({{coins.type, coins.id, 45}});
	EXPECT_EQ(draw(10)["places"].size(), 4u) << "as many as he can pay";
	EXPECT_EQ(own.count(coins), 5);
	own.give({{coins.type, coins.id, 10'000}});
	// Counts by place what was drawn. The first four come from the saved list, whose first entry
	// belongs to place 1.
	std::map<int, int> drawn;
	for (int place : engine::fromRecord<std::vector<int>>(state()["taken"]))
		drawn[int(drawn.size()) + 1] = place;
	int64_t letters = own.count({99, 221070001, 1});
	for (int times : {10, 10, 10, 2}) {
		Value answer = draw(times);
		ASSERT_EQ(answer["places"].size(), size_t(times));
		EXPECT_TRUE(answer["soldOutReward"].empty());
		for (const Value &place : answer["places"].items())
			drawn[place.toInt()]++;
	}
	Value last = draw(10);
	EXPECT_EQ(last["places"].size(), 4u) << "as many as still lie there";
	EXPECT_EQ(last["soldOutReward"].size(), 2u);
	for (const Value &place : last["places"].items())
		drawn[place.toInt()]++;
	for (auto [place, row] : shelf.entries())
		EXPECT_EQ(drawn[place.toInt()], row["count"].toInt()) << place.toInt();
	EXPECT_EQ(own.count({99, 221070001, 1}), letters + 1);
	// The next shelf is laid out at once, and a draw from it brings no second reward.
	EXPECT_EQ(state()["shelf"], 2);
	EXPECT_TRUE(draw(1)["soldOutReward"].empty());
	// Paid from these coins are 32 + 4 draws of the first shelf and one of the second, 37 in all.
	EXPECT_EQ(own.count(coins), 10'005 - 37 * 10);
}
