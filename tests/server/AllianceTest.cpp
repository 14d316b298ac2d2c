/*
 * Plays alliances on a running server, mostly through the requests that clients send, and partly
 * by changing the world directly where a situation would take long to arise. Each test gets a
 * fresh server from the fixture. A request is judged by its error code, by the pushes other
 * players hear and by the state left in the world. Time passes only when a test moves the clock
 * and polls, and that is when generated lords act and daily work is done.
 */
#include "server/AllianceEnum.h"
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"

#include "server/Feature.h"
#include "server/alliance.h"
#include "support/OtherPlayer.h"

using namespace engine;
using namespace serverEnum;
using server::World;
using test::OtherPlayer;
using test::ServerTest;

namespace {

constexpr int64_t morningStar = 10000028, ironOath = 10000029, quietHarbour = 10000030; // Mira's, an open one, one that verifies

struct AllianceServerTest : ServerTest {
	std::unique_ptr<server::Server> run = start();
	int64_t outsider(const char *account) // everybody here begins in the first one
	{
		int64_t uid = run->player(account)->uid();
		// Alliance 0 means none, so this takes the lord out of the one he began in.
		run->world().join(uid, 0);
		return uid;
	}
	// The alliance must exist, for the pointer is followed unchecked; a dissolved one has to be
	// looked up through the world.
	server::Alliance &alliance(int64_t aid) { return *run->world().alliance(aid); }
	// 0 means that the request was granted.
	int refusal(OtherPlayer &player, const char *request, const Value &arguments = Value::table())
	{
		return player.ask(request, arguments).userData.toInt();
	}
	void pass(double seconds)
	{
		// The clock leaps in one go and the server is polled once, so everything due in between
		// has to be caught up in that poll.
		now += seconds;
		run->poll();
	}
};

} // namespace

TEST_F(AllianceServerTest, RightsComeFromThePositionWhateverAClientAsks)
{
	OtherPlayer mira(*run, "mira"), lena(*run, "lena");
	int64_t lenaUid = outsider("lena");
	int noRight = server::errorCode("ALLIANCE_NO_RIGHT");
	EXPECT_EQ(refusal(lena, "allianceJoin", Value::table({{"aid", morningStar}})), 0);
	EXPECT_EQ(run->player("lena")->lord().allianceID, 0); // they verify
	EXPECT_EQ(mira.heard("allianceApplyNew")->operator[]("applyInfo")["uid"], lenaUid);
	// Lena gets the push only now; her own request did no more than put her on the list.
	EXPECT_EQ(refusal(mira, "allianceAgreeJoin", Value::table({{"uid", lenaUid}})), 0);
	EXPECT_EQ(lena.heard("allianceSync")->operator[]("own")["allianceInfo"]["allianceName"], "Morning Star");
	EXPECT_EQ(refusal(mira, "allianceAgreeJoin", Value::table({{"uid", lenaUid}})),
			  server::errorCode("ALLIANCE_ALREADY_APPROVED"));

	using Position = AlliancePositionEnum;
	struct Try {
		const char *request;
		Value arguments;
		int from; // the lowest position that may
	};
	// These are the uids of generated members who hold the positions named.
	int64_t ordinary = 3, elite = 2, deputy = 1;
	const Try tries[] = {
		{"allianceChangeInfo", Value::table({{"announcement", "Hello"}}), Position::DEPUTY_LEADER},
		{"allianceApplyList", Value::table(), Position::ELITE},
		{"allianceSetPosition", Value::table({{"uid", ordinary}, {"position", Position::ELITE}}), Position::DEPUTY_LEADER},
		{"allianceSetPosition", Value::table({{"uid", ordinary}, {"position", Position::DEPUTY_LEADER}}), Position::LEADER},
		{"allianceSetPosition", Value::table({{"uid", lenaUid}, {"position", Position::LEADER}}), 0},
		{"allianceSetPosition", Value::table({{"position", Position::ELITE}}), 0}, // of nobody
		{"allianceKickOut", Value::table({{"uid", deputy}}), Position::LEADER},
		{"allianceKickOut", Value::table({{"uid", elite}}), Position::DEPUTY_LEADER}};
	for (int position : {Position::ORDINARY, Position::ELITE, Position::DEPUTY_LEADER, Position::LEADER})
		for (const Try &one : tries) {
			// A full copy, taken before the try, because a granted request really changes the
			// alliance.
			server::Alliance &own = alliance(morningStar), before = own;
			server::appoint(run->world(), morningStar, lenaUid, position);
			// A smaller number is a higher position. With from at DEPUTY_LEADER the deputy and the
			// leader get 0, the elite and the ordinary member a refusal.
			int expected = position <= one.from ? 0 : noRight;
			EXPECT_EQ(refusal(lena, one.request, one.arguments), expected) << one.request << " as " << position;
			// Joining comes first, since it sets right the lords who were thrown out. The copy
			// then brings back the positions, which joining alone would not.
			for (int64_t uid : before.members)
				run->world().join(uid, morningStar);
			alliance(morningStar) = before;
		}
	EXPECT_EQ(refusal(mira, "allianceKickOut", Value::table({{"uid", lenaUid}})), 0);
	// The second request finds her gone already and still counts as granted, whereas giving a
	// position to someone gone is an error.
	EXPECT_EQ(refusal(mira, "allianceKickOut", Value::table({{"uid", lenaUid}})), 0); // two leaders at once
	EXPECT_EQ(refusal(mira, "allianceSetPosition", Value::table({{"uid", lenaUid}, {"position", Position::ELITE}})),
			  server::errorCode("ALLIANCE_MEMBER_GONE"));
	Value told = *lena.heard("allianceSync");
	EXPECT_TRUE(told["isKicked"].toBool());
	EXPECT_EQ(told["own"]["removedFrom"], "Morning Star");
	lena.ask("allianceCancelPopup"); // he knows it now
	EXPECT_EQ(lena.ask("allianceGetInfo").content["own"]["removedFrom"].toText(), "");
}

