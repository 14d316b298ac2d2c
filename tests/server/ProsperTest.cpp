/*
 * Takes a season of the path of prosperity through its stages and checks what can be bought,
 * earned and claimed in each. The calendar is moved by hand with start(), nextStage() and
 * finish(), since the answers depend on the stage. Requests go through a client, while deeds and
 * gifts are put straight into the Player, whose "prosperSync" state shows the result. A reward is
 * asked for before it is due, when it is due and once more, so that it can't be had twice.
 */
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"

#include "server/Calendar.h"
#include "server/Commands.h"
#include "server/Player.h"
#include "server/tasks.h"

using namespace test;
using server::DeedEnum;

// Whatever a client asks for, the path of prosperity gives what has been earned, once.
TEST_F(ServerTest, ASeasonOfThePathGivesWhatWasEarned)
{
	constexpr int season = 920100100, pass = 780201;
	auto run = start();
	run->world().isStoreOpen = true;
	Client mira(*run);
	enterKingdom(mira);
	server::Player &player = *run->player("mira");
	auto &calendar = run->world().calendar();
	auto code = [&](const char *name, const Value &asked = {}) { return mira.ask(name, asked).userData.toInt(); };
	// Reads the state anew at each call, so a field is seen as it stands after the latest request.
	auto path = [&](const char *field) { return player.state("prosperSync")[field]; };
	int refused = server::errorCode("WRONG_PARAMETER"), notReady = server::errorCode("TASK_NOT_READY");

	// Makes sure that no season is on, whatever the calendar began with.
	calendar.finish(season);
	EXPECT_EQ(code("prosperBuyExp", Value::table({{"exp", 10}})), refused) << "no season is on";
	EXPECT_EQ(code("reqBuyProsperGift", Value::table({{"goodsId", pass}})), refused);
	EXPECT_EQ(code("prosperLvReward"), notReady);
	calendar.start(season);
	// This step opens the path with its lists; the next one settles it, and the third ends it.
	calendar.nextStage(season);
	ASSERT_EQ(path("seasonList").size(), 6u);
	ASSERT_EQ(path("dailyList").size(), 3u);

	// Nothing, less than nothing, too much, and the largest number there is, to which nothing can
	// be added without overflow.
	for (int64_t exp : {int64_t(0), int64_t(-5), int64_t(100000), std::numeric_limits<int64_t>::max()})
		EXPECT_EQ(code("prosperBuyExp", Value::table({{"exp", exp}})), refused) << exp;
	int64_t crystals = player.count({.type = 3});
	EXPECT_EQ(mira.ask("prosperBuyExp", Value::table({{"exp", 101}})).content["prosperLv"], 2);
	// Two points cost one crystal, rounded up: 101 / 2 = 50.5, so 51.
	EXPECT_EQ(player.count({.type = 3}), crystals - 51);

	int questID = path("seasonList").at(2)["questID"].toInt(); // ten victories
	Value quest = Value::table({{"questID", questID}});
	EXPECT_EQ(code("prosperFinishQuest", quest), notReady);
	// Twelve victories are enough for the ten. The next quest of the chain then takes the place of
	// this one, so finishing the old number again is refused.
	player.happened({.what = DeedEnum::BATTLE_WON, .count = 12});
	EXPECT_EQ(mira.ask("prosperFinishQuest", quest).content["nextQuest"]["questID"], questID + 1);
	EXPECT_EQ(code("prosperFinishQuest", quest), notReady);

	EXPECT_EQ(code("prosperLvReward", Value::table({{"level", 1}, {"track", 2}})), notReady) << "not bought";
	EXPECT_EQ(mira.ask("prosperLvReward", Value::table({{"level", 1}, {"track", 1}})).content["reward"].size(), 1u);
	EXPECT_EQ(code("prosperLvReward", Value::table({{"level", 1}, {"track", 1}})), notReady);
	EXPECT_EQ(code("prosperLvReward", Value::table({{"level", 9}, {"track", 1}})), notReady);
	EXPECT_EQ(code("reqBuyProsperGift", Value::table({{"goodsId", 780101}})), refused) << "another feature's";
	mira.ask("reqBuyProsperGift", Value::table({{"goodsId", pass}}));
	now += 5;
	mira.names();
	EXPECT_TRUE(path("isPay").toBool());
	EXPECT_EQ(code("reqBuyProsperGift", Value::table({{"goodsId", pass}})), refused) << "once a season";

	// Far more than the levels need: what is left over fills boxes, counted in recvCount, and each
	// is worth 30 crystals, so two would bring 60.
	player.give({{.type = server::ResourceTypeEnum::PROSPER_EXP, .count = 5000}});
	EXPECT_GT(path("prosperLv").toInt(), 30);
	int boxes = path("recvCount").toInt();
	EXPECT_GT(boxes, 0);
	crystals = player.count({.type = 3});
	mira.ask("prosperRestReward");
	EXPECT_EQ(player.count({.type = 3}), crystals + 30 * boxes);
	EXPECT_EQ(code("prosperRestReward"), notReady);

	// Pairs compare the level first and the experience second, so a rise counts even if the new
	// level begins with less experience.
	auto reached = [&] { return std::pair(path("prosperLv").toInt(), path("prosperExp").toInt()); };
	EXPECT_EQ(server::obey(*run, "finishAllPathProsper"), "");
	auto evening = reached();
	now += 86400; // others take the places of the day's quests: who hadn't touched his has their experience all the same
	mira.names();
	EXPECT_GT(reached(), evening);

	calendar.nextStage(season); // it settles
	// A clone, because the list itself could change along with the deeds that follow.
	Value before = path("seasonList").clone();
	player.happened({.what = DeedEnum::BATTLE_WON, .count = 100});
	EXPECT_EQ(path("seasonList"), before);
	calendar.nextStage(season); // and is over: what is left waits
	EXPECT_FALSE(path("clientReward").empty());
	EXPECT_EQ(path("prosperLv"), 1);
	EXPECT_FALSE(path("isPay").toBool());
	// Unlike the other rewards, a second request here isn't refused but answered with an empty
	// list.
	EXPECT_FALSE(mira.ask("prosperLastReward").content["reward"].empty());
	EXPECT_TRUE(mira.ask("prosperLastReward").content["reward"].empty());
}

