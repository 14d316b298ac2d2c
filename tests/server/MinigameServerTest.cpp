/*
 * Plays the line game as a client would, by reporting sections with a score and a victory, and
 * checks what the server believes, keeps and pays. A section opens with earlier victories and with
 * the campaign's progress, which the tests set by writing the state or by passing stages. The
 * second test also asks conditions directly: their first value is the type, the rest are its
 * arguments.
 */
#include "server/PlayerEnum.h"
#include "server/ServerFixture.h"
#include "server/campaign.h"

using namespace test;

TEST_F(ServerTest, TheLineGameKeepsScoresAndRewardsOnce)
{
	auto run = start();
	Client client(*run);
	enterKingdom(client);
	int64_t crystals = run->player("mira")->count({3});
	auto report = [&](int sectionID, int score, bool isWin = true) {
		Value told = Value::table({{"sectionID", sectionID}, {"score", score}, {"isWin", isWin}, {"playTimes", 1}});
		auto answer = client.ask("miniGameDogPass", told);
		return std::pair(answer.userData.toInt(), answer.content);
	};
	// A Value made from another shares its table, so this writes into the player's own state.
	auto comeTo = [&](int stage) { Value(run->player("mira")->state("pveSync")["chapters"].at(1)).set("sectionID", stage); };
	comeTo(902010003);
	EXPECT_EQ(report(1, 120).first, server::errorCode("MINIGAME_NOT_OPEN")) << "nobody has told her of the game yet";
	comeTo(902010004);
	EXPECT_EQ(report(2, 120).first, server::errorCode("MINIGAME_NOT_OPEN"));
	EXPECT_EQ(report(99, 120).first, server::errorCode("WRONG_PARAMETER"));
	// A defeat is taken with 0 points, while a victory has a least and a greatest score.
	EXPECT_EQ(report(1, 0, false).first, 0);
	EXPECT_EQ(report(1, 99).first, server::errorCode("WRONG_PARAMETER")) << "less than a victory brings";
	EXPECT_EQ(report(1, 1000).first, server::errorCode("WRONG_PARAMETER")) << "more than anybody can reach";
	EXPECT_EQ(report(1, 150).second["reward"].size(), 2u);
	EXPECT_EQ(run->player("mira")->count({3}), crystals + 10);
	Value again = report(1, 130).second;
	// The best score stays: 130 after 150 answers with 150 and pays nothing.
	EXPECT_EQ(again["score"].toInt(), 150);
	EXPECT_EQ(again["reward"].size(), 0u);
	EXPECT_EQ(run->player("mira")->count({3}), crystals + 10);
	// now has stood still until here: 9 seconds after the victory are too few, 10 are enough.
	now += 9;
	EXPECT_EQ(report(2, 120).first, server::errorCode("WRONG_PARAMETER")) << "the wasps are still there";
	now++;
	EXPECT_EQ(report(2, 120).first, 0);
}

TEST_F(ServerTest, WhatHasBeenWonOpensWhatWaitsForIt)
{
	auto run = start();
	Client client(*run);
	enterKingdom(client);
	server::Player &mira = *run->player("mira");
	auto play = [&](int sectionID) {
		// Without these ten seconds the server would refuse the next victory as too quick.
		now += 10;
		Value told = Value::table({{"sectionID", sectionID}, {"score", 150}, {"isWin", true}, {"playTimes", 1}});
		return client.ask("miniGameDogPass", told).userData.toInt();
	};
	for (int sectionID : {1, 2, 3})
		EXPECT_EQ(play(sectionID), 0);
	EXPECT_EQ(play(4), server::errorCode("MINIGAME_NOT_OPEN"));

	constexpr int chapter = 901000001, stage = 902010005, last = 902020001, later = 901000002;
	using Type = serverEnum::ConditionTypeEnum;
	auto isMet = [&](std::initializer_list<Value> condition) { return server::isMet(mira, Value::list(condition)); };
	EXPECT_FALSE(isMet({int(Type::SECTION_FINISH_OR), stage, last}));
	// Passing the five stages opens the fourth section and finishes the chapter; last and later
	// stay unfinished, which parts OR from AND.
	for (int sectionID = 902010001; sectionID <= stage; sectionID++)
		server::passSection(mira, sectionID);
	EXPECT_EQ(play(4), 0);
	EXPECT_TRUE(isMet({int(Type::SECTION_FINISH_OR), stage, last}));
	EXPECT_FALSE(isMet({int(Type::SECTION_FINISH_AND), stage, last}));
	EXPECT_TRUE(isMet({int(Type::CHAPTER_FINISH_OR), chapter, later}));
	EXPECT_FALSE(isMet({int(Type::CHAPTER_FINISH_AND), chapter, later}));
	EXPECT_FALSE(isMet({int(Type::PLAYER_ACTIVE_TIME), 2}));
	now += 2 * 86400;
	EXPECT_TRUE(isMet({int(Type::PLAYER_ACTIVE_TIME), 2}));
}
