/*
 * Plays a client's fight against a titan through the stages of an event, and checks that damage,
 * places and prizes rest on the server's own reckoning. The fixture starts the event but doesn't
 * open the hunt: a test calls nextStage for that, asks for battleBegin, works out the battle with
 * honestReport and hands it in with battleEnd. Later stages close the hunt and then settle it. The
 * player's state is read straight from the server, so it can be compared with the answers.
 */
#include "server/ServerFixture.h"
#include "support/HonestReport.h"

#include "server/Calendar.h"
#include "server/ResourceEnum.h"
#include "server/World.h"

using namespace test;
using namespace serverEnum;

namespace {

struct MythBossServerTest : ServerTest {
	static constexpr int event = 920700001;
	// run must stay above mira, who refers to it: members are made in this order and destroyed in
	// the reverse one.
	std::unique_ptr<Server> run = start();
	Client mira{*run};
	MythBossServerTest()
	{
		enterKingdom(mira);
		run->world().calendar().start(event);
	}
	server::Player &player() { return *run->player("mira"); }
	int64_t crystals() { return player().count({.type = 3}); }
	void nextStage() { run->world().calendar().nextStage(event); }
	int code(const char *name, const Value &asked = {}) { return mira.ask(name, asked).userData.toInt(); }

	// Finds the titan team (partyType 6) with this index. The clone lets a test change heroes
	// without touching the player's state; a missing team gives an empty table.
	Value party(int index = 1)
	{
		for (const Value &kind : player().state("heroPartySync")["partys"].items())
			for (const Value &one : kind["group"].items())
				if (kind["partyType"] == 6 && one["index"] == index)
					return one.clone();
		return Value::table();
	}
	Value strike(int index = 1, int hard = 2)
	{
		int titanID = run->world().calendar().activity(event)->chapterID.value_or(0);
		return Value::table(
			{{"battleType", 11}, {"titanID", titanID}, {"teamIdx", index}, {"hard", hard}, {"party", party(index)}});
	}
	// What an honest client reports of the battle that has begun.
	Value fightOut(const Value &asked, const Value &begin, int itemID = 0)
	{
		return honestReport(run->world(), server::fightOf(player(), asked, begin), false, itemID);
	}
	// Hands in the open battle. The result is nothing when the server refuses, which the tests use
	// as a plain yes or no.
	Value report(const Value &btResult)
	{
		return mira.ask("battleEnd", Value::table({{"sectionID", 0}, {"btResult", btResult}})).content["mythBossInfo"];
	}
};

} // namespace

TEST_F(MythBossServerTest, OnlyWhatTheServerHasSeenItselfCountsAndPaysOnce)
{
	EXPECT_EQ(code("battleBegin", strike()), server::errorCode("TITAN_GONE")) << "he hasn't come yet";
	nextStage();
	Value locked = strike(2), others = strike();
	// The wrapper shares its table with the party in others, so this changes the request itself,
	// which then names other heroes than the stored team.
	Value(others["party"]).set("heroInfos", Value::list({Value::table({{"posID", 1}, {"heroID", 200100002}})}));
	EXPECT_NE(code("battleBegin", locked), 0);
	EXPECT_EQ(code("battleBegin", others), server::errorCode("TITAN_TEAM_CHANGED"));

	Value asked = strike(), begin = mira.ask("battleBegin", asked).content, told = fightOut(asked, begin),
		  boasting = told.clone(), forged = told.clone();
	int64_t true_ = told["totalDamage"].toWhole(), before = crystals();
	ASSERT_GT(true_, 0);
	// The replaced command list sets the attack to 999999. It is refused without ending the
	// battle, as the next report of the same one still counts.
	forged.set(
		"commandList",
		R"([{"opType": 6, "opParam": {}}, {"opType": 11, "opParam": {"battleSide": "attacker", "index": 1, "attrKey": "attack", "attrValue": 999999}}])");
	EXPECT_FALSE(report(forged)) << "developers' operations";
	EXPECT_EQ(crystals(), before);
	// 2^62 is claimed, but the answer holds the damage the server worked out. The second round
	// sends the same report again and must get the same answer, with newTotalHigh still true.
	boasting.set("totalDamage", int64_t(1) << 62);
	for (int again = 0; again < 2; again++) { // its answer was lost
		Value info = report(boasting);
		EXPECT_EQ(info["currDamage"], true_);
		EXPECT_EQ(info["totalDamage"], true_);
		EXPECT_TRUE(info["newTotalHigh"].toBool());
	}
	Value main = mira.ask("mythBossMainInfo").content;
	EXPECT_EQ(main["totalDamage"], true_);
	ASSERT_GT(main["grading"].toInt(), 0);
	int64_t paid = crystals() - before, owed = 0;
	// Rows are numbered titanID * 100 + grading, so grade 3 of a titan 7 would be row 703. The
	// grades from 1 to the present one are owed once, though the report came in twice.
	for (int grading = 1; grading <= main["grading"].toInt(); grading++)
		for (const server::Item &one :
			 server::costs(run->world().table("titan_grading")[asked["titanID"].toInt() * 100 + grading]["reward"]))
			owed += one.type == 3 ? one.count : 0;
	EXPECT_EQ(paid, owed);
}

