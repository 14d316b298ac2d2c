#include "server/ServerFixture.h"
#include "support/HonestReport.h"

#include "server/BattleEnum.h"
#include "server/World.h"
#include "server/competition.h"

using namespace test;

namespace {

struct LadderTest : ServerTest {
	std::unique_ptr<Server> run = start();

	// Logs in, and is known to the ladder.
	std::unique_ptr<Client> enter(const char *name, int level = 0)
	{
		auto client = std::make_unique<Client>(*run);
		enterKingdom(*client, name);
		if (level)
			run->player(name)->lord().playerLev = level;
		return client;
	}
	// Of the fight that he has begun. avenged: the report of the defence that he strikes back for.
	Value report(const char *name, bool isWin, const Value &avenged = {})
	{
		return test::versusReport(*run->player(name), isWin, server::BattleTypeEnum::COMPETITION, avenged.toWhole());
	}
	static Value fight(bool isRevenge = false) { return Value::table({{"index", 1}, {"isRevenge", isRevenge}}); }
};

} // namespace

TEST_F(LadderTest, LordsOfAnyStrengthFindOpponentsNearThem)
{
	for (auto [name, heroLevel, trophies] : {std::tuple("weak", 1, 0), {"middling", 25, 150}, {"strong", 60, 2500}}) {
		auto client = enter(name, 10);
		server::Lord &lord = run->player(name)->lord();
		lord.trophyNum = trophies;
		for (server::Hero &hero : lord.heroInfos)
			hero.level = heroLevel, hero.quality = 1 + heroLevel / 12;
		int64_t own = server::powerOf(server::strongestTeam(lord));
		Value found;
		for (int times = 0; times < 5 && !found["matchInfo"]; times++)
			found = client->ask("competitionMatch", Value::table({{"matchTimes", times}})).content;
		auto team = engine::fromRecord<server::Team>(found["matchInfo"]["pvpOpponetBtData"]);
		ASSERT_FALSE(team.heroInfos.empty()) << name;
		EXPECT_GT(server::powerOf(team), own * 55 / 100) << name;
		EXPECT_LT(server::powerOf(team), own * 115 / 100) << name;
	}
}

// Weeks go by, and there is still somebody to climb past. Whoever looks an opponent up finds the heroes that he has met.
TEST_F(LadderTest, OthersGrowHoldEachRankAndAreTheSameEverywhere)
{
	auto mira = enter("mira");
	auto meet = [&] {
		Value met = mira->ask("competitionMatch", Value::table({{"matchTimes", 3}})).content["matchInfo"];
		Value known = mira->ask("playeInfoGet", Value::table({{"uid", met["opponentInfo"]["uid"]}})).content["strongLineup"];
		EXPECT_TRUE(met && met["pvpOpponetBtData"]["heroInfos"] == known) << now;
	};
	auto strongest = [&] {
		int64_t power = 0;
		for (const server::Lord *lord : run->world().lords())
			power = std::max(power, lord->isRobot ? lord->combat() : 0);
		return power;
	};
	meet();
	int64_t before = strongest();
	for (int day = 0; day < 16; day++) { // to a Sunday
		now += 86400;
		run->poll();
	}
	EXPECT_GT(strongest(), before * 21 / 20);
	std::set<int> held;
	for (const server::Lord *lord : run->world().lords())
		if (lord->isRobot)
			held.insert(server::ladderRank(run->world(), lord->trophyNum));
	EXPECT_EQ(held.size(), run->world().table("competition_rank").size());
	meet();
}

TEST_F(LadderTest, InAnOldKingdomTheOthersClimbFromTheNextSeasonOn)
{
	run->world().state("life").set("born", now - 30 * 86400);
	auto highest = [&] {
		int most = 0;
		for (const server::Lord *lord : run->world().lords())
			most = std::max(most, lord->trophyNum);
		return most;
	};
	int before = highest();
	for (int day = 0; day < 2; day++, now += 86400, run->poll())
		EXPECT_EQ(highest(), before);
	now += 7 * 86400;
	run->poll();
	EXPECT_GT(highest(), before);
}

