/*
 * Tests that purchases, prizes and fights cost and pay what they should, also when requests
 * repeat, links break or the program is closed. The fixture runs one server with an open store,
 * one client, and direct references to that player and the world, so a test can prepare a
 * situation by writing the state, send a request, and compare the purse. pass moves time and
 * polls, which is when deliveries, daily settlements and answers from others happen. Values taken
 * from the state share its tables, so setting them changes the server; clone makes a snapshot.
 */
#include "engine/files/Json.h"
#include "server/AllianceEnum.h"
#include "server/Calendar.h"
#include "server/ServerFixture.h"
#include "server/World.h"
#include "server/chat.h"
#include "server/competition.h"
#include "support/OtherPlayer.h"

using namespace test;

namespace {

// What costs a player something when it goes wrong, while every screen still looks right.
struct PaidOnceTest : ServerTest {
	// The clock reads the fixture's now, so moving now is what moves the server's time. The
	// members below refer to this server, so it has to be made first.
	std::unique_ptr<Server> run = std::make_unique<Server>(
		Server::Options{.clock = [this] { return now; }, .kingdom = "mira", .token = "secret", .isStoreOpen = true});
	OtherPlayer mira{*run, "mira"};
	server::Player &own = *run->player("mira");
	server::World &world = run->world();
	PaidOnceTest() { mira.ask("loadData"); }

	int refusal(OtherPlayer &player, const char *request, const Value &asked = Value::table())
	{
		return player.ask(request, asked).userData.toInt();
	}
	void pass(double seconds)
	{
		now += seconds;
		run->poll();
	}
	// Starts a campaign battle with her first hero alone. The lord's heroInfos count from 0,
	// unlike the lists of Value, which count from 1. Tests check the result for nothing to see
	// whether the battle began.
	Value begin(int sectionID)
	{
		Value hero = Value::table({{"posID", 1}, {"heroID", own.lord().heroInfos.at(0).heroID}});
		return mira
			.ask("battleBegin", Value::table({{"battleType", 1},
											  {"sectionID", sectionID},
											  {"party", Value::table({{"heroInfos", Value::list({hero})}})}}))
			.content;
	}
	int64_t crystals(const char *account) { return run->player(account)->count({3}); }
};

} // namespace

TEST_F(PaidOnceTest, ARaidBossPaysWhenHeFallsOrFleesButNotForBoth)
{
	using Status = serverEnum::AllianceBossStatusEnum;
	// A boss who is DOWN has paid when he fell, so the new day brings nothing; one still in FIGHT
	// flees and pays then. The reward is cleared first, so what is seen comes from this day alone.
	for (auto [status, isPaid] : {std::pair(Status::DOWN, false), {Status::FIGHT, true}}) {
		Value raid = world.state("allianceBoss")["raids"][own.lord().allianceID];
		ASSERT_TRUE(raid);
		raid.set("bossStatus", int(status));
		raid.set("damage", engine::toRecord(std::map<int64_t, int64_t>{{own.uid(), 1000}}));
		own.state("allianceBoss").set("reward", {});
		pass(86400);
		EXPECT_EQ(bool(own.state("allianceBoss")["reward"]), isPaid) << int(status);
	}
}

