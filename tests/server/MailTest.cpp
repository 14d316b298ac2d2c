/*
 * Tests the letter box against a running server whose clock is the fixture's now: a test moves
 * now, polls, and reads the outcome from what was pushed to the client or from the player's state.
 * Letters carry goods that can be fetched once; what is left in letters that expire or are pushed
 * out goes to the box in the city. The later tests cover presents bound to a date and the rewards
 * for seven days of logging in.
 */
#include "server/mail.h"

#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/datedRows.h"
#include "support/OtherPlayer.h"

using namespace test;

namespace {

constexpr int64_t secondsOfDay = 86400;

struct MailTest : ServerTest {
	std::unique_ptr<Server> run =
		std::make_unique<Server>(Server::Options{.clock = [this] { return now; }, .kingdom = "mira", .token = "secret"});
	std::unique_ptr<OtherPlayer> client = std::make_unique<OtherPlayer>(*run, "mira");
	server::Player &mira = *run->player("mira");

	int64_t crystals() { return mira.count({server::ResourceTypeEnum::CRYSTAL}); }
	// Reads the mailSync the client has heard, so the server must have pushed one first; without
	// it the result is nothing.
	Value letters() { return client->heard("mailSync").value_or(Value())["mails"]; }
	int64_t waiting() // in the box in the city
	{
		int64_t count = 0;
		for (const Value &thing : std::as_const(mira).state("leftRewardSync")["reward"].items())
			count += thing["type"] == int(server::ResourceTypeEnum::CRYSTAL) ? thing["count"].toWhole() : 0;
		return count;
	}
	void send(int64_t count, int64_t lasts = 0)
	{
		write(mira, {.reward = {{server::ResourceTypeEnum::CRYSTAL, 10003, count}}, .lasts = lasts});
	}
};

} // namespace

TEST_F(MailTest, WhatIsInALetterComesOnce)
{
	// These three requests empty the box, so that the next letter sent is the first in the list.
	client->ask("loadData");
	client->ask("mailRewardAll");
	client->ask("mailDelete");
	send(7);
	Value mail = letters().at(1);
	ASSERT_TRUE(mail["id"]);
	int64_t before = crystals();
	EXPECT_EQ(client->ask("mailReward", Value::table({{"id", mail["id"]}})).content["reward"].size(), 1u);
	EXPECT_EQ(client->ask("mailReward", Value::table({{"id", mail["id"]}})).content["reward"].size(), 0u);
	EXPECT_EQ(client->ask("mailRewardAll").content["reward"].size(), 0u);
	EXPECT_EQ(crystals(), before + 7);
	send(5);
	EXPECT_EQ(client->ask("mailDelete").userData.toInt(), 0); // not the one that holds something
	EXPECT_EQ(letters().size(), 1u);
}

TEST_F(MailTest, ALetterMayBringAnotherIntoAFullBox)
{
	client->ask("loadData");
	client->ask("mailRewardAll");
	client->ask("mailDelete");
	// The experience this level asks for, so fetching the letter makes her rise while the request
	// is still being served.
	int64_t next = mira.world().table("player_level")[mira.lord().playerLev]["levelUpExp"].toWhole();
	write(mira, {.reward = {{server::ResourceTypeEnum::PLAYER_EXP, 0, next}, {server::ResourceTypeEnum::CRYSTAL, 10003, 7}}});
	Value first = letters().at(1)["id"];
	for (int i = 0; i < 99; i++)
		send(1);
	mira.state("mailHad").remove("welcome"); // who rises gets it
	int64_t before = crystals();
	EXPECT_EQ(client->ask("mailReward", Value::table({{"id", first}})).content["reward"].size(), 2u);
	EXPECT_EQ(mira.entries("mails").size(), 100u);
	EXPECT_FALSE(mira.state("mailHad")["welcome"].isNothing());
	EXPECT_NE(letters().at(100)["id"], first) << "it has made room";
	EXPECT_GE(crystals(), before + 7);
	// The letter was pushed out with its goods already fetched; had room been made before that,
	// its 7 crystals would turn up here as well.
	EXPECT_EQ(waiting(), 0);
}