TEST_F(LadderTest, TwoPeopleFightAndBothReportsAgree)
{
	auto mira = enter("mira"), lena = enter("lena", 30);
	server::Lord &other = run->player("lena")->lord();
	other.heroInfos = run->player("mira")->lord().heroInfos;
	const server::Lord &own = run->player("mira")->lord();
	other.trophyNum = own.trophyNum;
	EXPECT_NE(run->world().rank(other), run->world().rank(own)) << "no place is shared";
	other.trophyNum = 130;
	Value match = mira->ask("competitionOpponent").content;
	ASSERT_EQ(match["matchInfo"]["opponentInfo"]["uid"].toWhole(), other.uid);

	Value begun = mira->ask("competitionFight", Value::table({{"index", 1}})).content;
	EXPECT_EQ(begun["begin"]["defender"], match["matchInfo"]["pvpOpponetBtData"]);
	EXPECT_EQ(run->player("mira")->count({6}), 9);
	Value again = mira->ask("competitionFight", Value::table({{"index", 1}})).content; // the first one broke off
	EXPECT_EQ(again["begin"]["randSeed"], begun["begin"]["randSeed"]);
	EXPECT_EQ(run->player("mira")->count({6}), 9);

	Value told = report("mira", true), boasting = told.clone();
	Value(boasting["btResult"]).set("commandList", R"([{"opType": 6, "opParam": {}}, {"opType": 99, "opParam": {}}])");
	EXPECT_EQ(mira->ask("competitionFightEnd", boasting).userData.toInt(), server::errorCode("BATTLE_UNSOUND"));
	Value end = mira->ask("competitionFightEnd", told).content;
	EXPECT_EQ(mira->ask("competitionFightEnd", told).content, end) << "the answer was lost";
	int up = match["trophyUp"].toInt();
	EXPECT_EQ(run->player("mira")->lord().trophyNum, 120 + up);
	Value attack = end["competitionPKEnd"]["warRePort"], defence = lena->ask("sentryTowerInfo").content["reports"].at(1);
	EXPECT_TRUE(attack["isWin"].toBool() && attack["isAttack"].toBool());
	EXPECT_FALSE(defence["isWin"].toBool() || defence["isAttack"].toBool());
	EXPECT_EQ(attack["detail"], defence["detail"]);
	EXPECT_EQ(attack["warTime"], defence["warTime"]);
	EXPECT_EQ(130 + defence["trophyUpNum"].toInt(), other.trophyNum);

	// Lena strikes back, loses, and may try once more.
	Value ask = Value::table({{"reportID", defence["id"]}, {"isRevenge", true}});
	for (int left : {1, 0}) {
		EXPECT_EQ(lena->ask("competitionRematch", ask).content["matchInfo"]["opponentInfo"]["nickname"].toText(), "Mira");
		lena->ask("competitionFight", fight(true));
		Value lost = lena->ask("competitionFightEnd", report("lena", false, defence["id"])).content["competitionPKEnd"];
		EXPECT_EQ(lost["vengeNum"].toInt(), left);
		EXPECT_EQ(lost["vengeID"], defence["id"]);
	}
	EXPECT_EQ(lena->ask("competitionRematch", ask).userData.toInt(), server::errorCode("REVENGE_OVER"));
}