TEST_F(MythBossServerTest, ABattleThatTheEventOutrunsStillCountsAndPlacesArePaidOnce)
{
	nextStage();
	now += 86400; // the world's lords strike too
	mira.names();
	Value asked = strike(1, 1), begin = mira.ask("battleBegin", asked).content, told = fightOut(asked, begin);
	// The hunt closes while a battle is open: a new one is refused, but the open one may still be
	// reported.
	nextStage();
	EXPECT_EQ(code("battleBegin", strike()), server::errorCode("TITAN_GONE"));
	EXPECT_GT(report(told)["totalDamage"].toWhole(), 0);
	Value ranks = mira.ask("mythBossRanking", Value::table({{"rankType", 1}})).content;
	EXPECT_GT(ranks["count"].toInt(), 20);
	EXPECT_GE(ranks["rankList"].at(1)["value"].toWhole(), ranks["rankList"].at(2)["value"].toWhole());

	int64_t before = crystals();
	// This stage settles the places. The state is cloned because mythBossSettleSeen empties it,
	// while the next start is still compared with it.
	nextStage();
	Value settled = player().state("mythBossSettle").clone();
	EXPECT_EQ(settled["titanID"], asked["titanID"]);
	EXPECT_EQ(settled["rank"], ranks["rank"]);
	int64_t paid = crystals() - before;
	EXPECT_GT(paid, 0);
	run->world().calendar().finish(event);
	EXPECT_EQ(crystals(), before + paid);
	mira.ask("mythBossSettleSeen");
	EXPECT_TRUE(player().state("mythBossSettle").empty());
	run->world().calendar().start(event);
	Value notice = mira.ask("mythBossActivityInfo").content;
	EXPECT_EQ(notice["grading"], settled["grading"]) << "the notice tells of the last one";
	EXPECT_EQ(mira.ask("mythBossMainInfo").content["totalDamage"].toWhole(), 0);
}

TEST_F(MythBossServerTest, WhoIsAwayAtTheEndGetsTheirPrize)
{
	nextStage();
	Value asked = strike(), begin = mira.ask("battleBegin", asked).content;
	EXPECT_GT(report(fightOut(asked, begin))["totalDamage"].toWhole(), 0);
	mira.tcp.close();
	run->poll();
	EXPECT_FALSE(player().isOnline());
	int64_t before = crystals();
	nextStage(), nextStage();
	EXPECT_GT(crystals(), before);
	EXPECT_GT(player().state("mythBossSettle")["rank"].toInt(), 0) << "and hears of it later";
}