TEST_F(PaidOnceTest, PlacesBringTheirOwnRewards)
{
	constexpr int duel = 920100601, season = 920100003;
	constexpr int64_t ironOath = 10000029;
	auto &calendar = world.calendar();
	auto side = [](int64_t damage) { return Value::table({{"damage", damage}}); };
	// Gathers what is owed over both weeks: the first reward isn't looked at, so the second must
	// be added to it and not replace it.
	std::vector<server::Item> untold;
	for (int week : {1, 2}) { // he looks after the second one
		calendar.start(duel);
		calendar.nextStage(duel);
		Value sides = Value::table();
		// The other side has twice her alliance's damage, which makes hers second of two, so the
		// second range is the one that pays.
		sides.set(own.lord().allianceID, side(1'000'000'000'000));
		sides.set(ironOath, side(2'000'000'000'000));
		world.state("allianceDuel").set("sides", sides);
		calendar.nextStage(duel);
		calendar.nextStage(duel);
		Value told = own.state("allianceDuelReward");
		EXPECT_EQ(told["rank"], 2);
		const Value &ranges = world.table("alliance_duel_rival")[told["allianceDuelID"]]["rankReward"];
		server::addTo(untold, server::costs(ranges.at(2)["rankReward"]));
		EXPECT_EQ(told["reward"], engine::toRecord(untold)) << week;
		world.state("allianceDuel").set("sides", Value::table()); // nobody has taken what so much damage has opened
	}

	calendar.start(season);
	mira.ask("groupPKSignUp");
	calendar.nextStage(season);
	calendar.nextStage(season);
	Value group = world.state("groupPK")["groups"].at(1);
	// She gets 0 and the others 500, so she comes last in her group.
	for (const Value &member : group.items())
		Value(member).set("score", member["uid"] == own.uid() ? 0 : 500);
	calendar.nextStage(season);
	int rank = server::ladderRank(world, own.lord().trophyNum);
	// The row must fit her ladder rank and end its range at the group's size: for a group of 20,
	// the one whose second bound is 20.
	for (auto [id, row] : world.table("group_pk_rank").entries())
		if (row["rankID"] == rank && row["rankRange"].at(2) == int64_t(group.size())) {
			EXPECT_EQ(own.state("groupPK")["seasonReward"], engine::toRecord(server::costs(row["rankRewardWeekly"])));
		}
}

TEST_F(PaidOnceTest, AnAllianceRewardsTheFirstJoiningAndKeepsItsTalkToItself)
{
	constexpr int64_t ironOath = 10000029;
	OtherPlayer lena(*run, "lena");
	server::Player &account = *run->player("lena");
	Value talk = Value::table({{"conversationType", 3}, {"targetId", server::allianceChannel(own.lord().allianceID)}});
	server::say(world, talk["targetId"].toText(), own.uid(), "Good morning!");
	EXPECT_FALSE(lena.ask("chatHistory", talk).content["lines"].empty()) << "her own";
	// Joining 0 takes her out of the alliance, and the channel's lines must be closed to her from
	// then on.
	world.join(account.uid(), 0);
	EXPECT_TRUE(lena.ask("chatHistory", talk).content["lines"].empty());

	account.state("alliance").clear();
	int64_t before = crystals("lena");
	for (int64_t paid = 0; int times : {1, 2}) {
		EXPECT_EQ(refusal(lena, "allianceJoin", Value::table({{"aid", ironOath}})), 0);
		lena.ask("allianceFirstReward");
		// The first round notes the gain; the second joins again after leaving and must end with
		// the same sum.
		paid = times == 1 ? crystals("lena") - before : paid;
		EXPECT_GT(paid, 0);
		EXPECT_EQ(crystals("lena"), before + paid) << times;
		EXPECT_EQ(refusal(lena, "allianceExit"), 0);
	}
}

TEST_F(PaidOnceTest, AStateWithoutItsListRemembersWhatHasBeenFetched)
{
	// With the state empty there is no list of fetched rewards, so the server has to make one and
	// store it, or the second request would pay again.
	own.state("characterPlotSync").clear();
	Value story = Value::table({{"roleID", 200100001}, {"plotOrder", 1}});
	EXPECT_EQ(refusal(mira, "characterPlotReward", story), 0);
	EXPECT_EQ(refusal(mira, "characterPlotReward", story), server::errorCode("WRONG_PARAMETER"));
}

