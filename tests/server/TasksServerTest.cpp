/*
 * Checks which daily tasks, achievements, missions and bounty chests a player is offered, and how
 * they are counted, replaced and completed. The fixture logs a client in and also reaches into the
 * same player's state through mira(), so that a test can plant a situation that play would take
 * long to reach. What was planted is judged when comeBack() enters the kingdom anew, when a
 * request is answered, or when poll() runs after the clock has moved. That clock is the variable
 * now, which has to be moved before poll().
 */
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/TaskEnum.h"
#include "server/guard.h"
#include "server/tasks.h"

#include <ranges>

using namespace test;
using namespace serverEnum;
using server::DeedEnum;

namespace {

struct TasksServerTest : ServerTest {
	// The client is built on *run, so run has to be declared first; destruction goes the other way
	// and ends the client before its server.
	std::unique_ptr<Server> run = start();
	std::unique_ptr<Client> client = std::make_unique<Client>(*run);
	server::Player &mira() { return *run->player("mira"); }
	// Entering again makes the server look anew at chests, missions and achievements that a test
	// has planted. The new client is built before the assignment destroys the old one, so for a
	// moment both exist.
	void comeBack()
	{
		client = std::make_unique<Client>(*run);
		enterKingdom(*client);
	}
	bool isOffered(const char *table, int id) { return server::isOffered(mira(), run->world().table(table)[id]); }
	void goToSunday(int hour) // of this week
	{
		// Day 0 of the epoch was a Thursday, so day 4 was a Monday and the remainder is the time
		// since Monday 00:00 UTC. Taking it away and adding six days gives Sunday 00:00. On
		// Wednesday at 10:00 the remainder is 58 hours, so the clock moves 86 hours plus the given
		// hour. Hour 24 is the Monday after, and an hour that has already passed on a Sunday would
		// turn the clock back.
		now += 6 * 86400 - std::fmod(now - 4 * 86400, 7 * 86400) + hour * 3600;
		run->poll();
	}
	void trainAll(int level)
	{
		for (server::Hero &hero : mira().lord().heroInfos)
			hero.level = level;
	}
	int highestLevel()
	{
		int level = 1;
		// The last level is the first whose row names no resources for a further step: if rows 1
		// to 3 have needRes and row 4 has none, the result is 4.
		while (!run->world().table("hero_level")[level]["needRes"].empty())
			level++;
		return level;
	}
	Value chests() { return mira().state("bountyChestSync")["chests"]; }
	// Places count from 1. Nothing writes the chest back afterwards, so this relies on at() giving
	// access to the stored chest itself.
	void place(int at, int chestID, int state = BountyChestEnun::PROGRESS)
	{
		Value chest = chests().at(at);
		chest.set("chestID", chestID);
		chest.set("state", state);
		// A mark: a chest that has been replaced shows progress 0, even if the new one should be
		// of a similar kind.
		chest.set("progress", 1);
	}
};

constexpr int heroes = 540003, tour = 540008, ladder = 540010, greatChest = 540101;

} // namespace

TEST_F(TasksServerTest, NothingIsAskedThatCantBeDone)
{
	enterKingdom(*client);
	server::Player &player = mira();
	EXPECT_TRUE(isOffered("daily_task", 5105)); // heroes' levels
	// With no level left to gain, the daily task could never be finished, while the achievement
	// stays open.
	trainAll(highestLevel());
	EXPECT_FALSE(isOffered("daily_task", 5105));
	EXPECT_TRUE(isOffered("achievement", 530501)) << "it counts what has ever been done";

	EXPECT_TRUE(isOffered("daily_task", 5108)); // books
	Value ministers = Value::list();
	// Makes a minister of each hero, with a level far above the heroes' own, so that no book is
	// left to ask for.
	for (const server::Hero &hero : player.lord().heroInfos)
		ministers.push(Value::table({{"heroID", hero.heroID}, {"heroLv", 1000000}, {"classLv", 1}}));
	player.state("councilSync").set("ministers", ministers);
	EXPECT_FALSE(isOffered("daily_task", 5108));

	// The birth is recorded but the list of children is then emptied, so the offer must follow the
	// children who are there now and not the count of births.
	player.happened({.what = DeedEnum::CHILD_BORN});
	player.state("childSync").set("childs", Value::list());
	EXPECT_FALSE(isOffered("daily_task", 5111)) << "the nursery is empty";

	Value guard = player.state("guardSync");
	// Starts from no troops, so that the ones added below are the only ones: 1102 with 2102 is not
	// enough, a second 1102 is.
	guard.set("troops", Value::list());
	server::addTroop(player, {.troopsID = 1102});
	server::addTroop(player, {.troopsID = 2102});
	EXPECT_FALSE(isOffered("daily_task", 5112)) << "one of each camp";
	server::addTroop(player, {.troopsID = 1102});
	EXPECT_TRUE(isOffered("daily_task", 5112));

	for (const char *table : {"daily_task", "achievement"}) // or it would come with the next login
		for (const Value &row : run->world().table(table).items())
			if (auto after = engine::membersOf<DeedEnum>().value(row["after"].text())) {
				EXPECT_TRUE(server::opensTasks({.what = DeedEnum::Number(*after)})) << row["after"].text();
			}
}