TEST_F(LadderTest, ARevengeIsNoUsualFightThatBrokeOff)
{
	auto mira = enter("mira", 10), lena = enter("lena", 30);
	run->player("lena")->lord().heroInfos = run->player("mira")->lord().heroInfos;
	auto meet = [&](const char *name, const char *other) {
		const server::Lord &lord = run->player(other)->lord();
		Value match = server::makeMatch(*run->player(name), lord, server::strongestTeam(lord));
		run->player(name)->state("competition").set("match", match);
	};
	meet("lena", "mira");
	lena->ask("competitionFight", Value::table({{"index", 1}}));
	lena->ask("competitionFightEnd", report("lena", true));

	meet("mira", "lena");
	Value usual = mira->ask("competitionFight", Value::table({{"index", 1}})).content["begin"];
	Value defence = run->player("mira")->entries("towerReports").rbegin()->first;
	Value match = mira->ask("competitionRematch", Value::table({{"reportID", defence}, {"isRevenge", true}})).content;
	ASSERT_TRUE(match["matchInfo"]);
	EXPECT_FALSE(match["hasBegun"].toBool());
	EXPECT_NE(mira->ask("competitionFight", fight(true)).content["begin"]["randSeed"], usual["randSeed"]);
	Value end = mira->ask("competitionFightEnd", report("mira", false, defence)).content["competitionPKEnd"];
	EXPECT_EQ(end["vengeID"], defence);
	EXPECT_EQ(end["vengeNum"].toInt(), 1);
	EXPECT_TRUE(mira->ask("competitionOpponent").content["hasBegun"].toBool()) << "who stood there still does";
	EXPECT_EQ(mira->ask("competitionFight", fight()).content["begin"]["randSeed"], usual["randSeed"]);
}

// Each kind keeps the fight that broke off, and a look at another one costs nothing.
TEST_F(LadderTest, AFightThatBrokeOffOutlivesAllOthers)
{
	constexpr int first = 902050004, second = 902050005;
	auto mira = enter("mira");
	server::Player &lord = *run->player("mira");
	Value match = mira->ask("competitionOpponent").content;
	Value ladder = mira->ask("competitionFight", fight()).content["begin"];
	int trophies = lord.lord().trophyNum;

	Value state = lord.state("versus"); // as kingdoms of before keep it
	state.set("open", server::openVersus(lord, server::BattleTypeEnum::COMPETITION));
	state.set("begun", {});

	auto storm = [&](int sectionID) { // the lord of the ladder holds both strongholds
		Value versus = lord.state("competition")["match"].clone();
		versus.set("battleType", int(server::BattleTypeEnum::OUTPOST));
		versus.set("sectionID", sectionID);
		return server::payFight(lord, versus, 1).content["begin"]["randSeed"];
	};
	Value seed = storm(first);
	EXPECT_NE(seed, ladder["randSeed"]);
	EXPECT_NE(storm(second), seed);
	EXPECT_EQ(storm(first), seed);
	EXPECT_EQ(lord.lord().trophyNum, trophies);
	Value again = mira->ask("competitionOpponent").content;
	EXPECT_TRUE(again["hasBegun"].toBool());
	EXPECT_EQ(again["matchInfo"]["opponentInfo"]["uid"], match["matchInfo"]["opponentInfo"]["uid"]);
	EXPECT_EQ(mira->ask("competitionFight", fight()).content["begin"], ladder);
	EXPECT_TRUE(mira->ask("competitionFightEnd", report("mira", true)).content["isWin"].toBool());
	EXPECT_GT(lord.lord().trophyNum, trophies);
}