TEST_F(PaidOnceTest, ChildrenNeedRoomAndOneLevelADayIsFree)
{
	Value nursery = own.state("childSync");
	size_t children = nursery["childs"].size();
	// The nursery has room for none and then for one more. The birth is made due a second ago, so
	// that room is what decides.
	for (int more : {0, 1}) {
		nursery.set("bagUnlockNum", int64_t(children) + more);
		own.state("birth").set("next", own.now() - 1);
		pass(86400);
		EXPECT_EQ(own.state("childSync")["childs"].size(), children + size_t(more));
	}
	// At this level training costs honey, so the free one shows: the first leaves the bag as it
	// was, the second takes some.
	Value(nursery["childs"].at(1)).set("level", 3); // the first ones cost nothing
	server::Item honey{99, world.table("child")[1]["restoreItem"].toWhole()};
	own.give({{honey.type, honey.id, 1000}});
	Value quick = Value::table({{"uniqueID", 1}, {"isQuick", true}});
	int64_t before = own.count(honey);
	EXPECT_EQ(refusal(mira, "childTrain", quick), 0);
	EXPECT_EQ(own.count(honey), before);
	EXPECT_EQ(refusal(mira, "childTrain", quick), 0);
	EXPECT_LT(own.count(honey), before);
}

TEST_F(PaidOnceTest, ATroopOfAPartyIsNotMergedAway)
{
	Value merge = Value::table({{"uniqueID", 1}, {"mergeList", Value::list({5})}});
	Value party = Value::table({{"troopInfos", Value::list({Value::table({{"troopUID", 5}})})}});
	// The stored parties are replaced by one with troop 5 in it. Once that party is gone the same
	// merge goes through, so it was what stopped it.
	own.state("heroPartySync").set("partys", Value::list({Value::table({{"group", Value::list({party})}})}));
	EXPECT_EQ(refusal(mira, "guardMerge", merge), server::errorCode("GUARD_IN_PARTY"));
	own.state("heroPartySync").set("partys", Value::list());
	EXPECT_EQ(refusal(mira, "guardMerge", merge), 0);
}

TEST_F(PaidOnceTest, WhatWasBoughtComesOnce)
{
	constexpr int64_t goodsId = 770001; // crystals
	server::Item thing = server::costs(world.table("gift_config_new")[goodsId]["content"]).front();
	int64_t before = own.count(thing);
	ASSERT_EQ(refusal(mira, "payCreateOrder", Value::table({{"goodsId", goodsId}})), 0);
	pass(3);
	EXPECT_EQ(own.count(thing), before + thing.count);
	// Each round logs in anew. The news of the delivery come until newsSeen names them, but the
	// goods don't come with them again.
	for (bool hasSeen : {false, true}) { // the link may have broken before it said so
		OtherPlayer again(*run, "mira");
		again.ask("loadData");
		pass(3);
		EXPECT_EQ(own.count(thing), before + thing.count);
		auto told = again.heard("payDeliver");
		ASSERT_NE(bool(told), hasSeen);
		if (told)
			again.ask("newsSeen", Value::table({{"what", (*told)["news"]}}));
	}

	own.state("orders").set("untold", Value::list({Value::table({{"goodsId", goodsId}})})); // as older kingdoms kept it
	OtherPlayer later(*run, "mira");
	later.ask("loadData");
	pass(3);
	EXPECT_TRUE(later.heard("payDeliver"));
}