// Chests that stand there from before, too.
TEST_F(TasksServerTest, AChestThatNobodyCanFillGivesItsPlace)
{
	enterKingdom(*client);
	ASSERT_GE(chests().size(), 3u);
	goToSunday(21); // the ladder is closed
	// Together with the closed ladder this leaves two chests that cannot be filled now, but only
	// the one for heroes can never be filled again.
	trainAll(highestLevel());
	place(1, heroes);
	place(2, ladder);
	place(3, greatChest);
	comeBack();
	EXPECT_NE(chests().at(1)["chestID"], heroes);
	EXPECT_NE(chests().at(1)["chestID"], ladder) << "another day";
	EXPECT_EQ(chests().at(1)["progress"], 0);
	EXPECT_EQ(chests().at(2)["chestID"], ladder) << "it opens again";
	EXPECT_EQ(chests().at(3)["chestID"], greatChest);

	// The same chest as before, now complete: it needs no more progress, so the levels no longer
	// matter.
	place(1, heroes, BountyChestEnun::COMPLETE);
	place(2, tour);
	comeBack();
	EXPECT_EQ(chests().at(1)["chestID"], heroes) << "it only has to be opened";
	EXPECT_EQ(chests().at(2)["chestID"], tour);
	// Nothing but this membership changes between the two logins, so it alone decides whether the
	// tour chest may stay.
	run->world().join(mira().uid(), 0);
	comeBack();
	EXPECT_NE(chests().at(2)["chestID"], tour) << "nobody receives him abroad";
}

TEST_F(TasksServerTest, AChestThatRestsGivesItsPlaceWhenTheDayHasNoMoreOfWhatItAsksFor)
{
	constexpr int dayTasks = 540006;
	enterKingdom(*client);
	// Goes to 08:00 UTC of the next day: at 20:00 the remainder is 20 hours, so the clock moves 4
	// + 8 = 12 hours.
	now += 86400 - std::fmod(now, 86400) + 8 * 3600;
	run->poll();
	comeBack();
	// The cooldown ends two hours from now, and the clock stands still for the rest of the test,
	// so both chests are resting whenever they are replaced.
	auto rest = [&](int at, int chestID) {
		place(at, chestID);
		Value chest = chests().at(at);
		chest.set("cooldownTimestamp", int64_t(now) + 7200);
	};
	auto claimTasks = [&] { return client->ask("cycleQuestReward").error; };
	// Without an earlier tour on record, the tour chest can still be filled when the test begins.
	mira().state("academyDataAllNtc").set("tourData", {});
	rest(1, dayTasks);
	rest(2, tour);
	ASSERT_EQ(claimTasks(), "");
	EXPECT_EQ(chests().at(1)["chestID"], dayTasks) << "there are others";
	// Finishes the tasks that are left, so that the next claim takes the last of the day and the
	// chest for day tasks has nothing more to count. The tour chest must not be swept away with
	// it.
	ASSERT_EQ(server::obey(*run, "finishAllCycleQuest"), "");
	ASSERT_EQ(claimTasks(), "");
	EXPECT_NE(chests().at(1)["chestID"], dayTasks);
	EXPECT_EQ(chests().at(2)["chestID"], tour);

	// The deed alone leaves the chest in place; the request below does send a hero out, and the
	// chest goes without a new login.
	mira().happened({.what = DeedEnum::TOUR_MADE});
	EXPECT_EQ(chests().at(2)["chestID"], tour) << "the coach is at home";
	int heroID = mira().lord().heroInfos.back().heroID;
	ASSERT_EQ(client->ask("academyAbroad", Value::table({{"heroID", heroID}})).error, "");
	EXPECT_NE(chests().at(2)["chestID"], tour);
}

// Or crystals could end a rest for fights that nobody can fight.
TEST_F(TasksServerTest, AChestAsksForLadderFightsOnlyIfTheLadderStaysOpenWhileItRests)
{
	enterKingdom(*client);
	mira().lord().playerLev = 12;
	comeBack();
	// The hours rise, so goToSunday() never turns the clock back. At 18 the ladder chest must
	// already stay away, and 24 is Monday 00:00, when it may come again.
	for (auto [hour, isOpen] : {std::pair(17, true), {18, false}, {19, false}, {23, false}, {24, true}}) {
		goToSunday(hour);
		bool hasCome = false;
		for (int claim = 0; claim < 40; claim++) {
			ASSERT_EQ(server::obey(*run, "addBountyChestProgress {progress = 100000}"), "");
			// The index runs 1, 2, 3, 4, 1 and so on, which gives ten claims to a place and forty
			// draws for each hour.
			Value next = client->ask("bountyChestReward", Value::table({{"index", 1 + claim % 4}})).content["chest"];
			ASSERT_TRUE(next["chestID"]);
			hasCome |= next["chestID"] == ladder;
		}
		EXPECT_EQ(hasCome, isOpen) << hour;
	}
}