TEST_F(MailTest, NothingIsLostWhenALetterGoes)
{
	client->ask("loadData");
	client->ask("mailRewardAll");
	client->ask("mailDelete");
	send(3, secondsOfDay);
	for (int i = 0; i < 100; i++)
		send(1);
	// 101 letters for 100 places: the one with 3 crystals leaves. The next letter pushes out one
	// with a single crystal, which makes 4, and when the 40 expire after half a day they come on
	// top: 44.
	EXPECT_EQ(mira.entries("mails").size(), 100u);
	EXPECT_EQ(waiting(), 3); // the oldest has made room
	send(40, secondsOfDay / 2);
	EXPECT_EQ(waiting(), 4);
	now += 2 * secondsOfDay;
	run->poll();
	EXPECT_EQ(waiting(), 44);
}

TEST_F(MailTest, APresentComesOnceInItsTwoWeeks)
{
	using namespace std::chrono;
	Value row = Value::table({{"from", Value::list({12, 21})}, {"days", 14}});
	auto at = [](int y, int m, int d) { return int64_t(sys_days(year(y) / m / d).time_since_epoch().count()); };
	EXPECT_FALSE(server::beganOn(row, at(2026, 12, 20)));
	// 14 days counted from 21 December include 3 January and leave out the 4th, and the start that
	// is returned lies in the year before.
	EXPECT_EQ(server::beganOn(row, at(2027, 1, 3)), at(2026, 12, 21));
	EXPECT_FALSE(server::beganOn(row, at(2027, 1, 4)));
	row.set("year", 2026);
	EXPECT_FALSE(server::beganOn(row, at(2027, 12, 22)));
	EXPECT_EQ(server::beganOn(Value::table(), at(2027, 12, 22)), 0);

	auto presents = [&] {
		int count = 0;
		for (auto &[number, mail] : std::as_const(mira).entries("mails"))
			count += mail["mailType"] == 4;
		return count;
	};
	client->ask("loadData");
	int before = presents();
	year_month_day tomorrow{sys_days(days(int64_t(now) / secondsOfDay + 1))};
	Value first = mira.world().table("mail_present")[1]; // shared: it begins tomorrow
	first.set("from", Value::list({int(unsigned(tomorrow.month())), int(unsigned(tomorrow.day()))}));
	// The first round enters the day on which it begins; the other two must add nothing.
	for (int i = 0; i < 3; i++) {
		now += secondsOfDay;
		run->poll();
		client->ask("loadData");
		EXPECT_EQ(presents(), before + 1);
	}
}

TEST_F(MailTest, SevenPresentsForSevenDaysOnWhichOneComes)
{
	auto comes = [&] {
		// The poll comes before the new login, so that midnight passes while the old client is
		// still there.
		run->poll();
		client = std::make_unique<OtherPlayer>(*run, "mira");
		client->ask("loadData");
		return std::as_const(mira).state("sevenDaySync")["loginDays"].toInt();
	};
	EXPECT_EQ(comes(), 1);
	int64_t gold = mira.count({server::ResourceTypeEnum::GOLD});
	EXPECT_EQ(client->ask("sevenDayReward").content["reward"].size(), 1u);
	EXPECT_EQ(client->ask("sevenDayReward").content["reward"].size(), 0u);
	EXPECT_EQ(mira.count({server::ResourceTypeEnum::GOLD}), gold + 10000);
	now += 5 * secondsOfDay; // he was online when the first midnight passed
	int after = comes();
	EXPECT_GE(after, 2);
	for (int i = 0; i < 10; i++) {
		now += secondsOfDay;
		comes();
	}
	client->ask("sevenDayReward");
	EXPECT_EQ(std::as_const(mira).state("sevenDaySync")["rewardData"].size(), 7u);
	EXPECT_EQ(mira.count({server::ResourceTypeEnum::ITEM, 221050003}), 1); // a hero of his choice
}