TEST_F(ServerTest, TheDaysThatThePathAsksForCanBeReached)
{
	constexpr int season = 920100100, sevenDays = 560602;
	auto run = start();
	Client mira(*run);
	enterKingdom(mira);
	run->world().calendar().start(season);
	run->world().calendar().nextStage(season);
	// Later assigned without clone(): the test counts on set() reaching the player's own record,
	// which prosperFinishQuest reads.
	Value quest;
	for (const Value &one : run->player("mira")->state("prosperSync")["seasonList"].items())
		if (one["questID"] == sevenDays - 1)
			quest = one;
	ASSERT_TRUE(quest);
	quest.set("questID", sevenDays); // as it stands since the time when it asked for ten
	quest.set("progress", 7);
	now += 86400;
	mira.names();
	Value next = mira.ask("prosperFinishQuest", Value::table({{"questID", sevenDays}})).content["nextQuest"];
	EXPECT_EQ(next["questID"], sevenDays + 1);
	EXPECT_EQ(next["progress"], 1) << "today is one of the days that are left for it";

	constexpr int settles = 3, day = 86400;
	server::Activity &event = *run->world().calendar().activity(season);
	int64_t today = int64_t(now) / day;
	for (auto [lastHour, isAsked] : {std::pair(0, true), {8, false}}) { // of its last day, in the night or in the morning
		// With 0 the stage ends at midnight after three whole days, today included. With 8 it ends
		// (24 - 8) * 3600 = 57600 seconds earlier, at eight on the third day, and that morning no
		// longer counts as a day.
		event.stageTimestamp[settles - 1] = (today + 3) * day - (lastHour ? (24 - lastHour) * 3600 : 0);
		EXPECT_EQ(hasDaysFor(*run->player("mira"), event, sevenDays - 1), isAsked) << "three days";
	}
}
