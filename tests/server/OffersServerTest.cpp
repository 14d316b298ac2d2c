/*
 * Tests what the server offers for a time or for a price: adverts, tasks of a week, goods with a
 * weekly limit, an event's chest and the reward for a first purchase. A test moves time or the
 * event's stage, sends a request, and compares the refusal code and the goods before and after.
 * client->last holds the latest answer, so its content must be read before the next request.
 */
#include "server/Feature.h"
#include "server/ServerEnum.h"
#include "server/ServerFixture.h"
#include "support/OtherPlayer.h"

using namespace engine;
using server::DeedEnum;

namespace {

struct OffersServerTest : test::ServerTest {
	OffersServerTest()
	{
		// The time is set before the server starts, so that its calendar begins on this day.
		now = 1798027200; // a Wednesday's noon: the week's events are open
		run = start();
		client = std::make_unique<Client>(*run);
		client->names();
		client->ask("loginauth", account("mira"));
	}
	server::Player &player() { return *run->player("mira"); }
	int refusal(std::string_view name, const Value &asked) { return client->ask(name, asked).userData.toInt(); }
	int64_t crystals() { return player().count({.id = server::ResourceIDEnum::CRYSTAL}); }

	// client comes after run, so it is destroyed before the server it refers to.
	std::unique_ptr<server::Server> run;
	std::unique_ptr<Client> client;
};
Value advert(const char *uuid)
{
	return Value::table({{"uuid", uuid}});
}

} // namespace

TEST_F(OffersServerTest, AnAdvertIsPaidForOnceAndNotBeforeItsLengthHasPassed)
{
	int64_t before = crystals();
	EXPECT_NE(refusal("adWatched", advert("a")), 0); // none was handed out
	ASSERT_EQ(refusal("adBegin", advert("a")), 0);
	int64_t seconds = client->last.content["seconds"].toWhole();
	now += double(seconds) - 1;
	EXPECT_EQ(refusal("adWatched", advert("a")), server::errorCode("AD_TOO_EARLY"));
	now += 1;
	EXPECT_NE(refusal("adWatched", advert("b")), 0);
	EXPECT_EQ(refusal("adWatched", advert("a")), 0);
	int64_t after = crystals();
	EXPECT_GT(after, before);
	EXPECT_NE(refusal("adWatched", advert("a")), 0); // once
	EXPECT_EQ(crystals(), after);
	EXPECT_EQ(refusal("adBegin", advert("c")), server::errorCode("AD_TOO_EARLY"));

	int watched = 1;
	// The condition itself begins the advert. The one called a counts as the first, four more
	// follow at least an hour apart, and the next beginning is refused: five a day.
	for (now += 3600; refusal("adBegin", advert("d")) == 0; now += 3600, watched++) {
		now += double(seconds);
		EXPECT_EQ(refusal("adWatched", advert("d")), 0);
	}
	EXPECT_EQ(watched, 5);
	EXPECT_EQ(refusal("adBegin", advert("e")), server::errorCode("AD_LIMIT"));
	run->pass(86400);
	EXPECT_EQ(refusal("adBegin", advert("e")), 0); // a new day
}

TEST_F(OffersServerTest, TasksOfTheWeekCountWhileTheyAreOpenAndPayOnceUntilAllIsOver)
{
	constexpr int week = 920100013;
	auto &calendar = run->world().calendar();
	calendar.start(week);
	Value quest;
	// quest is a copy and goes stale, so read has to follow a change before its progress is
	// checked.
	auto read = [&] {
		for (const Value &one : player().state("limitedTimeSync")["activitys"].at(1)["tasks"].items())
			if (player().world().table("task")[one["questID"]]["type"] == "LOGGED_IN")
				quest = one.clone();
	};
	Value asked = Value::table({{"activityID", week}});
	auto logIn = [&] {
		player().happened({.what = DeedEnum::LOGGED_IN, .count = 7}), read(), asked.set("questID", quest["questID"]);
	};
	logIn(); // seen, but not open yet
	EXPECT_EQ(quest["progress"].toInt(), 0);
	// The stored day is what counts when the event opens: progress becomes 1 without a new login.
	player().state("login").set("day", run->world().today()); // he has come before it opens
	calendar.nextStage(week);
	read();
	EXPECT_EQ(quest["progress"].toInt(), 1) << "who is there already needn't log in again";
	EXPECT_EQ(refusal("limitedTimeReward", asked), server::errorCode("TASK_NOT_READY"));
	logIn();
	EXPECT_EQ(quest["state"].toInt(), server::QuestStateEnum::COMPLETE);
	// The task is past its open stage here, but what was completed can still be claimed until
	// finish.
	calendar.nextStage(week);
	int64_t before = crystals();
	EXPECT_EQ(refusal("limitedTimeReward", asked), 0);
	EXPECT_GT(crystals(), before);
	EXPECT_EQ(refusal("limitedTimeReward", asked), server::errorCode("TASK_NOT_READY"));
	calendar.finish(week);
	EXPECT_EQ(refusal("limitedTimeReward", asked), server::errorCode("EVENT_OVER"));
}