// The second one was sent before the first one's answer: it isn't another wish.
TEST_F(PaidOnceTest, ARequestThatComesTwiceIsPaidOnce)
{
	constexpr int passEvent = 920100022, duel = 920100601, season = 920100100;
	own.give({{1, 10001, 100000}});
	// Sends the same request twice: the first must change the purse, the second must be answered
	// as a success and leave the purse alone.
	auto twice = [&](const char *request, const Value &asked) {
		Value before = Value::list({own.count({1}), crystals("mira")});
		EXPECT_EQ(refusal(mira, request, asked), 0) << request;
		Value once = Value::list({own.count({1}), crystals("mira")});
		EXPECT_NE(once, before) << request;
		EXPECT_EQ(refusal(mira, request, asked), 0) << request;
		EXPECT_EQ(Value::list({own.count({1}), crystals("mira")}), once) << request;
	};
	for (int event : {duel, season}) {
		world.calendar().start(event);
		world.calendar().nextStage(event);
	}
	// This request and the next name what they start from, the times inspired so far or the
	// opponent to be changed, by which a repeat can be told from a further wish.
	twice("allianceDuelInspire", Value::table({{"isFree", false}, {"payInspireTimes", 0}}));
	const Value &rival = mira.ask("competitionMatch").content["matchInfo"]["opponentInfo"]["uid"];
	twice("competitionMatch", Value::table({{"isChangeOpponent", true}, {"uid", rival}}));

	for (auto [goodsId, request] : {std::pair(780301, "reqBuyBattlePassGift"),
									{780201, "reqBuyProsperGift"},
									{780001, "payCreateOrder"},
									{770001, "payCreateOrder"}}) {
		Value order = Value::table({{"goodsId", goodsId}});
		if (goodsId == 780301)
			order.set("activityID", passEvent);
		int64_t bought = own.hasDone(server::DeedEnum::GOODS_BOUGHT, goodsId);
		for (int wish : {1, 2}) {
			// Both go out before time passes, so they are one order. After pass(3) it has been
			// delivered, and the same request counts as a new wish.
			int first = refusal(mira, request, order), second = refusal(mira, request, order);
			EXPECT_EQ(first, second);
			pass(3);
			bool isHis = (goodsId == 780301 || goodsId == 780201) && wish == 2; // these are bought for good
			EXPECT_EQ(first != 0, isHis) << goodsId;
			EXPECT_EQ(own.hasDone(server::DeedEnum::GOODS_BOUGHT, goodsId), bought + (isHis ? 1 : wish)) << goodsId;
		}
	}

	Value order = Value::table({{"goodsId", 770001}});
	EXPECT_EQ(refusal(mira, "payCreateOrder", order), 0);
	world.isStoreOpen = false;
	EXPECT_NE(refusal(mira, "payCreateOrder", order), 0) << "nobody can pay it";
}

// The program was closed in it. What was paid there comes back with the next battle, whichever that is, and never twice.
TEST_F(PaidOnceTest, ABattleThatBrokeOffCostsNothing)
{
	constexpr server::Item draughts{99, 222010007};
	auto purse = [&] { return Value::list({crystals("mira"), own.count(draughts), own.count({5})}); };
	auto vipPoints = [&] { return own.count({50}); };
	// first is made before the purse is counted, so the price of the first battle is already out
	// of it.
	Value first = begin(902010001), before = purse();
	ASSERT_TRUE(first);
	int64_t points = vipPoints();
	// The first round begins the same section again and gets the same battle back; the second
	// begins another, which gives up the old one. In both the two revivals cost 70 crystals
	// together and one draught is drunk.
	for (int sectionID : {902010001, 902010002}) {
		for (int times : {1, 2})
			EXPECT_EQ(refusal(mira, "battleRebirth", Value::table({{"times", times}})), 0);
		EXPECT_EQ(refusal(mira, "battleUseItem", Value::table({{"itemID", draughts.id}})), 0);
		EXPECT_EQ(crystals("mira"), before.at(1).toWhole() - 70);
		EXPECT_EQ(begin(sectionID) == first, sectionID == 902010001);
		// The new battle takes 6 and the one given up returns 3, so the third entry falls by 3.
		if (sectionID == 902010002) // it has its price, and the one that is given up by it gives back what a defeat does
			before.set(3, before.at(3).toWhole() - 6 + 3);
		EXPECT_EQ(purse(), before);
		begin(sectionID);
		EXPECT_EQ(purse(), before) << "once";
		// The revivals were given back when the battle was begun again, so a report that uses one
		// is no longer covered.
		Value revived = Value::table({{"commandList", R"([{"opType": 6, "opParam": {}}, {"opType": 13, "opParam": {}}])"}});
		EXPECT_EQ(refusal(mira, "battleEnd", Value::table({{"sectionID", sectionID}, {"btResult", revived}})),
				  server::errorCode("BATTLE_UNSOUND"));
	}
	mira.ask("loadData");
	EXPECT_EQ(vipPoints(), points + 70) << "what came back has counted once, not twice";
	// The 70 that came back had already brought their points: the next 70 spent bring 0, and 5
	// more bring 5.
	for (auto [spent, counted] : {std::pair(70, 0), {5, 5}}) {
		points = vipPoints();
		own.pay({{3, 10003, spent}});
		mira.ask("loadData");
		EXPECT_EQ(vipPoints(), points + counted);
	}
}