TEST_F(AllianceServerTest, GeneratedLeadersAnswerAndAnAbsentOneIsDeposed)
{
	OtherPlayer lena(*run, "lena");
	run->world().lord(outsider("lena"))->trophyNum = 99;
	EXPECT_EQ(refusal(lena, "allianceJoin", Value::table({{"aid", ironOath}})), server::errorCode("ALLIANCE_TROPHIES"));
	EXPECT_EQ(refusal(lena, "allianceJoin", Value::table({{"aid", quietHarbour}})), 0);
	// Joining was only an application here, and the generated leader answers it within these 30
	// seconds.
	pass(30);
	ASSERT_EQ(run->player("lena")->lord().allianceID, quietHarbour);
	int64_t leader = alliance(quietHarbour).leader();
	// Six days of absence are not enough to depose a leader, eight are.
	run->world().lord(leader)->loginTime = run->world().now() - 6 * 86400;
	EXPECT_EQ(refusal(lena, "allianceImpeach"), server::errorCode("ALLIANCE_LEADER_STAYS"));
	run->world().lord(leader)->loginTime = run->world().now() - 8 * 86400;
	EXPECT_EQ(refusal(lena, "allianceImpeach"), 0);
	EXPECT_NE(alliance(quietHarbour).leader(), leader);
	EXPECT_EQ(alliance(quietHarbour).position(leader), AlliancePositionEnum::ORDINARY);
}

TEST_F(AllianceServerTest, WhoLeavesKeepsWhatHeHasEarnedThere)
{
	OtherPlayer mira(*run, "mira");
	pass(86400); // a monster has come
	// The commands bring the event to its next stage and give the duel points, so that there is
	// something to lose by leaving.
	ASSERT_EQ(server::obey(*run, "event start 920100601"), "");
	ASSERT_EQ(server::obey(*run, "event next 920100601"), "");
	ASSERT_EQ(server::obey(*run, "cheatDuel 20000"), "");
	Value raid = run->world().state("allianceBoss")["raids"][Value(morningStar)];
	// Writes through to the world's own table, not to a copy; the 22000 asked for below come from
	// here.
	Value(raid["damage"]).set(run->player("mira")->uid(), 22000);
	EXPECT_EQ(refusal(mira, "allianceExit"), 0);
	EXPECT_FALSE(run->player("mira")->state("leftRewardSync")["reward"].empty()) << "the duel's chests";
	pass(86400);
	EXPECT_EQ(mira.ask("allianceBossRewardReq").content["totalDamage"], 22000);
	// Asking doesn't use the reward up. Only the request that says it was seen does.
	EXPECT_EQ(mira.ask("allianceBossRewardReq").content["totalDamage"], 22000) << "until he has opened the chests";
	mira.ask("allianceBossRewardSeen");
	EXPECT_TRUE(mira.ask("allianceBossRewardReq").content.empty());
}