TEST_F(OffersServerTest, WhatIsSoldOnceAWeekIsThereAgainInTheNextOne)
{
	run->world().isStoreOpen = true;
	const Value week = Value::table({{"goodsId", 780701}});
	auto buy = [&] {
		int refused = refusal("payCreateOrder", week);
		// An order is delivered a little later, so time passes before the next try; the code is
		// taken before that.
		run->pass(3);
		return refused;
	};
	EXPECT_EQ(buy(), 0);
	EXPECT_NE(buy(), 0);
	run->pass(7 * 86400);
	EXPECT_EQ(buy(), 0);
}

TEST_F(OffersServerTest, WhoComesLateInTheWeekIsAskedForNoMoreDaysThanAreLeft)
{
	auto tasksOf = [&](const char *name) {
		test::OtherPlayer(*run, name).ask("loadData");
		return run->player(name)->state("limitedTimeSync")["activitys"].at(1)["tasks"].size();
	};
	size_t all = tasksOf("wednesday");
	run->pass(3 * 86400);
	// Three days later one task asks for more days than the week has left, so the newcomer gets
	// one fewer.
	EXPECT_EQ(tasksOf("saturday"), all - 1);
}

TEST_F(OffersServerTest, TheEventsChestCostsPointsAndEachOfItsFurtherOnesComesOnce)
{
	run->world().calendar().start(920100021);
	run->world().calendar().nextStage(920100021);
	const Value group = player().state("cycleTimeSync")["groups"].at(1);
	int groupID = group["groupID"].toInt();
	server::Item points{server::ResourceTypeEnum::CYCLE_EVENT_POINT, server::ResourceIDEnum::CYCLE_EVENT_POINT};
	auto open = [&](int times) { return refusal("cycleTimeOpen", Value::table({{"groupID", groupID}, {"times", times}})); };

	const Value &deed = player().world().table("cycle_event")[group["events"].at(1)["eventID"]];
	auto what = membersOf<DeedEnum>().value(deed["type"].text());
	// One short of three full rounds: if the deed asked for 5, 14 would be reported and two rounds
	// would score.
	player().happened(
		{.what = DeedEnum::Number(*what), .count = deed["count"].toWhole() * 3 - 1, .which = deed["which"].toWhole()});
	EXPECT_EQ(player().count(points), 2 * deed["score"].toWhole()); // only full ones count

	points.count = 1000;
	player().give({points});
	// 0 asks for the next of the further chests; other numbers open that many, 50 at most. After
	// three openings one is due, once.
	EXPECT_EQ(open(0), server::errorCode("TASK_NOT_READY"));
	EXPECT_NE(open(-1), 0);
	EXPECT_NE(open(51), 0);
	EXPECT_EQ(open(3), 0);
	EXPECT_FALSE(client->last.content["reward"].empty());
	EXPECT_EQ(client->last.content["openCount"].toInt(), 3);
	EXPECT_EQ(open(0), 0);
	EXPECT_EQ(client->last.content["countIndex"].toInt(), 2);
	EXPECT_EQ(open(0), server::errorCode("TASK_NOT_READY"));
	// Too few points for 50: nothing is opened and the count stays at 3.
	EXPECT_EQ(open(50), server::errorCode("NOT_ENOUGH"));
	EXPECT_EQ(player().state("cycleTimeSync")["groups"].at(1)["openCount"].toInt(), 3);

	points.count = 30000;
	player().give({points});
	EXPECT_EQ(open(50), 0); // reaches the next ones, which nobody claims
	run->world().calendar().finish(920100021);
	EXPECT_EQ(open(1), server::errorCode("EVENT_OVER"));
	// What the last 50 openings reached was not claimed, so finishing the event puts it in the box
	// for left rewards.
	EXPECT_FALSE(player().state("leftRewardSync")["reward"].empty());
}

TEST_F(OffersServerTest, TheFirstPurchaseIsRewardedOnceWithTheChosenLook)
{
	auto claim = [&](int look) { return refusal("firstChargeReward", Value::table({{"index", look}})); };
	EXPECT_EQ(claim(1), server::errorCode("TASK_NOT_READY"));
	player().happened({.what = DeedEnum::MONEY_PAID, .count = 1});
	// A look that isn't offered is refused and doesn't use up the reward.
	EXPECT_NE(claim(3), 0);
	EXPECT_EQ(claim(2), 0);
	EXPECT_EQ(client->last.content["reward"].at(1)["extra"], player().world().table("first_charge")[1]["reward2"].at(1).at(4));
	EXPECT_EQ(claim(1), server::errorCode("TASK_NOT_READY"));
}
