/*
 * Checks that rewards which were earned but not taken in time are gathered and handed out once.
 * Time is moved by hand and the server polled, after which the gathered rewards stand in
 * leftRewardSync until leftRewardTake pays them. The same is tried with the player present, away,
 * or the server stopped over a season's end. Two further tests guard the kingdom's power and a
 * bought pass against changes around them.
 */
#include "server/ActivityEnum.h"
#include "server/Calendar.h"
#include "server/Commands.h"
#include "server/ServerFixture.h"
#include "server/kingdom.h"
#include "server/subscription.h"

using namespace test;

namespace {

struct LeftRewardsTest : ServerTest {
	void SetUp() override { enterKingdom(mira); }
	Value state(const char *name) { return run->player("mira")->state(name); }
	// However many days go by, there is one poll, so the server has to make up for all of them at
	// once.
	void pass(int days)
	{
		now += days * 86400;
		run->poll();
	}
	int64_t power()
	{
		int64_t sum = 0;
		for (const Value &one : state("kingdomPowerSync")["powers"].items())
			sum += one["value"].toWhole();
		return sum;
	}
	std::unique_ptr<Server> run = start();
	Client mira{*run};
};

} // namespace

TEST_F(LeftRewardsTest, WhatWasReachedInTimeWaitsOnceItIsOver)
{
	for (int i = 0; i < 10; i++) // enough for the week's first box
		mira.ask("visitBuilding", Value::table({{"areaID", 1}, {"visitType", 2}}));
	// The week ends with its box unopened, so the reward moves to the ones left behind.
	pass(7);
	Value visits = state("leftRewardSync")["reward"].clone();
	EXPECT_FALSE(visits.empty());
	ASSERT_EQ(server::obey(*run, "finishAllCycleQuest"), "");
	mira.ask("cycleQuestReward"); // the tasks' own rewards; their boxes stay closed
	pass(1);
	Value all = state("leftRewardSync")["reward"].clone();
	EXPECT_NE(all, visits);
	EXPECT_EQ(mira.ask("leftRewardTake").content["reward"], all);
	auto owned = [&] { return std::pair(run->player("mira")->resources(), run->player("mira")->items()); };
	auto before = owned();
	// A repeated request shows the same rewards but adds nothing to what she owns. They are put
	// away when newsSeen tells that she has seen them, and the next request finds none.
	EXPECT_EQ(mira.ask("leftRewardTake").content["reward"], all) << "the first answer may have been lost";
	EXPECT_EQ(owned(), before);
	mira.ask("newsSeen", Value::table({{"what", "leftRewards"}}));
	EXPECT_TRUE(mira.ask("leftRewardTake").content["reward"].empty());
}

TEST_F(LeftRewardsTest, APassPaysForEachOfItsDaysHoweverLongOneIsAway)
{
	constexpr int64_t present = 227010001;
	server::subscribe(*run->player("mira"), 30);
	// The 30 days are long over by now. They touch 31 dates, because the first and the last are
	// partial, and each date owes a present.
	pass(95);
	int64_t presents = 0;
	for (const Value &one : state("leftRewardSync")["reward"].items())
		presents += one["id"].toWhole() == present ? one["count"].toWhole() : 0;
	EXPECT_GE(presents, 31); // the first and the last day are halves
	EXPECT_LT(presents, 45); // other rewards have some, too
}

// At the season's last midnight a task of the day still waits: its points are the old season's.
TEST_F(ServerTest, AnEventsPassPaysAllOnceHoweverItsEndIsMet)
{
	// This is 20836 * 86400, a midnight in UTC, and the season ends exactly there.
	constexpr double end = 1'800'230'400, day = 86400;
	constexpr int64_t gold = 1, ofTask = 500, ofPass = 1500 + 3000 + 6000; // the last of it with the midnight's points
	// The client stays connected, leaves while the server runs on, or leaves before the server
	// stops as well.
	enum Way { there, away, serverDown };
	for (Way way : {there, away, serverDown}) {
		SCOPED_TRACE(way);
		auto begin = [&] {
			return std::make_unique<Server>(Server::Options{.clock = [this] { return now; },
															.folder = "server" + std::to_string(way) + "/",
															.kingdom = "mira",
															.token = "secret"});
		};
		now = end - 3600;
		auto server = begin();
		std::unique_ptr<Client> client;
		auto enter = [&] {
			server->poll();
			client = std::make_unique<Client>(*server);
			enterKingdom(*client);
		};
		auto points = [&] { return server->player("mira")->state("syncBattlePassData")["battlePass"].at(1)["points"]; };
		auto waiting = [&] {
			int64_t count = 0;
			for (const Value &one : server->player("mira")->state("leftRewardSync")["reward"].items())
				count += one["type"] == gold ? one["count"].toWhole() : 0;
			return count;
		};
		enter();
		server->player("mira")->happened({.what = server::DeedEnum::TASK_DONE, .count = 21});
		if (way != there)
			client.reset();
		server->poll();
		if (way == serverDown)
			server.reset();
		// One second after the end for a player who is there, three days after it for the others.
		// All must come to the same sum.
		now = way == there ? end + 1 : end + 3 * day;
		if (!server)
			server = begin();
		server->poll();
		// 10500 from the pass and 500 from the day's task make 11000, while the new season starts
		// without points.
		EXPECT_EQ(waiting(), ofPass + ofTask);
		EXPECT_EQ(points(), 0);
		enter();
		client->ask("leftRewardTake");
		// Another midnight leaves one more task behind. If the pass were paid again, far more than
		// 500 would wait.
		now += day;
		enter();
		EXPECT_EQ(waiting(), ofTask) << "once";
		EXPECT_EQ(points(), 10) << "of the new season's first day";
	}
}

TEST_F(LeftRewardsTest, AKingdomIsNotWeakerForAChildThatLeadsATroop)
{
	ASSERT_EQ(server::obey(*run, "bornChild"), "");
	Value child = state("childSync")["childs"].at(1);
	child.set("phase", 4);
	child.set("level", 20);
	child.set("talent", Value::list({60, 70, 50}));
	// Brings the power up to date with the values set by hand. Otherwise their effect could be
	// taken for that of leading the troop.
	server::tellPower(*run->player("mira"));
	int64_t before = power();
	ASSERT_EQ(mira.ask("childLeadTroops", Value::table({{"uniqueID", child["uniqueID"]}})).userData.toInt(), 0);
	EXPECT_GT(power(), before);
}

TEST_F(LeftRewardsTest, APassThatWasBoughtOutlivesAWrongDigitInItsEventsBegin)
{
	Value(state("syncBattlePassData")["battlePass"].at(1)).set("giftBuy", Value::list({2}));
	// This moves the begin more than three years ahead, so the event seems not to have started.
	// The purchase must survive both the poll and the login.
	run->world().calendar().activity(server::ActivityEnum::BATTLE_PASS)->stageTimestamp.front() += 100'000'000;
	now += 60;
	run->poll();
	enterKingdom(mira);
	EXPECT_EQ(state("syncBattlePassData")["battlePass"].at(1)["giftBuy"].size(), 1u);
}
