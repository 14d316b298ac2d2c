/*
 * Tests what a player must still learn after being away. News are told again at each login until
 * the client names them in newsSeen, while their goods are given once. The second test asks other
 * lords for something, ends the server, and expects their answers from the next one, without
 * doubles after a second login.
 */
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/prison.h"
#include "server/teamAssist.h"

using namespace test;

TEST_F(ServerTest, NewsAreToldAtEachLoginUntilTheyHaveBeenSeen)
{
	auto run = start();
	server::Player &player = *run->player("mira");
	std::unique_ptr<Client> client;
	auto enter = [&] {
		client = std::make_unique<Client>(*run);
		run->poll();
		enterKingdom(*client);
	};
	// True when a push of this name carried something in the field. An empty list counts as
	// nothing told, so the mere arrival of a push isn't enough.
	auto tells = [&](const char *push, const char *field) {
		return std::ranges::any_of(client->all, [&](auto &one) {
			return one.name == push && one.content[field] && one.content[field] != Value::list();
		});
	};
	auto seen = [&](const std::string &what) { client->ask("newsSeen", Value::table({{"what", what}})); };
	enter();
	// Four kinds of news are prepared from here on: a book being read, a rise in level, a prisoner
	// and a newborn child. The five hours then pass while nobody is connected.
	Value reader = Value::table({{"posID", 1}, {"heroID", 200100001}});
	client->ask("academyStartReadBook", Value::table({{"dispatchData", Value::list({reader})}}));
	player.give({{server::ResourceTypeEnum::PLAYER_EXP, 0, 90000}});
	server::imprison(player, 1);
	ASSERT_EQ(server::obey(*run, "bornChild"), "");
	Value children = player.state("childSync")["childs"];
	std::string born = "child " + children.at(int64_t(children.size()))["uniqueID"].toText();
	client.reset();
	run->poll();
	now += 5 * 3600;

	struct {
		std::string what;
		const char *push, *field;
	} const news[] = {{"books", "academyDataAllNtc", "overList"},
					  {"fines", "prisonSync", "autoReward"},
					  {"level", "playerLevelSync", "before"},
					  {born, "childBorn", "child"}};
	for (int login = 1; login <= 2; login++) {
		enter();
		for (auto &one : news)
			EXPECT_TRUE(tells(one.push, one.field)) << one.what << " at login " << login;
	}
	// The first asking has already given the present, so food is counted after it: a repeated one
	// must answer the same and add nothing.
	Value present = client->ask("academyGetShow").content.clone();
	int64_t food = player.count({server::ResourceTypeEnum::FOOD, server::ResourceIDEnum::FOOD});
	EXPECT_EQ(client->ask("academyGetShow").content, present);
	EXPECT_EQ(player.count({server::ResourceTypeEnum::FOOD, server::ResourceIDEnum::FOOD}), food) << "it is given once";
	for (auto &one : news)
		seen(one.what);
	seen("tourGifts");
	EXPECT_TRUE(client->ask("academyGetShow").content.empty());
	enter();
	for (auto &one : news)
		EXPECT_FALSE(tells(one.push, one.field)) << one.what << " has been seen";
}

TEST_F(ServerTest, WhatSomebodyWaitsForComesThoughTheServerHasEnded)
{
	constexpr int64_t quietHarbour = 10000030, lord = 99;
	auto run = start();
	auto client = std::make_unique<Client>(*run);
	enterKingdom(*client);
	run->world().join(run->player("mira")->uid(), 0);
	client->ask("allianceJoin", Value::table({{"aid", quietHarbour}}));
	client->ask("friendApply", Value::table({{"uid", lord}}));
	// talk stays without content, as it serves later to ask for the history.
	Value talk = Value::table({{"conversationType", 1}, {"targetId", std::to_string(lord)}}), line = talk.clone();
	line.set("content", "Good morning");
	client->ask("chatSend", line);
	client->ask("teamAssistAdd",
				Value::table({{"teamType", 1}, {"star", 5}, {"faction", Value::list({1, 2, 3, 4, 5})}, {"desc", "Who goes?"}}));
	// The client refers to the server, so it goes first.
	client.reset();
	run.reset();

	now += 30 * 3600;
	run = start();
	for (int login = 1; login <= 2; login++) { // the second time asks for nothing more
		client = std::make_unique<Client>(*run);
		run->poll();
		enterKingdom(*client);
	}
	now += 80;
	run->poll();
	EXPECT_EQ(run->player("mira")->lord().allianceID, quietHarbour);
	// Her line and one answer: the second login hasn't fetched another.
	EXPECT_EQ(client->ask("chatHistory", talk).content["lines"].size(), 2u);
	bool isFriend = false;
	for (const Value &one : run->player("mira")->state("friends")["friends"].items())
		isFriend |= one["uid"] == lord;
	EXPECT_TRUE(isFriend);
	std::vector<size_t> ideas;
	for (auto &[number, request] : run->world().entries(server::assistRequests))
		if (request["uid"] == run->player("mira")->uid()) // others may have asked meanwhile
			ideas.push_back(request["suggestions"].size());
	// One element of value 2: a single request of hers, with two suggestions.
	EXPECT_EQ(ideas, std::vector<size_t>{2});
}