TEST_F(AllianceServerTest, GeneratedLordsLeaveRoomForPeople)
{
	// Fills the alliance to 30 with generated lords who have none, which is the number at which it
	// counts as full.
	for (const server::Lord *lord : run->world().lords())
		if (lord->isRobot && !lord->allianceID && alliance(ironOath).members.size() < 30)
			run->world().join(lord->uid, ironOath);
	ASSERT_EQ(alliance(ironOath).members.size(), 30u);
	// Forty separate polls, so that the daily work runs on each day and not once for all.
	for (int day = 0; day < 40; day++)
		pass(86400);
	size_t members = 0;
	for (const server::Alliance *one : run->world().alliances()) {
		// From 30 the generated members must shrink to 25, which leaves five places for people.
		EXPECT_LE(one->members.size(), 25u) << one->allianceName;
		members += one->members.size();
	}
	EXPECT_GT(members, 120u) << "they still join";
}

TEST_F(AllianceServerTest, WhoJoinsTakesPartAtOnce)
{
	OtherPlayer lena(*run, "lena");
	outsider("lena");
	EXPECT_EQ(refusal(lena, "allianceJoin", Value::table({{"aid", ironOath}})), 0);
	// She must hear the state of the fight by joining, without asking for it or waiting for the
	// next change.
	EXPECT_EQ((*lena.heard("allianceBossScheduleSync"))["state"], AllianceBossStateEnum::ATTACK);
	EXPECT_GT(lena.ask("allianceBossInfoReq", Value::table()).content["leftHp"].toWhole(), 0);
	EXPECT_EQ(refusal(lena, "allianceExit"), 0);
	// Leaving and coming back must work as well, and the duel is told again.
	EXPECT_EQ(refusal(lena, "allianceJoin", Value::table({{"aid", ironOath}})), 0);
	EXPECT_TRUE(lena.heard("allianceDuelSync"));
}

TEST_F(AllianceServerTest, InspiredMembersStrikeHarder)
{
	auto damageOf = [&](int64_t aid) {
		// Reads through the const state(), while the change further down goes through the other
		// one.
		return std::as_const(run->world()).state("allianceDuel")["sides"][aid]["damage"].toWhole();
	};
	pass(6 * 3600);
	int64_t others = damageOf(morningStar), before = damageOf(ironOath);
	Value side = run->world().state("allianceDuel")["sides"][ironOath];
	ASSERT_TRUE(side);
	side.set("inspireValue", 1'000'000); // a hundred times
	pass(18 * 3600);
	// Only what was added after the inspiration is compared. A factor of 20 is far below the
	// hundredfold and leaves room for different members and chance.
	EXPECT_GT(damageOf(ironOath) - before, 20 * (damageOf(morningStar) - others));
}

TEST_F(AllianceServerTest, AFounderPaysOnceAndHisLastStepDissolvesIt)
{
	OtherPlayer mira(*run, "mira");
	auto form = [](const char *name) {
		return Value::table({{"allianceName", name}, {"flagID", 2}, {"patternID", 3}, {"language", "en"}});
	};
	EXPECT_EQ(refusal(mira, "allianceCreate", form("Second")), server::errorCode("ALLIANCE_HAS_ONE"));
	EXPECT_EQ(refusal(mira, "allianceChangeInfo", form("Iron Oath")), server::errorCode("ALLIANCE_NAME_TAKEN"));
	EXPECT_EQ(alliance(morningStar).allianceName, "Morning Star");
	EXPECT_EQ(refusal(mira, "allianceExit"), 0);
	EXPECT_EQ(alliance(morningStar).leader(), 1); // her deputy
	// Noted after she has left, so that the refused attempts can be shown to cost nothing.
	int64_t crystals = run->player("mira")->resources().at(ResourceIDEnum::CRYSTAL);
	// Too short, blank in two kinds of spaces, too short once trimmed, broken UTF-8, an existing
	// name in other capitals with a space behind it, and too long.
	for (const char *name : {"a", "   ", "　　　", "A  ", "\xc3", "IRON Oath ", "much too long for a name"})
		EXPECT_NE(refusal(mira, "allianceCreate", form(name)), 0) << name;
	Value babble = form("Babel");
	babble.set("language", "<b>");
	EXPECT_NE(refusal(mira, "allianceCreate", babble), 0);
	EXPECT_EQ(run->player("mira")->resources().at(ResourceIDEnum::CRYSTAL), crystals);
	// The line break becomes a space in the stored name, and the price of 200 is taken once.
	EXPECT_EQ(refusal(mira, "allianceCreate", form("New\nDawn")), 0);
	EXPECT_EQ(run->player("mira")->resources().at(ResourceIDEnum::CRYSTAL), crystals - 200);
	int64_t aid = run->player("mira")->lord().allianceID;
	EXPECT_EQ(alliance(aid).allianceName, "New Dawn");
	for (bool isNew : {true, false}) { // what says the same again is no news
		// "Hello " is stored without its trailing space, so the second "Hello" changes nothing and
		// must not appear in the chat.
		EXPECT_EQ(refusal(mira, "allianceChangeInfo", Value::table({{"announcement", isNew ? "Hello " : "Hello"}})), 0);
		EXPECT_EQ(mira.heard("chatNew").has_value(), isNew);
	}
	// She is the only member, so her leaving dissolves the alliance. The reward for this damage
	// has to be settled at that moment, and midnight must not pay it again.
	Value raid = run->world().state("allianceBoss")["raids"][Value(aid)];
	Value(raid["damage"]).set(run->player("mira")->uid(), 22000);
	EXPECT_EQ(refusal(mira, "allianceExit"), 0);
	EXPECT_EQ(run->world().alliance(aid), nullptr);
	EXPECT_EQ(mira.ask("allianceBossRewardReq").content["totalDamage"], 22000) << "nobody is left whom midnight would pay";
	mira.ask("allianceBossRewardSeen");
	pass(86400);
	EXPECT_TRUE(mira.ask("allianceBossRewardReq").content.empty());
}

