/*
 * Takes a group season through its stages on a test server and checks sign-up, fights, scores and
 * rewards. The calendar is moved by hand: start opens the sign-up, the first nextStage forms the
 * groups, the second opens the fights and the third ends them. Clients send the requests, while
 * the tests read and sometimes write the saved state of player and world directly. Moving now
 * changes the clock, and run->poll() then lets the server act on it.
 */
#include "server/ServerFixture.h"
#include "support/HonestReport.h"

#include "engine/files/Json.h"
#include "server/Calendar.h"
#include "server/World.h"

using namespace test;

// A season from the sign-up to its rewards.
TEST_F(ServerTest, AGroupSeasonSignsUpFightsAndPays)
{
	constexpr int season = 920100003;
	auto run = start();
	Client mira(*run);
	enterKingdom(mira);
	auto &calendar = run->world().calendar();
	// The userData of an answer carries the error code, so refusals can be compared with
	// server::errorCode.
	auto code = [&](const char *name, const Value &asked = {}) { return mira.ask(name, asked).userData.toInt(); };

	calendar.start(season);
	EXPECT_TRUE(mira.ask("groupPKSignUp").content["isRegister"].toBool());
	EXPECT_TRUE(mira.ask("groupPKInfo").content["members"].empty());
	calendar.nextStage(season);
	EXPECT_EQ(code("groupPKSignUp"), server::errorCode("GROUP_NO_SIGNUP"));
	// One client has signed up, so a group of ten means that the server itself has found the other
	// nine.
	Value members = mira.ask("groupPKInfo").content["members"];
	ASSERT_EQ(members.size(), 10u);
	Value rival = Value::table({{"uid", members.at(2)["uid"]}, {"index", 1}});
	EXPECT_EQ(code("groupPKFight", rival), server::errorCode("GROUP_NO_FIGHTS"));

	calendar.nextStage(season);
	Value begin = mira.ask("groupPKFight", rival).content["begin"];
	EXPECT_EQ(begin["defender"], members.at(2)["defenseParty"]);
	auto report = [&](bool isWin) { return test::versusReport(*run->player("mira"), isWin, server::BattleTypeEnum::GROUP_PK); };
	Value told = report(true), end = mira.ask("groupPKFightEnd", told).content["groupPKInfo"];
	EXPECT_TRUE(end["isWin"].toBool());
	// The turns are counted again from the report: commandList is text that must be decoded and
	// turned back from its stored form, and operations with an opType above USE_GEM don't count.
	int moves = 0;
	Value operations = engine::Json::fromStored(engine::Json::decode(told["btResult"]["commandList"].toText()).value);
	for (const Value &operation : operations.items())
		moves += operation["opType"].toInt() <= battle::OpType::USE_GEM;
	EXPECT_EQ(end["turnNum"], moves);
	EXPECT_GE(end["score"].toInt(), 10);
	EXPECT_EQ(end["totalScore"], end["score"]);
	EXPECT_EQ(code("groupPKFight", rival), server::errorCode("WRONG_PARAMETER")) << "beaten already";
	EXPECT_EQ(mira.ask("groupPKReport").content["attack"].size(), 1u);
	auto own = [&] {
		for (const Value &member : mira.ask("groupPKScore").content["scores"].items())
			if (member["uid"] == run->player("mira")->uid())
				return member.clone();
		return Value();
	};
	Value score = own();
	// own() returns the whole record of the member, so the comparison after this later fight would
	// catch anything that the defeat wrote there, not just a changed score.
	now += 60;
	Value other = Value::table({{"uid", members.at(3)["uid"]}, {"index", 1}});
	mira.ask("groupPKFight", other);
	mira.ask("groupPKFightEnd", report(false));
	EXPECT_EQ(own(), score) << "a lost attack costs no place among equal ones";

	// The fights end, and he is still in one.
	mira.ask("groupPKFight", other);
	// The count of this resource tells whether the rewards have come. It must stay as it is when
	// the stage ends, because his open fight may still change the places.
	int64_t before = run->player("mira")->count({3});
	calendar.nextStage(season);
	EXPECT_EQ(run->player("mira")->count({3}), before);
	Value late = report(true);
	// Value(...) copies the handle and not the table behind it, so set changes late itself. With
	// rules at 1 the server takes turnNum from totalRound, hence the 11 below, where the first
	// fight had its commands counted.
	Value(late["btResult"]).set("totalRound", 11);
	Value(server::openVersus(*run->player("mira"), server::BattleTypeEnum::GROUP_PK)["fight"])
		.set("rules", 1); // of an older game
	end = mira.ask("groupPKFightEnd", late).content["groupPKInfo"];
	EXPECT_GE(end["score"].toInt(), 10);
	EXPECT_EQ(end["turnNum"], 11);
	// The late fight is over and an hour has gone by, so this poll pays what was held back.
	now += 3600;
	run->poll();
	EXPECT_GT(run->player("mira")->count({3}), before);
	before = run->player("mira")->count({3});
	// Set by hand, so that the start of the next season has something to clear.
	run->player("mira")->state("groupPK").set("isChallenged", true);
	calendar.nextStage(season);
	EXPECT_EQ(run->player("mira")->count({3}), before) << "once";
	calendar.finish(season);
	calendar.start(season);
	EXPECT_FALSE(run->player("mira")->state("groupPK")["isChallenged"].toBool()) << "of the last season";
	told = mira.ask("competitionShowInfo").content;
	EXPECT_TRUE(told["seasonReward"].empty()) << "the ladder goes on";
	EXPECT_FALSE(told["isNewSeason"].toBool());
}

