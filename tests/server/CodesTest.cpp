#include "server/codes.h"

#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "support/OtherPlayer.h"

#include <chrono>

using namespace test;
using server::Redeemed;

TEST_F(ServerTest, ACodeGivesItsPresentOnceAndGuessingDoesNotHelp)
{
	using namespace std::chrono;
	constexpr int64_t hour = 3600, day = 24 * hour;
	auto run = start();
	OtherPlayer mira(*run, "mira"), lena(*run, "lena");
	mira.ask("loadData");
	lena.ask("loadData");
	EXPECT_FALSE((*mira.heard("codesSync"))["isOpen"].toBool());
	auto row = [&](int from) { // for two days, from so many days on
		year_month_day first{sys_days(days(int64_t(now) / day + from))};
		return Value::table({{"reward", Value::list({Value::list({1, 10001, 500})})},
							 {"from", Value::list({int(unsigned(first.month())), int(unsigned(first.day()))})},
							 {"days", 2}});
	};
	Value table = run->world().table("redeem_code"); // shared
	table.set("LARKSONG", row(1));
	table.set(2027, row(1)); // as tables read it
	table.set("OVER", row(-2));

	int64_t gold = 0;
	auto enter = [&](const std::string &code) {
		int64_t before = run->player("mira")->count({server::ResourceTypeEnum::GOLD});
		Value answer = mira.ask("redeemCode", Value::table({{"code", code}})).content;
		gold = run->player("mira")->count({server::ResourceTypeEnum::GOLD}) - before;
		EXPECT_EQ(gold, answer["reward"].empty() ? 0 : 500) << code;
		return Redeemed(answer["result"].toInt());
	};
	EXPECT_EQ(enter("LARKSONG"), Redeemed::notToday);
	now += day;
	run->poll();
	EXPECT_TRUE((*mira.heard("codesSync"))["isOpen"].toBool()) << "at midnight";

	std::string friends = (*lena.heard("invitationSync"))["invitation"]["code"].toText();
	const std::tuple<std::string, Redeemed, int64_t> tries[]{
		{" lark Song ", Redeemed::given, 500},
		{"LARKSONG", Redeemed::hadAlready, 0},
		{"2027", Redeemed::given, 500},
		{"OVER", Redeemed::notToday, 0},
		{friends, Redeemed::ofFriend, 0},
		{"", Redeemed::unknown, 0},
		{std::string(100'000, 'A'), Redeemed::unknown, 0},
		{"LARK", Redeemed::unknown, 0},
		{"LARKSONG2", Redeemed::unknown, 0},
		{"reward", Redeemed::unknown, 0},
		{"LARK", Redeemed::tooManyTries, 0},
		{"LATER", Redeemed::tooManyTries, 0},
	};
	table.set("LATER", row(0));
	for (auto &[code, result, brings] : tries) {
		EXPECT_EQ(enter(code), result) << code.substr(0, 20);
		EXPECT_EQ(gold, brings) << code.substr(0, 20);
	}
	now += hour;
	EXPECT_EQ(enter("LATER"), Redeemed::given);
	table.set("LARKSONG", {});
	EXPECT_EQ(enter("LARKSONG"), Redeemed::hadAlready) << "its row is gone";
	now += 2 * day;
	run->poll();
	EXPECT_FALSE((*mira.heard("codesSync"))["isOpen"].toBool());
}