TEST_F(AllianceServerTest, WhatAMemberBuysHoldsSomethingForAllButOnce)
{
	OtherPlayer mira(*run, "mira");
	std::string buyer =
		mira.ask("alliancePresentList", Value::table({{"startID", 0}})).content["presentList"].at(1)["name"].toText();
	// The buyer named in the list has to be one of her own alliance's members.
	EXPECT_TRUE(std::ranges::any_of(alliance(run->player("mira")->lord().allianceID).members, [&](int64_t member) {
		return run->world().lord(member)->nickname == buyer;
	})) << buyer;
	// Lord 2 is a member too, so Mira hears of his present without having bought anything.
	server::sharePresent(run->world(), *run->world().lord(2), 770004);
	Value present = (*mira.heard("alliancePresentNew"))["present"];
	auto received = mira.ask("alliancePresentRecv", Value::table({{"presentIDs", Value::list({present["presentID"]})}}));
	EXPECT_EQ(received.content["reward"].at(1)["count"], 10);
	// The same present a second time is refused.
	EXPECT_NE(refusal(mira, "alliancePresentRecv", Value::table({{"presentIDs", Value::list({present["presentID"]})}})), 0);
	server::sharePresent(run->world(), *run->world().lord(2), 770001); // has nothing for others
	EXPECT_FALSE(mira.heard("alliancePresentNew"));
	server::sharePresent(run->world(), *run->world().lord(2), 770002);
	present = (*mira.heard("alliancePresentNew"))["present"];
	// After three days a present that was never opened can no longer be had.
	pass(3 * 86400);
	EXPECT_EQ(refusal(mira, "alliancePresentRecv", Value::table({{"presentIDs", Value::list({present["presentID"]})}})),
			  server::errorCode("ALLIANCE_NO_PRESENT"));
}

TEST_F(AllianceServerTest, WhoHasJoinedAnotherOneNoLongerAsksToBeLetIn)
{
	OtherPlayer mira(*run, "mira"), lena(*run, "lena");
	outsider("lena");
	EXPECT_EQ(refusal(lena, "allianceJoin", Value::table({{"aid", morningStar}})), 0);
	int waiting = (*mira.heard("allianceApplyNew"))["applyNum"].toInt();
	EXPECT_EQ(refusal(lena, "allianceJoin", Value::table({{"aid", ironOath}})), 0);
	auto told = mira.heard("allianceSync");
	ASSERT_TRUE(told);
	// The application at the first alliance disappears when she is taken in elsewhere, and its
	// leader is told the lower number unasked.
	EXPECT_EQ((*told)["own"]["applyNum"], waiting - 1);
}

TEST_F(AllianceServerTest, AFullAllianceInvitesNobody)
{
	OtherPlayer mira(*run, "mira");
	// Lords from uid 20 upwards are put in until the alliance has its 30.
	for (int64_t uid = 20; alliance(morningStar).members.size() < 30; uid++)
		run->world().join(uid, morningStar);
	EXPECT_EQ(refusal(mira, "allianceRecruit"), server::errorCode("ALLIANCE_FULL"));
	// One place is free again. The refused call must not have started the waiting time between two
	// invitations.
	run->world().join(20, 0);
	EXPECT_EQ(refusal(mira, "allianceRecruit"), 0) << "without a pause";
}