TEST_F(LadderTest, AFightOfTheLastEveningIsEndedThenOrLostInItsSeason)
{
	auto mira = enter("mira");
	server::Player &lord = *run->player("mira");
	lord.lord().trophyNum = 90;
	mira->ask("competitionOpponent");
	Value begun = mira->ask("competitionFight", fight()).content["begin"];
	ASSERT_TRUE(begun);
	now = mira->ask("competitionShowInfo").content["dieTime"].toReal() + 60;
	run->poll();
	EXPECT_TRUE(mira->ask("competitionShowInfo").content["hasBegun"].toBool());
	EXPECT_TRUE(mira->ask("competitionOpponent").content["hasBegun"].toBool());
	EXPECT_EQ(mira->ask("competitionMatch", Value::table({{"isChangeOpponent", true}})).userData.toInt(),
			  server::errorCode("LADDER_CLOSED"));
	EXPECT_EQ(mira->ask("competitionFight", fight()).content["begin"], begun);
	Value late = report("mira", true);

	now = mira->ask("competitionShowInfo").content["dieTime"].toReal() + 60;
	run->poll();
	int trophies = lord.lord().trophyNum;
	EXPECT_LT(trophies, 90);
	EXPECT_FALSE(mira->ask("competitionShowInfo").content["seasonReward"].empty()) << "he has fought in it";
	Value end = mira->ask("competitionFightEnd", late).content;
	EXPECT_TRUE(end && !end["isWin"].toBool() && end["isTooLate"].toBool()) << "he is told that it was lost, and why";
	EXPECT_FALSE(mira->ask("competitionOpponent").content["hasBegun"].toBool());
	mira->ask("competitionFight", fight());
	EXPECT_EQ(lord.lord().trophyNum, trophies) << "nothing of the old season follows";
}

// Looking for somebody else is no way out of a lost fight, and has its price.
TEST_F(LadderTest, WhoLeavesAFightHasLostItAndAnotherOpponentCosts)
{
	auto mira = enter("mira");
	server::Player &lord = *run->player("mira");
	int64_t first = mira->ask("competitionMatch").content["matchInfo"]["opponentInfo"]["uid"].toWhole(), gold = lord.count({1});
	EXPECT_EQ(mira->ask("competitionMatch").content["matchInfo"]["opponentInfo"]["uid"].toWhole(), first);
	EXPECT_EQ(lord.count({1}), gold);
	mira->ask("competitionMatch", Value::table({{"isChangeOpponent", true}}));
	EXPECT_LT(lord.count({1}), gold);

	int trophies = lord.lord().trophyNum;
	ASSERT_TRUE(mira->ask("competitionFight", Value::table({{"index", 1}})).content["begin"]);
	mira->ask("competitionMatch", Value::table({{"isChangeOpponent", true}}));
	EXPECT_LT(lord.lord().trophyNum, trophies);
	trophies = lord.lord().trophyNum;
	auto told = std::ranges::find_if(mira->all, [](auto &one) { return one.name == "competitionSync"; });
	ASSERT_NE(told, mira->all.end());
	EXPECT_EQ(told->content["trophyNum"], trophies);
	mira->ask("competitionFight", Value::table({{"index", 1}}));
	mira->ask("competitionFightEnd", report("mira", false));
	EXPECT_LT(lord.lord().trophyNum, trophies) << "fought and lost";
}

TEST_F(LadderTest, AFightIsAsLongAtAnySpeed)
{
	auto mira = enter("mira");
	server::Player &lord = *run->player("mira");
	mira->ask("competitionOpponent");
	mira->ask("competitionFight", fight());
	Value told = report("mira", true)["btResult"], open = server::openVersus(lord, server::BattleTypeEnum::COMPETITION);
	now += 100;
	for (auto [duration, counted] : {std::pair(290, 290), {2900, 300}}) { // three times as fast, and at a speed that there isn't
		told.set("duration", duration);
		told.set("battleDuration", duration / 3);
		Value checked = server::checkedReport(lord, open, told);
		EXPECT_EQ(checked["duration"], counted);
		EXPECT_EQ(checked["battleDuration"], std::min(duration / 3, 100));
	}
}