// The rules of then took what those of today refuse, so nobody can play it again. It is believed, once, and its things are paid
// for.
TEST_F(PaidOnceTest, AFightThatBeganBeforeAnUpdateCountsAsItIsReported)
{
	constexpr server::Item draughts{99, 222010007};
	int64_t before = own.count(draughts), won = own.hasDone(server::DeedEnum::BATTLE_WON, 902010001);
	// The same report is tried twice. It drinks two draughts while battleUseItem is asked once;
	// under today's rules that is unsound, and without stored rules it is believed.
	for (bool isOld : {false, true}) {
		ASSERT_TRUE(begin(902010001));
		if (isOld)
			Value(own.state("battle")["open"]["fight"]).set("rules", {});
		EXPECT_EQ(refusal(mira, "battleUseItem", Value::table({{"itemID", draughts.id}})), 0);
		constexpr const char *onTheHealthy =
			R"({"opType": 8, "opParam": {"itemID": 222010007, "target": {"uniqueID": 1, "targetParam": 2}}})";
		std::string fought = std::string(R"([{"opType": 6, "opParam": {}}, )") + onTheHealthy + ", " + onTheHealthy + "]";
		Value report = Value::table({{"commandList", fought}, {"resultTag", 1}});
		EXPECT_EQ(refusal(mira, "battleEnd", Value::table({{"sectionID", 902010001}, {"btResult", report}})),
				  isOld ? 0 : server::errorCode("BATTLE_UNSOUND"));
	}
	EXPECT_EQ(own.count(draughts), before - 2);
	EXPECT_EQ(own.hasDone(server::DeedEnum::BATTLE_WON, 902010001), won + 1);
}

TEST_F(PaidOnceTest, ANewAllianceInheritsNothingFromOneThatIsGone)
{
	std::set<int64_t> numbers;
	for (const char *name : {"First Dawn", "Second Dawn"}) {
		mira.ask("allianceExit");
		own.give({{3, 10003, 1000}});
		Value form = Value::table({{"allianceName", name}, {"flagID", 2}, {"patternID", 3}, {"language", "en"}});
		ASSERT_EQ(refusal(mira, "allianceCreate", form), 0);
		int64_t aid = own.lord().allianceID;
		// Insertion fails for a number seen before, so this demands a new one for the second
		// alliance. The channel is named after the number, so a reused one would bring the old
		// talk back.
		EXPECT_TRUE(numbers.insert(aid).second);
		Value talk = Value::table({{"conversationType", 3}, {"targetId", server::allianceChannel(aid)}});
		std::string said = engine::Json::encode(mira.ask("chatHistory", talk).content);
		EXPECT_EQ(said.find("4711"), said.npos);
		talk.set("content", "4711");
		EXPECT_EQ(refusal(mira, "chatSend", talk), 0);
	}
}

TEST_F(PaidOnceTest, AClockThatWasAheadStopsNothing)
{
	pass(6 * 3600);
	int64_t before = own.now();
	// The clock falls back by six hours. The server's time must stay at least where it was and go
	// on from there, not wait until the clock has caught up.
	now -= 6 * 3600;
	run->poll();
	EXPECT_GE(own.now(), before);
	pass(60);
	EXPECT_GE(own.now(), before + 60);
}

TEST_F(PaidOnceTest, BothCheckInsOfADayCountAsOneDay)
{
	own.give(server::costs(world.table("daily_checkin_variable")[1]["cost"]));
	for (bool isSenior : {true, false})
		EXPECT_EQ(refusal(mira, "checkIn", Value::table({{"isSenior", isSenior}})), 0);
	EXPECT_EQ(own.state("checkInSync")["days"], 1);
}

