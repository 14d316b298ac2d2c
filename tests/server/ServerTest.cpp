/*
 * Runs a whole server in the test and talks to it over TCP: logging in, the order of pushes and
 * answers, faults made on demand, lost answers, and what outlives a restart. names() gives client
 * and server their turns and returns all that came since the last call, while ask() sends one
 * request and returns the last message heard. A restart is run.reset() followed by start(), in
 * this order, so that two servers never live at once. Time is the fixture's `now`, which tests
 * move by hand, so nothing waits for a real clock.
 */
#include "server/ServerFixture.h"

#include "engine/base/Log.h"
#include "engine/files/Table.h"
#include "support/Complaints.h"

using namespace engine;
using server::Server;
using test::ServerTest;

TEST_F(ServerTest, LogsInAndSendsTheWholeKingdom)
{
	auto server = start();
	Client client(*server);
	// Connects, which a send alone doesn't do.
	client.names();
	// A wrong token doesn't cost the connection: the next login goes through the same one.
	EXPECT_EQ(client.ask("loginauth", Value::table({{"account", "mira"}, {"sdkToken", "wrong"}})).userData.toInt(), 803);
	EXPECT_EQ(client.ask("loginauth", account("mira")).userData.toInt(), 0);
	client.send("loadData");
	auto names = client.names();
	ASSERT_GT(names.size(), 10u);
	// The time comes first and the end mark last; what lies between is only counted.
	EXPECT_EQ(names.front(), "push serverTimeSync");
	EXPECT_EQ(names.back(), "push playerLoaddataEnd");
	Value base;
	for (auto &one : client.all)
		if (one.name == "playerBaseSync")
			base = one.content;
	EXPECT_EQ(base["nickname"].toText(), "Mira");
	EXPECT_EQ(base["uid"].toInt(), 1000003);
	EXPECT_EQ(base["createTime"].toWhole(), 1'800'000'000 - 86400);
	auto other = client.ask("playeInfoGet", Value::table({{"uid", 3}})).content;
	EXPECT_EQ(other["playeInfo"]["allianceName"].toText(), "Morning Star");
	EXPECT_EQ(other["strongLineup"].size(), 5u);
}

TEST_F(ServerTest, ANameLeadsToItsKingdomHoweverItIsTyped)
{
	auto run = start();
	// With onlyKnown a login merely asks and founds nothing, so "Anna" is unknown until
	// run->player() below makes her kingdom.
	auto logIn = [&](const char *typed) {
		Client client(*run);
		client.names();
		Value asked = account(typed);
		asked.set("onlyKnown", true);
		return client.ask("loginauth", asked).userData.toInt();
	};
	EXPECT_EQ(logIn("Anna"), server::errorCode("KINGDOM_UNKNOWN")) << "who has lost his kingdom is asked, too";
	std::map<std::string, int64_t> uids{{"Anna", run->player("Anna")->uid()}};
	for (const char *name :
		 {"ANNA", "Jörg ", "Işık", "Lena", "İnci"}) // before they have logged in, they are known by these names alone
		uids[name] = run->player(name)->uid();
	for (int times : {1, 2}) { // also after a restart
		// Each spelling stands beside the entry of `uids` it must lead to. Letter case and outer
		// blanks don't count, also beyond ASCII: "JÖRG" finds "Jörg ", "IŞIK" finds "Işık" with
		// its dotless letter, and "inci" finds "İnci".
		for (auto [typed, name] : {std::pair("Anna", "Anna"),
								   {"ANNA", "ANNA"},
								   {"anna ", "Anna"},
								   {"Jörg ", "Jörg "},
								   {"JÖRG", "Jörg "},
								   {"Işık", "Işık"},
								   {"IŞIK", "Işık"},
								   {"Lena", "Lena"},
								   {"İnci", "İnci"},
								   {"inci", "İnci"},
								   {" lena", "Lena"}}) {
			run->player("Anna")->lord().playerLev = 40;
			EXPECT_EQ(logIn(typed), 0) << typed;
			EXPECT_EQ(run->player(typed)->uid(), uids[name]) << typed << times;
		}
		EXPECT_EQ(logIn("Lea"), server::errorCode("KINGDOM_UNKNOWN"));
		run.reset();
		run = start();
	}
	EXPECT_EQ(run->player(" Lea ")->lord().uid, run->player("Lea")->lord().uid) << "a new name has no blanks at its ends";
	// The first blank is the full-width one, U+3000, so trimming has to know more than ASCII
	// blanks.
	EXPECT_EQ(run->player("　 "), nullptr) << "nobody is called nothing";
	run.reset();
	run = start("");
	// Nine characters, but 27 bytes in UTF-8: the nickname must come back whole, not cut at some
	// number of bytes.
	EXPECT_EQ(run->player("北方雪山的女王陛下")->lord().nickname, "北方雪山的女王陛下");
}

TEST_F(ServerTest, NobodyGetsIntoAnothersKingdomUnasked)
{
	auto run = start();
	int taken = server::errorCode("KINGDOM_TAKEN"), unknown = server::errorCode("KINGDOM_UNKNOWN");
	// `answer` is what the login returns, and `account` who was here last afterwards; an empty one
	// isn't checked.
	struct Case {
		const char *typed;
		bool onlyKnown, onlyNew;
		const char *former;
		int answer;
		const char *account;
	};
	// The rows build on one another. "Branwin" takes the kingdom whose lord is Mira, so "Mira"
	// opens it for a client that was Branwin before, but not for one that was Lena. "Lena" is
	// unknown as long as onlyKnown is set, and the row after founds her kingdom.
	const Case cases[] = {
		{"Branwin", false, true, "", 0, "Branwin"}, // the first, whose lord is called Mira
		{"branwin", false, true, "", taken, ""},    // a friend's first start
		{"branwin", false, true, "branwin", 0, "Branwin"}, {"Lena", true, true, "Branwin", unknown, ""},
		{"Lena", false, true, "Branwin", 0, "Lena"},       {"Lena", true, false, "Branwin", 0, "Lena"}, // at home
		{"Mira", true, false, "Branwin", 0, "Branwin"},    {"mira", true, false, "Lena", taken, ""},
		{"mira", true, false, "mira", 0, "Branwin"},       {"Mira", false, true, "", taken, ""}}; // a newcomer asks first
	for (const Case &one : cases) {
		SCOPED_TRACE(std::string(one.typed) + " of " + one.former);
		// Puts a second between logins, so that one of them is clearly the last.
		now++;
		Client client(*run);
		client.names();
		Value asked = account(one.typed);
		asked.set("onlyKnown", one.onlyKnown);
		asked.set("onlyNew", one.onlyNew);
		asked.set("former", one.former);
		EXPECT_EQ(client.ask("loginauth", asked).userData.toInt(), one.answer);
		if (*one.account) {
			EXPECT_EQ(run->guest("").account, one.account) << "who was here last";
		}
	}
	EXPECT_EQ(run->guest("lena ").account, "lena ") << "that is her";
	// Tom has no kingdom, so he is met with the lord of whoever was here last, and the last login
	// that succeeded was Branwin's.
	EXPECT_EQ(run->guest("Tom").name, run->player("Branwin")->lord().nickname);
}

TEST_F(ServerTest, ChangesArePushedBeforeTheirAnswerAndKeptBetweenRuns)
{
	// Steers the handler below, which holds it by reference: 0 succeeds, 1 refuses and 2 throws.
	// Both failures come after paying and giving, so the server has something to take back.
	int mode = 0;
	auto buy = [&](server::Player &player, const Value &) -> server::Answer {
		if (!player.pay({{1, 0, 400}, {99, 221100101, 1}}))
			return server::Answer::refused("NOT_ENOUGH");
		player.give({{98, 200100003, 1}});
		player.state("test").set(7, "bought");
		if (mode == 1)
			return server::Answer::refused("WRONG_PARAMETER");
		if (mode == 2)
			throw std::runtime_error("a slip");
		return Value::table({{"reward", Value::list()}});
	};
	// The handler throws on purpose, and its log would only disturb. The former sink is put back
	// at the end, as it serves other tests, too.
	auto former = setLogSink([](std::string_view) {});
	auto run = start();
	Client client(*run);
	client.names();
	client.ask("loginauth", account("mira"));
	run->answerWith("tradeBuy", buy);
	for (mode = 1; mode <= 2; mode++) {
		client.send("tradeBuy");
		// The answer comes alone: changes that were taken back are not pushed.
		EXPECT_EQ(client.names(), std::vector<std::string>{"tradeBuy"});
		EXPECT_TRUE(client.last.content.isNothing());
		EXPECT_EQ(run->player("mira")->count({1}), 100000);
		EXPECT_TRUE(run->player("mira")->state("test").empty());
	}
	mode = 0;
	client.send("tradeBuy");
	EXPECT_EQ(client.names(),
			  (std::vector<std::string>{"push resourceChange", "push itemChange", "push heroChange", "push bountyChestUpdate",
										"push growthFundUpdate", "push duelSync", "push kingdomPowerSync", "push collectChange",
										"push growthFundUpdate", "tradeBuy"}));
	// A push carries the new total, not the difference: 100000 - 400 = 99600.
	EXPECT_EQ(client.all[0].content.dump(), "{resources = {{id = 10001, count = 99600}}}");
	run->player("mira")->give({{2, 0, 5}}); // outside an answer
	EXPECT_EQ(client.names(), std::vector<std::string>{"push resourceChange"});
	run.reset();
	run = start();
	EXPECT_EQ(run->player("mira")->count({1}), 99600);
	EXPECT_EQ(run->player("mira")->count({98, 200100003}), 1);
	EXPECT_EQ(run->player("mira")->state("test")[7].toText(), "bought");
	EXPECT_EQ(run->player("other")->lord().uid, 1000004);
	setLogSink(former);
}

TEST_F(ServerTest, FaultsComeOnDemand)
{
	auto run = start();
	Client client(*run);
	client.names();
	client.ask("loginauth", account("mira"));
	// Holds back this one answer until the test's clock has moved on by five seconds; a later
	// request of another kind overtakes it.
	run->add({.request = "heartbeat", .late = 5});
	client.send("heartbeat");
	client.send("languageClientSyn");
	EXPECT_EQ(client.names(), std::vector<std::string>{"languageClientSyn"});
	now += 5;
	EXPECT_EQ(client.names(), std::vector<std::string>{"heartbeat"});
	// Strikes twice and is then used up, so the third heartbeat is answered as usual.
	run->add({.request = "heartbeat", .error = "99", .times = 2});
	EXPECT_EQ(client.ask("heartbeat").userData.toInt(), 99);
	EXPECT_EQ(client.ask("heartbeat").userData.toInt(), 99);
	EXPECT_TRUE(client.ask("heartbeat").userData.isNothing());

	// One account, one connection: the newer login pushes the older one out, which hears why
	// before it is cut.
	Client second(*run);
	second.names();
	second.ask("loginauth", account("mira"));
	EXPECT_EQ(client.names(), std::vector<std::string>{"push kicked"});
	EXPECT_TRUE(client.isCut);
	run->dropAfter(3); // a request, its answer, a request
	second.ask("heartbeat");
	EXPECT_FALSE(second.isCut);
	second.ask("heartbeat");
	EXPECT_TRUE(second.isCut);
}

TEST_F(ServerTest, ALostAnswerIsGivenAgainToTheClientThatHasAsked)
{
	auto run = start();
	int bought = 0;
	// Counts how often the purchase really runs. Giving an answer again must leave this at 1.
	run->answerWith("tradeBuy", [&](server::Player &player, const Value &asked) {
		bought++;
		player.push("skinReplaced", Value::table({{"id", 7}}));
		return asked["count"] ? server::Answer::refused("NOT_ENOUGH") : Value::table({{"reward", Value::list()}});
	});
	auto logIn = [&](Client &client, const char *name, int64_t number) {
		client.names();
		Value asked = account(name);
		// `run` tells one run of a client from another; an answer is given again only to the
		// account and number that asked for it.
		asked.set("run", number);
		client.ask("loginauth", asked);
	};
	Client first(*run);
	logIn(first, "mira", 7);
	// The purchase is carried out, but the connection is cut instead of answering.
	run->add({.request = "tradeBuy", .isCut = true, .times = 2});
	Value sessions = Value::list({first.send("tradeBuy")});
	EXPECT_EQ(first.names(), std::vector<std::string>());
	EXPECT_TRUE(first.isCut);
	EXPECT_EQ(bought, 1);

	auto heardBy = [&](const char *name, int64_t number) {
		Client next(*run);
		// The new connection goes on as the same client, with its host and its count of sessions.
		// The count is handed back below, so that the next call doesn't use a number twice.
		next.host = first.host;
		next.session = first.session;
		logIn(next, name, number);
		next.ask("lostAnswers", Value::table({{"sessions", sessions}}));
		std::string heard;
		for (auto &one : next.all)
			heard += one.name + one.userData.toText() + " ";
		first.session = next.session;
		return heard;
	};
	EXPECT_EQ(heardBy("mira", 7), "skinReplaced tradeBuy lostAnswers ") << "with the news that came before it";
	EXPECT_EQ(heardBy("mira", 7), "skinReplaced tradeBuy lostAnswers ") << "that one may have been lost, too";
	EXPECT_EQ(heardBy("mira", 8), "lostAnswers ") << "on another device";
	EXPECT_EQ(heardBy("mira", 0), "lostAnswers ");
	EXPECT_EQ(heardBy("lena", 7), "lostAnswers ");
	EXPECT_EQ(bought, 1);
	run.reset();
	run = start();
	// Answers are kept in memory alone: after a restart even the right account and number get
	// nothing but the reply to their question.
	EXPECT_EQ(heardBy("mira", 7), "lostAnswers ");
}

TEST_F(ServerTest, WhoHasNotLoggedInOrSendsRubbishIsCutOff)
{
	auto former = setLogSink([](std::string_view) {});
	auto run = start();
	// Bytes without a proper frame, a proper frame with rubbish in it, and a sound heartbeat from
	// somebody who hasn't logged in.
	for (std::string bytes :
		 {std::string("\xff\xff\xff\xff"), Framer::frame("\xff"),
		  Framer::frame(WireHost(Schema::ofFolder("protocol"), WireHost::Side::client).message("heartbeat", {}, 1))}) {
		Client client(*run);
		client.names();
		client.tcp.send(bytes);
		client.names();
		EXPECT_TRUE(client.isCut);
	}
	setLogSink(former);
}

TEST_F(ServerTest, TheWorldLivesOnWhetherTheServerRunsOrNot)
{
	auto run = start();
	auto lords = run->world().lords();
	ASSERT_EQ(lords.size(), 200u);
	std::vector<int64_t> before;
	for (auto &lord : lords) {
		EXPECT_GE(lord->heroInfos.size(), 5u);
		before.push_back(lord->combat());
	}
	// One day passes while the server runs, the other 29 while there is none, and poll() after the
	// start has to make up for them.
	now += 86400;
	run->poll();
	run.reset();
	now += 29 * 86400;
	run = start();
	run->poll();
	int stronger = 0;
	// Compares by position, so the lords have to come back from the restart in the same order.
	// More than 50 of the 200 must have grown.
	for (size_t i = 0; i < before.size(); i++)
		stronger += run->world().lords()[i]->combat() > before[i];
	EXPECT_GT(stronger, 50);
}

TEST_F(ServerTest, AnEventThatIsOnLosesTheStagesThatItsRowHasLost)
{
	constexpr int roses = 920100510;
	auto run = start();
	run->poll();
	server::Activity *event = run->world().calendar().activity(roses);
	// Kept apart, because `event` points into the server that the first reset() destroys, and is
	// fetched anew after each start.
	int64_t end = event->endTimestamp;
	event->stageTimestamp.push_back(end - 2 * 86400);
	event->stageTimestamp.push_back(end - 86400);
	// With three days left neither of the two added moments has passed, with 25 hours the first
	// has, and with one hour both have.
	for (int64_t left : {3 * 86400, 86400 + 3600, 3600}) { // before it would have closed, and after
		run.reset();
		now = double(end - left);
		run = start();
		run->poll();
		event = run->world().calendar().activity(roses);
		EXPECT_EQ(event->stageCurrent, 2) << left;
		EXPECT_EQ(event->stageEnd(), end);
	}
}

TEST_F(ServerTest, ItsTimeFollowsTheMachinesClockAheadAndNeverJumpsForOneThatWasWrong)
{
	constexpr double hour = 3600, day = 86400;
	const double begin = now;
	// The server ends with each call, so whatever lead it has over the machine must have been
	// saved for the next.
	auto timeAt = [&](double machine) { // of a start, and of a login
		now = begin + machine;
		auto run = start();
		Client client(*run);
		enterKingdom(client);
		return static_cast<double>(run->world().now()) - begin;
	};
	EXPECT_EQ(timeAt(0), 0);
	EXPECT_EQ(timeAt(30 * day), 30 * day);
	// From here the server stays 30 days ahead of the machine: day 1 gives 31, day 3 gives 33, day
	// 4 gives 34.
	EXPECT_EQ(timeAt(60), 30 * day + 60); // it has been put right
	EXPECT_EQ(timeAt(day), 31 * day);
	for (int i = 0; i < 3; i++) { // two systems
		// The two clocks are eight hours apart. When the slower one follows, time stands still
		// instead of going back, and the lead doesn't grow by those hours.
		EXPECT_EQ(timeAt(2 * day + i * hour + 8 * hour), 32 * day + i * hour + 8 * hour);
		EXPECT_EQ(timeAt(2 * day + i * hour), 32 * day + i * hour + 8 * hour);
	}
	EXPECT_EQ(timeAt(3 * day), 33 * day);
	EXPECT_EQ(timeAt(3 * day + 8 * hour), 33 * day + 8 * hour);
	EXPECT_EQ(timeAt(3 * day - 365 * day), 33 * day + 8 * hour); // without a battery
	// Seven hours behind what was already reached, so time waits there until the machine has
	// caught up.
	EXPECT_EQ(timeAt(3 * day + hour), 33 * day + 8 * hour);
	EXPECT_EQ(timeAt(4 * day), 34 * day);

	auto run = start();
	auto time = [&] { return static_cast<double>(run->world().now()) - begin; };
	// The same on a server that keeps running. A jump from day 5 to 35 takes it from 35 to 65;
	// back on day 5 it waits at 65, and on day 35 it is still 65, not 95, as the jump isn't
	// counted twice.
	for (auto [machine, expected] : std::vector<std::pair<double, double>>{
			 {4 * day, 34}, {5 * day, 35}, {5 * day - hour, 35}, {35 * day, 65}, {5 * day, 65}, {35 * day, 65}}) {
		run->follow(begin + machine);
		run->poll();
		EXPECT_EQ(time(), expected * day) << machine / day;
	}
}

TEST_F(ServerTest, RulesThatFailWhileSomebodyLogsInHarmNobodyWhoIsThere)
{
	test::expectComplaint("nobody can be let in");
	auto run = start();
	run->answerWith("tradeBuy", [](server::Player &, const Value &) -> server::Answer { throw UnreadableTable("a table"); });
	Client mira(*run), lena(*run);
	enterKingdom(mira);
	lena.names();
	// Sending doesn't give the server a turn; lena.names() does, so the failing rule and her login
	// meet in one. She gets in, and the connection that asked for the purchase is the one that is
	// cut.
	mira.send("tradeBuy"), mira.send("heartbeat");
	lena.send("loginauth", account("lena")); // heard in the same turn
	EXPECT_EQ(lena.names(), std::vector<std::string>{"loginauth"});
	EXPECT_EQ(lena.last.userData.toInt(), 0);
	mira.names();
	EXPECT_TRUE(mira.isCut);
}

TEST_F(ServerTest, WhatGuidesHaveTaughtIsKeptWhateverIsSent)
{
	auto run = start();
	Client client(*run);
	client.names();
	client.ask("loginauth", account("mira"));
	// Reads the list anew each time, so the checks at the end see the state after all requests.
	auto known = [&run] { return run->player("mira")->state("guideSync")["guideIDs"]; };
	size_t before = known().size();
	EXPECT_EQ(client.ask("guideFinish", Value::table({{"guideID", 7}})).userData.toInt(), 0);
	EXPECT_EQ(client.ask("guideFinish").userData.toInt(), server::errorCode("WRONG_PARAMETER")); // which one?
	// Far more plots than are taken at once. The refusal must leave the guides as they were, with
	// 7 as the only new one.
	Value plots = Value::list();
	for (int i = 1; i <= 40000; i++)
		plots.push(Value::table({{"plotID", i}, {"isPlayed", true}}));
	EXPECT_EQ(client.ask("savePlotData", Value::table({{"plots", plots}})).userData.toInt(),
			  server::errorCode("WRONG_PARAMETER"));
	EXPECT_EQ(known().at(1), 7);
	EXPECT_EQ(known().size(), before + 1);
}