TEST_F(LadderTest, DaysBringBoxesAndWeeksEndTheSeason)
{
	auto mira = enter("mira");
	run->player("mira")->lord().trophyNum = 220;
	for (int i = 0; i < 5; i++) {
		ASSERT_TRUE(mira->ask("competitionOpponent").content["matchInfo"]);
		mira->ask("competitionFight", Value::table({{"index", 1}}));
		mira->ask("competitionFightEnd", report("mira", true));
	}
	EXPECT_EQ(mira->ask("competitionShowInfo").content["boxStates"].at(1)["state"].toInt(), 1);
	Value box = Value::table({{"boxID", 1}});
	EXPECT_FALSE(mira->ask("competitionGetBox", box).content["reward"].empty());
	EXPECT_EQ(mira->ask("competitionGetBox", box).userData.toInt(), server::errorCode("WRONG_PARAMETER"));
	run->player("mira")->state("competition").set("progressNum", 100); // the other boxes are full, and stay closed
	EXPECT_TRUE(run->player("mira")->state("leftRewardSync")["reward"].empty());

	Value info = mira->ask("competitionShowInfo").content;
	EXPECT_EQ(info["state"].toInt(), 1);
	now = info["dieTime"].toReal() + 60;
	run->poll();
	EXPECT_EQ(mira->ask("competitionMatch").userData.toInt(), server::errorCode("LADDER_CLOSED"));
	info = mira->ask("competitionShowInfo").content;
	EXPECT_EQ(info["state"].toInt(), 2);
	EXPECT_FALSE(run->player("mira")->state("leftRewardSync")["reward"].empty());
	int before = run->player("mira")->lord().trophyNum;
	now = info["dieTime"].toReal() + 60;
	run->poll();
	info = mira->ask("competitionShowInfo").content;
	EXPECT_LT(run->player("mira")->lord().trophyNum, before);
	EXPECT_FALSE(info["seasonReward"].empty());
	EXPECT_TRUE(info["isNewSeason"].toBool());
	EXPECT_EQ(mira->ask("competitionShowInfo").content["seasonReward"], info["seasonReward"]) << "until it has been shown";
	mira->ask("competitionSeasonSeen");
	EXPECT_TRUE(mira->ask("competitionShowInfo").content["seasonReward"].empty());
	EXPECT_EQ(info["progressNum"].toInt(), 0);
	EXPECT_TRUE(mira->ask("competitionOpponent").content["matchInfo"]);
	now += 7 * 86400;
	run->poll();
	EXPECT_TRUE(mira->ask("competitionShowInfo").content["seasonReward"].empty()) << "a season without a fight";
}

TEST_F(LadderTest, AFullBoxThatNobodyOpenedWaitsForItsOwner)
{
	auto mira = enter("mira");
	auto inBoxes = [&] { // something that only the ladder leaves behind
		int64_t sum = 0;
		for (const Value &item : run->player("mira")->state("leftRewardSync")["reward"].items())
			sum += item["id"] == 227010001 ? item["count"].toWhole() : 0;
		return sum;
	};
	for (auto [fights, expected] : {std::pair(4, 0), {5, 1}, {0, 1}}) {
		run->player("mira")->state("competition").set("progressNum", fights);
		now += 86400;
		run->poll();
		EXPECT_EQ(inBoxes(), expected) << fights;
	}
}

TEST_F(LadderTest, TheTowerGathersIsAttackedAndEmptied)
{
	auto mira = enter("mira");
	mira->ask("competitionOpponent");
	mira->ask("competitionFight", Value::table({{"index", 1}}));
	mira->ask("competitionFightEnd", report("mira", false));
	now += 3 * 86400;
	run->poll();
	Value tower = mira->ask("sentryTowerInfo").content;
	EXPECT_GT(tower["storage"].at(1)["count"].toWhole(), 0);
	EXPECT_GT(tower["reports"].size(), 0u);
	int64_t gold = run->player("mira")->count({1});
	Value reward = mira->ask("sentryTowerCollect").content["reward"];
	EXPECT_EQ(reward, tower["storage"]);
	EXPECT_EQ(run->player("mira")->count({1}), gold + reward.at(1)["count"].toWhole());
	EXPECT_EQ(mira->ask("sentryTowerCollect").userData.toInt(), server::errorCode("TOWER_TOO_EARLY"));
	run->player("mira")->state("sentryTower").set("collectTime", 0);
	for (int i = 0; i < 2; i++) // who finds nothing there doesn't have to wait
		EXPECT_EQ(mira->ask("sentryTowerCollect").userData.toInt(), 0);
}