TEST_F(PaidOnceTest, ACollectionBoughtWhenAllAreThereIsOneMore)
{
	const Value &way = world.table("collect")[1]["recoverItems"].at(1);
	own.give(server::costs(Value::list({way["item"]})));
	int64_t most = own.state("collectSync")["collects"].at(1)["maxTimes"].toWhole();
	// A day refills the collections, so the bought one comes on top of the most there can be:
	// maxTimes + 1.
	pass(86400);
	EXPECT_EQ(refusal(mira, "collectRecover", Value::table({{"recoverID", way["recoverID"]}, {"count", 1}})), 0);
	EXPECT_EQ(own.state("collectSync")["collects"].at(1)["times"].toWhole(), most + 1);
}

TEST_F(PaidOnceTest, AFullBoardGivesAllThatItShows)
{
	constexpr int event = 920100502;
	world.calendar().start(event);
	world.calendar().nextStage(event);
	// A snapshot, because taking squares changes the stored board that is walked through.
	Value board = own.state("activityBoardDataSync")["boardData"].at(1).clone();
	ASSERT_FALSE(board["squareDataList"].empty());
	int64_t before = crystals("mira"), shown = 0;
	auto count = [&](const Value &reward) {
		for (const Value &one : reward.items())
			shown += one["type"] == 3 ? one["count"].toWhole() : 0;
	};
	Value answer;
	for (const Value &square : board["squareDataList"].items()) {
		// The price is given right before it is paid, so the crystals that remain are rewards.
		own.give(server::costs(world.table("activity_board")[board["boardID"]]["price"]));
		answer = mira.ask("reqGetSquareReward",
						  Value::table({{"activityID", event}, {"boardID", board["boardID"]}, {"index", square["index"]}}))
					 .content;
		count(answer["squareDatas"].at(1)["reward"]);
	}
	EXPECT_FALSE(answer["finalReward"].empty());
	count(answer["finalReward"]);
	EXPECT_EQ(crystals("mira") - before, shown);
}

TEST_F(PaidOnceTest, NobodyFillsTheWorldOrSpeaksInAnothersName)
{
	Value card = Value::table({{"bizType", "201"}, {"bizInfo", Value::table({{"player_name", "Rurik"}})}});
	Value there = Value::table({{"conversationType", 1}, {"targetId", "5"}}), asked = there.clone();
	asked.set("content", engine::Json::encode(card));
	int sent = 0;
	// The condition sends the line, so sent counts the accepted ones; 100 merely keeps the loop
	// from running on.
	while (sent < 100 && refusal(mira, "chatShare", asked) == 0)
		sent++;
	EXPECT_EQ(refusal(mira, "chatShare", asked), server::errorCode("CHAT_TOO_FAST"));
	EXPECT_TRUE(sent > 5 && sent < 20) << sent;
	pass(60);
	EXPECT_EQ(refusal(mira, "chatShare", asked), 0);
	Value line = mira.ask("chatHistory", there).content["lines"].at(1);
	EXPECT_EQ(engine::Json::decode(line["content"].text()).value["bizInfo"]["player_name"], own.lord().nickname);

	// Sixty conversations are looked into, but 50 are kept, and empty ones make room first. The
	// one with 5 holds the lines sent at first and the one after the pause, hence sent + 1.
	for (int uid = 1; uid <= 60; uid++) { // conversations that somebody only looks into
		Value other = Value::table({{"conversationType", 1}, {"targetId", std::to_string(uid)}, {"isRead", true}});
		mira.ask("chatHistory", other);
	}
	EXPECT_EQ(own.state("chat")["pairs"].size(), 50u);
	EXPECT_EQ(mira.ask("chatHistory", there).content["lines"].size(), size_t(sent) + 1) << "the one with lines stays";

	pass(60);
	std::string lines = "chat pair-5-" + std::to_string(own.uid());
	asked.set("content", "Are you there?");
	EXPECT_EQ(refusal(mira, "chatSend", asked), 0);
	// His answer would be due within the minute. With the conversation gone, it must not bring the
	// lines back.
	own.state("chat").set("pairs", Value::list()); // forgotten before he answers
	world.forget(lines);
	pass(60);
	EXPECT_TRUE(world.entries(lines).empty());
}