TEST_F(TasksServerTest, EachKindOfChestComesAsOftenAsTheOthers)
{
	enterKingdom(*client);
	mira().lord().playerLev = 12;
	comeBack();
	std::map<int64_t, int> times;
	// Kinds without a style start at 0, so that one which never comes counts as the least instead
	// of being absent from the map.
	for (auto [id, chest] : run->world().table("bounty_chest").entries())
		if (!chest["style"])
			times[id.toWhole()] = 0;
	for (int round = 0; round < 30; round++) { // he takes them in the order of their places
		now += 2 * 3600;
		run->poll();
		ASSERT_EQ(server::obey(*run, "addBountyChestProgress {progress = 100000}"), "");
		for (int index = 1; index <= 4; index++) {
			Value next = client->ask("bountyChestReward", Value::table({{"index", index}})).content["chest"]["chestID"];
			if (auto common = times.find(next.toWhole()); common != times.end())
				common->second++;
		}
	}
	// Thirty rounds of four places make 120 claims. Chests with a style take some of them, hence a
	// lower bound on the rarest kind and a bound on the spread, not an exact share.
	auto [least, most] = std::ranges::minmax(times | std::views::values);
	EXPECT_GE(least, 7);
	EXPECT_LE(most, least + 3);
}

TEST_F(TasksServerTest, WhatWaitsAtMidnightCounts)
{
	enterKingdom(*client);
	int64_t before = mira().hasDone(DeedEnum::TASK_DONE);
	// Nobody claims anything for these battles; the count of finished tasks has to rise by the
	// change of day alone.
	mira().happened({.what = DeedEnum::BATTLE_WON, .count = 3});
	now += 86400;
	run->poll();
	EXPECT_GT(mira().hasDone(DeedEnum::TASK_DONE), before);
}

TEST_F(TasksServerTest, AMissionThatAsksForAnotherDeedCountsItFromTheBeginning)
{
	enterKingdom(*client);
	Value chapter = mira().state("missionChapterSync");
	chapter.set("chapterIndex", 3);
	chapter.set("missions", Value::list({Value::table({{"questID", 520302}, {"state", int(QuestStateEnum::PROGRESS)}})}));
	Value deeds = mira().state("deeds");
	// Nine books were read before the mission asked for any. The mission has no progress of its
	// own, so only these recorded deeds can complete it at the next login.
	deeds.set("BOOK_READ", Value::table({{0, 9}}));
	comeBack();
	EXPECT_EQ(mira().state("missionChapterSync")["missions"].at(1)["state"], int(QuestStateEnum::COMPLETE));

	constexpr int levelThirty = 520702; // it was done at level 18 once
	chapter.set(
		"missions",
		Value::list({Value::table({{"questID", levelThirty}, {"progress", 18}, {"state", int(QuestStateEnum::COMPLETE)}})}));
	comeBack();
	EXPECT_EQ(mira().state("missionChapterSync")["missions"].at(1)["progress"], 30) << "done stays done, and looks so";
}

TEST_F(TasksServerTest, WhoStandsAtAGoalThatHasBeenLoweredHasReachedIt)
{
	constexpr int power = 7, goal = 530705;
	enterKingdom(*client);
	// The aim is read from the table, so the three cases below stay one short of it, exactly on it
	// and beyond it if the number changes.
	int64_t aim = run->world().table("task")[goal]["aimParam"].toWhole();
	auto achievement = [&] {
		for (const Value &one : mira().state("achievementDataSync")["achievementData"].items())
			if (one["achievementType"] == power)
				return one;
		return Value();
	};
	for (auto [progress, state] :
		 {std::pair(aim - 1, QuestStateEnum::PROGRESS), {aim, QuestStateEnum::COMPLETE}, {aim + 9, QuestStateEnum::COMPLETE}}) {
		// Fetched anew for each case and set back to PROGRESS, because the case before may have
		// completed it. Progress beyond the aim is shown as the aim itself: aim + 9 becomes aim.
		Value one = achievement();
		one.set("curAchievementID", goal);
		one.set("state", int(QuestStateEnum::PROGRESS));
		one.set("progress", progress);
		comeBack();
		EXPECT_EQ(achievement()["state"], int(state)) << progress;
		EXPECT_EQ(achievement()["progress"], std::min(progress, aim));
	}
}
