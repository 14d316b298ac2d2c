/*
 * Takes one account through the academy in a single long run: buying a seat, reading, ending a
 * book early, travelling, being offline for a night and the change of day. The requests go through
 * a client as a game would send them, and the test moves the clock itself. The steps build on each
 * other, since seats, busy heroes and money carry over from one to the next.
 */
#include "server/ServerFixture.h"

using namespace test;

TEST_F(ServerTest, HeroesReadTravelAndBringKnowledgeHome)
{
	auto run = start();
	auto client = std::make_unique<Client>(*run);
	auto enter = [&] { enterKingdom(*client); };
	auto code = [&](const char *name, const Value &asked) { return client->ask(name, asked).userData.toInt(); };
	// Gives the content of the latest push of that name, because later ones overwrite earlier ones
	// in the loop.
	auto heard = [&](const char *push) {
		Value content;
		for (auto &one : client->all)
			if (one.name == push)
				content = one.content;
		return content;
	};
	auto seatFor = [](int posID, int heroID) {
		return Value::table({{"dispatchData", Value::list({Value::table({{"posID", posID}, {"heroID", heroID}})})}});
	};
	Value gift = Value::list({Value::table({{"type", 14}, {"value", 1}})}); // older accounts have the quick study for nothing
	// The gift is written both into what is sent to the client and into its source, as an old
	// account would have it; after entering it must be gone.
	run->player("mira")->state("attributeSync").set("attributes", gift);
	run->player("mira")->state("attributes").set("sources", Value::list({Value::table({{"source", 0}, {"attributes", gift}})}));
	enter();
	for (const Value &one : heard("attributeSync")["attributes"].items())
		EXPECT_NE(one["type"], 14);
	EXPECT_EQ(heard("academyDataAllNtc")["posNum"].toInt(), 2);

	EXPECT_EQ(client->ask("academyBuyPos").content["posNum"].toInt(), 3);
	EXPECT_EQ(heard("resourceChange")["resources"].at(1)["count"].toInt(), 4900);

	EXPECT_EQ(client->ask("academyStartReadBook", seatFor(1, 200100001)).content["academyData"].at(1)["durationTime"].toInt(),
			  14400);
	// A seat holds one hero and a hero one seat. Three seats are owned by now, so the fourth is
	// refused.
	EXPECT_EQ(code("academyStartReadBook", seatFor(1, 200100002)), server::errorCode("ACADEMY_SEAT_TAKEN"));
	EXPECT_EQ(code("academyStartReadBook", seatFor(2, 200100001)), server::errorCode("ACADEMY_HERO_BUSY"));
	EXPECT_EQ(code("academyStartReadBook", seatFor(4, 200100002)), server::errorCode("WRONG_PARAMETER")) << "not bought";
	EXPECT_EQ(code("academyStartReadBook", seatFor(2, 200100002)), 0);
	EXPECT_EQ(code("academyEndReadBook", Value::table({{"posIDs", Value::list({1})}})), server::errorCode("WRONG_PARAMETER"))
		<< "too early";
	// One of the book's four hours (14400 s) has passed. Finishing it at once costs 20 for each of
	// the three that remain, so 4900 goes down to 4840.
	now += 3600;
	EXPECT_TRUE(client->ask("academyPromptlyOver", Value::table({{"posID", 1}})).content["academyData"]["isComplete"]);
	// A finished book can be neither cancelled nor paid for a second time.
	for (const char *late : {"academyCancelRead", "academyPromptlyOver"})
		EXPECT_EQ(code(late, Value::table({{"posID", 1}})), server::errorCode("ACADEMY_BOOK_READ"));
	EXPECT_EQ(run->player("mira")->count({3}), 4900 - 3 * 20);
	EXPECT_EQ(client->ask("academyEndReadBook", Value::table({{"posIDs", Value::list({1})}}))
				  .content["academyOverData"]
				  .at(1)["knowledge"]
				  .toInt(),
			  40);
	EXPECT_EQ(heard("councilChange")["ministers"].at(1)["heroLv"].toInt(), 160);

	auto sendAbroad = [&](int index, int heroID) {
		return code("diplomacyDispatch", Value::table({{"queueIndex", index}, {"heroID", heroID}}));
	};
	EXPECT_EQ(sendAbroad(1, 200100009), 0);
	// The two kinds of journey exclude each other, and both directions are tried: hero 200100009
	// is on diplomacy, 200100005 on tour.
	EXPECT_EQ(code("academyAbroad", Value::table({{"heroID", 200100009}})), server::errorCode("HERO_ABROAD"));
	EXPECT_EQ(client->ask("academyAbroad", Value::table({{"heroID", 200100005}})).content["tourCount"].toInt(), 1);
	EXPECT_EQ(sendAbroad(2, 200100005), server::errorCode("HERO_ABROAD")) << "nobody travels twice at a time";
	client = std::make_unique<Client>(*run); // away for the night
	// Polled before the clock moves, so that the server notices the old client's leaving at the
	// beginning of the night and not at its end.
	run->poll();
	now += 36000;
	enter();
	// Ten hours outlast the four-hour book on seat 2, so it comes back as finished and no seat is
	// occupied.
	EXPECT_EQ(heard("academyDataAllNtc")["overList"].at(1)["heroID"].toInt(), 200100002);
	EXPECT_EQ(heard("academyDataAllNtc")["offTime"].toInt(), 36000);
	EXPECT_EQ(heard("academyDataAllNtc")["academyData"].size(), 0u);
	EXPECT_EQ(client->ask("academyOverAbroad", Value::table({{"heroID", 200100005}})).content["friendList"].size(), 3u);
	EXPECT_EQ(client->ask("academyLevelUp").content["academyLv"].toInt(), 2);
	EXPECT_EQ(code("academyLevelUp", {}), server::errorCode("ACADEMY_NOT_READY"));

	// A reading request comes first on the new day, and the count of tours must begin again
	// nevertheless.
	now += 86400;
	EXPECT_EQ(code("academyStartReadBook", seatFor(1, 200100001)), 0);
	EXPECT_EQ(client->ask("academyAbroad", Value::table({{"heroID", 200100005}})).content["tourCount"].toInt(), 1)
		<< "a day's tours are there, whatever is done first";
}