TEST_F(MythBossServerTest, ThingsCountOnlyWhenTheyCameOutOfTheBag)
{
	constexpr int stone = 222010013;
	nextStage();
	server::Item stones{.type = 99, .id = stone};
	stones.count = player().count(stones);
	// Her whole stock is paid away, so the report uses a stone she doesn't have. The refusal
	// leaves the battle open, and the same report passes once battleUseItem has taken a stone.
	ASSERT_TRUE(player().pay({stones}));
	Value asked = strike(), told = fightOut(asked, mira.ask("battleBegin", asked).content, stone);
	EXPECT_FALSE(report(told));
	player().give({{.type = 99, .id = stone, .count = 1}});
	EXPECT_EQ(mira.ask("battleUseItem", Value::table({{"itemID", stone}})).content["itemID"], stone);
	EXPECT_GT(report(told)["currDamage"].toWhole(), 0);
}

TEST_F(MythBossServerTest, ATeamsDamageGoesWithWhoHasDealtIt)
{
	nextStage();
	Value asked = strike(), begin = mira.ask("battleBegin", asked).content;
	int64_t damage = report(fightOut(asked, begin))["currDamage"].toWhole();
	auto change = [&](int index, const Value &heroes) {
		return code("heroPartyReset",
					Value::table({{"partyType", 6}, {"index", index}, {"party", Value::table({{"heroInfos", heroes}})}}));
	};
	Value heroes = party()["heroInfos"], fewer = heroes.clone(), leaving = Value::list({heroes.at(1).clone()});
	EXPECT_NE(change(2, leaving), 0) << "he stands in the first team";
	fewer.remove(1);
	// Team 1 has to give the hero up before team 2 may take him. The change also drops the team's
	// entry, but not the best total.
	EXPECT_EQ(change(1, fewer), 0);
	EXPECT_EQ(change(2, leaving), 0);
	Value main = mira.ask("mythBossMainInfo").content;
	EXPECT_TRUE(main["teams"].empty());
	EXPECT_EQ(main["totalDamage"], damage) << "the best total stays";
	EXPECT_EQ(code("mythBossResetAllTeam"), 0);
	EXPECT_TRUE(party()["heroInfos"].empty());
	EXPECT_TRUE(party(2)["heroInfos"].empty());
}

TEST_F(MythBossServerTest, WhenTheTitanHasGoneHisHuntersAreFree)
{
	nextStage();
	Value hunters = party()["heroInfos"], fewer = hunters.clone(), moved = Value::list({hunters.at(1).clone()}),
		  guards = Value::list({Value::table({{"posID", 2}, {"troopUID", 1}})});
	fewer.remove(1);
	auto post = [&](int index, const Value &heroes, const Value &troops) {
		Value team = Value::table({{"heroInfos", heroes}, {"troopInfos", troops}});
		return code("heroPartyReset", Value::table({{"partyType", 6}, {"index", index}, {"party", team}}));
	};
	ASSERT_EQ(post(1, fewer, guards), 0);
	ASSERT_EQ(post(2, moved, Value::list()), 0);
	mira.tcp.close();
	run->poll();
	ASSERT_FALSE(player().isOnline());
	// Finishing the event reaches a player who is away, too: team 1 keeps its heroes and loses its
	// troops, and team 2 is emptied.
	run->world().calendar().finish(event);
	EXPECT_EQ(party()["heroInfos"], fewer);
	EXPECT_TRUE(party()["troopInfos"].empty());
	EXPECT_TRUE(party(2)["heroInfos"].empty());

	Client again{*run}; // what had stayed in an older kingdom goes, too
	// team is a copy that shares its table, so guards are written into the stored teams. The login
	// must clear them from the titan's team and leave them in the player's own.
	for (const Value &kind : player().state("heroPartySync")["partys"].items())
		for (Value team : kind["group"].items())
			team.set("troopInfos", guards);
	enterKingdom(again);
	EXPECT_TRUE(party()["troopInfos"].empty());
	EXPECT_EQ(player().state("heroPartySync")["partys"].at(2)["group"].at(1)["troopInfos"], guards) << "his own team's stay";
	player().give({{ResourceTypeEnum::HERO, 200100014, 1}, {ResourceTypeEnum::HERO, 200100016, 1}});
	again.ask("mythBossActivityInfo");
	EXPECT_EQ(party()["heroInfos"].size(), 5u);
	EXPECT_TRUE(party(2)["heroInfos"].empty()) << "it has to be earned anew";
}