// The places wait for an open fight, and the server is stopped during that wait. What is still
// owed must therefore come from the saved state, as nothing in memory outlives run.reset().
TEST_F(ServerTest, PlacesAreRewardedThoughTheServerEndsWhileAFightIsWaitedFor)
{
	constexpr int season = 920100003;
	// Seconds. At 60 after the stage's end nothing is paid yet; at 60 + 900 = 960 the places are
	// rewarded though the fight was never ended.
	constexpr int64_t waited = 900;
	auto run = start();
	auto client = std::make_unique<Client>(*run);
	enterKingdom(*client);
	auto &calendar = run->world().calendar();
	calendar.start(season);
	client->ask("groupPKSignUp");
	calendar.nextStage(season);
	calendar.nextStage(season);
	Value rival = client->ask("groupPKInfo").content["members"].at(2)["uid"];
	ASSERT_TRUE(client->ask("groupPKFight", Value::table({{"uid", rival}, {"index", 1}})).content["begin"]);
	calendar.nextStage(season);
	// The client was made on *run, so it has to go before the server does.
	client.reset();
	run.reset();

	now += 60;
	run = start();
	client = std::make_unique<Client>(*run);
	enterKingdom(*client);
	auto reward = [&] { return run->player("mira")->state("groupPK")["seasonReward"]; };
	EXPECT_FALSE(reward());
	EXPECT_EQ(run->player("mira")->state("versus")["begun"].size(), 1u) << "he may still end it";
	now += waited;
	run->poll();
	EXPECT_TRUE(reward());
}

// His defenders may be those of his first days.
TEST_F(ServerTest, AGroupIsAsStrongAsTheHeroesWhomSomebodyCanSend)
{
	constexpr int season = 920100003;
	auto run = start();
	Client mira(*run);
	enterKingdom(mira);
	server::Lord &lord = run->player("mira")->lord();
	// These go straight into his list before the sign-up, which makes his strongest team far
	// better than a party of his first days.
	for (int heroID : {200100003, 200100004, 200100006, 200100016, 200100022})
		lord.heroInfos.push_back({.id = heroID, .heroID = heroID, .level = 40, .quality = 4});
	run->world().calendar().start(season);
	mira.ask("groupPKSignUp");
	run->world().calendar().nextStage(season);
	Value members = mira.ask("groupPKInfo").content["members"];
	ASSERT_EQ(members.size(), 10u);
	// The yardstick is the best team that he could send, not the one he has set. Each opponent's
	// defenders must have more than half its power.
	int64_t own = server::powerOf(server::strongestTeam(lord));
	for (const Value &member : members.items())
		if (member["uid"] != lord.uid) {
			EXPECT_GT(server::powerOf(engine::fromRecord<server::Team>(member["defenseParty"])), own / 2);
		}
}

// Neither of the two fights, so their scores are equal and something else must order them. Lena's
// 2500 trophies are set before the groups are formed, and that order has to hold until the
// rewards.
TEST_F(ServerTest, EqualScoresAreRewardedInTheOrderThatTheGroupSees)
{
	constexpr int season = 920100003;
	auto run = start();
	Client mira(*run), lena(*run);
	enterKingdom(mira, "mira");
	enterKingdom(lena, "lena");
	auto &calendar = run->world().calendar();
	calendar.start(season);
	mira.ask("groupPKSignUp");
	lena.ask("groupPKSignUp");
	server::Player &first = *run->player("lena"), &second = *run->player("mira");
	first.lord().trophyNum = 2500;
	calendar.nextStage(season);
	calendar.nextStage(season);

	// If equal scores were ordered by the smaller uid, mira would come first. This makes sure that
	// the test can tell the difference.
	ASSERT_GT(first.uid(), second.uid());
	first.state("groupPK").set("isChallenged", true);
	lena.ask("groupPKInfo"); // for a card that only tells his place
	EXPECT_TRUE(first.state("groupPK")["isChallenged"].toBool());
	lena.ask("groupPKInfo", Value::table({{"isSeen", true}}));
	EXPECT_FALSE(first.state("groupPK")["isChallenged"].toBool());

	first.lord().trophyNum = 0; // the ladder has begun anew meanwhile: what the group was promised stays
	int64_t before = first.count({3}), others = second.count({3});
	calendar.nextStage(season);
	EXPECT_EQ(first.count({3}) - before, 345);
	EXPECT_LT(second.count({3}) - others, 345);
}

// Nobody may score twice against the same member, even in a season whose records lack the list of
// the beaten. The defense reports of the player must then be enough to tell who has already won
// against her.
TEST_F(ServerTest, EachOfAGroupIsBeatenOnceByEachOther)
{
	constexpr int season = 920100003;
	auto run = start();
	Client mira(*run);
	enterKingdom(mira);
	auto &calendar = run->world().calendar();
	calendar.start(season);
	mira.ask("groupPKSignUp");
	calendar.nextStage(season);
	calendar.nextStage(season);
	Value lost = Value::list(), group = run->world().state("groupPK")["groups"].at(1);
	// member is a handle to the world's own record, so set and remove change the running season.
	for (Value member : group.items()) { // as a season stands that began when lords didn't keep whom they had beaten
		lost.push(Value::table({{"winnerUID", member["uid"]}}));
		member.set("score", 60);
		member.remove("beaten");
	}
	// The state gets a clone. If it held lost itself, a new defeat would be added to the expected
	// value as well and go unnoticed.
	run->player("mira")->state("groupPK").set("defense", lost.clone());
	for (int day = 0; day < 6; day++) {
		now += 86400;
		run->poll();
	}
	EXPECT_EQ(run->player("mira")->state("groupPK")["defense"], lost);
	for (const Value &member : run->world().state("groupPK")["groups"].at(1).items()) {
		auto beaten = engine::fromRecord<std::vector<int64_t>>(member["beaten"]);
		// A set drops duplicates, so equal sizes mean that no uid stands in the list twice.
		EXPECT_EQ(std::set(beaten.begin(), beaten.end()).size(), beaten.size());
		// Nine others at no more than 15 points a victory make 135 the highest possible score.
		EXPECT_LE(member["score"].toInt(), 9 * 15);
	}
}
