/*
 * Plays the hunt for a titan from its announcement to its settlement, with real battles in
 * between. The calendar leads the event through its stages: start only announces it, the next
 * stage opens the hunt, later ones close it, and finish ends it. Tests move the calendar, lose
 * answers or break the link at awkward moments, and then compare the screens with the server's
 * record of damage, grades and rewards.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "server/Calendar.h"
#include "server/Player.h"
#include "server/World.h"
#include "support/BattlePlayer.h"

using engine::Value;

namespace {

// Here player() is the one who fights the battle; the server's record of the player is reached
// through server().player("player").
struct MythTitanTest : test::Battle {
	static constexpr int event = 920700001;
	server::Calendar &calendar() { return server().world().calendar(); }
	void enter()
	{
		tapSystem(75);
		wait(1.5);
	}
	void strike(const char *panel = "nodeNormal")
	{
		tap("btnAttack");
		wait(1);
		// Two buttons are called btnAttack, so the second is named with its panel: the first opens
		// the choice of difficulty, this one begins the battle.
		tap(std::string(panel) + "/btnAttack");
		ASSERT_TRUE(waitFor("BattleView", 20));
	}
	void fightOut()
	{
		playUntil("MythTitanRewardView");
		// Playing may also stop without the reward screen, so its presence is checked before
		// anyone reads from it.
		ASSERT_TRUE(isShown("MythTitanRewardView"));
		wait(1);
	}
};

} // namespace

TEST_F(MythTitanTest, ATitanIsAnnouncedStruckAndSettledByTouches)
{
	// Started before the login, so the client meets an event that is announced but not yet open.
	calendar().start(event);
	logIn();
	enter();
	EXPECT_TRUE(isShown("MythTitanNoticeView"));
	EXPECT_FALSE(isShown("btnGo"));
	EXPECT_EQ(text("labGrading"), "You haven't hunted a titan yet");
	calendar().nextStage(event);
	wait(1);
	tap("btnGo");
	wait(1.5);
	ASSERT_TRUE(isShown("MythTitanMainView/pageMain"));
	EXPECT_EQ(text("labTeamDamage"), "0");

	strike();
	ASSERT_TRUE(player().waitForTurn());
	tap("battleItemContainer/itemBtn"); // a frost stone, which the server's replay must know of
	wait(0.5);
	tap("useItemMarks/btnTarget");
	wait(2);
	fightOut();
	std::string damage = text("rowCurrent/labDamage");
	EXPECT_NE(damage, "0");
	// After a first attack the total is that attack alone. The same damage is then looked for on
	// the team's page, the personal page and in the settlement.
	EXPECT_EQ(text("rowTotal/labDamage"), damage);
	tap("MythTitanRewardView/btnSure");
	ASSERT_TRUE(waitFor("MythTitanRankUp"));
	EXPECT_FALSE(isShown("BattleView"));
	wait(2);
	tapBeside();
	wait(1);
	EXPECT_FALSE(isShown("MythTitanRankUp"));
	EXPECT_EQ(text("labTeamDamage"), damage);

	tap("tabPersonal/btnTab");
	wait(1);
	EXPECT_EQ(text("pagePersonal/labTotalDamage"), damage);
	tap("tab2/btnTab");
	wait(1);
	EXPECT_TRUE(isShown("pagePersonal/nodeRank"));
	tap("tabAlliance/btnTab");
	wait(1);
	EXPECT_TRUE(isShown("pageAlliance/nodeMember"));

	// The hunt closes and the event ends while its screen is open. That screen must give way to
	// the notice, and the settlement waits until the notice has been closed.
	calendar().nextStage(event);
	calendar().nextStage(event);
	wait(1);
	calendar().finish(event);
	wait(1);
	EXPECT_FALSE(isShown("MythTitanMainView"));
	EXPECT_TRUE(isShown("MythTitanNoticeView"));
	tapBeside();
	ASSERT_TRUE(waitFor("MythTitanSettleView"));
	wait(1);
	EXPECT_EQ(text("nodeSettle/labDamage"), damage);
	tapBeside();
	wait(1);
	EXPECT_FALSE(isShown("MythTitanSettleView"));
	// Once it has been seen, the settlement must be gone from the controller, or it would be shown
	// again.
	EXPECT_FALSE(game::ctrl<game::MythTitanCtrl>().getSettlement());
}

TEST_F(MythTitanTest, WhateverGoesWrongTheScreenShowsWhatTheServerKnows)
{
	calendar().start(event);
	calendar().nextStage(event);
	logIn();
	// The first request for the page's data is lost, yet the page must open. Its teams are checked
	// only after the link has healed.
	server().add({.request = "mythBossMainInfo", .isLost = true});
	enter();
	EXPECT_TRUE(isShown("labName"));
	server().dropAfter(0);
	wait(10); // the link heals, and all is asked for again
	EXPECT_EQ(text("btnTeam1/labChosen"), "Team 1");

	// The refused attack leaves the choice of difficulty open, which is why the same button can be
	// tapped again below, when the hunt has closed meanwhile.
	server().add({.request = "battleBegin", .error = "TITAN_TEAM_CHANGED"});
	tap("btnAttack");
	wait(1);
	tap("nodeNormal/btnAttack");
	wait(2);
	EXPECT_FALSE(isShown("BattleView"));
	calendar().nextStage(event); // while he still chooses
	wait(1);
	tap("nodeNormal/btnAttack");
	wait(2);
	EXPECT_FALSE(isShown("BattleView"));
	tapBeside();
	wait(0.5);
	actor().tap("btnAttack");
	wait(1);
	EXPECT_FALSE(isShown("MythTitanDifficulty")) << "the hunt is over";
	EXPECT_FALSE(isShown("btnClear"));
	calendar().finish(event);
	wait(1);
	EXPECT_FALSE(isShown("MythTitanMainView"));
	EXPECT_FALSE(isShown("btnSystem75"));
}

TEST_F(MythTitanTest, AnAttackWhoseAnswerIsLostPaysItsGradesOnce)
{
	calendar().start(event);
	calendar().nextStage(event);
	logIn();
	enter();
	strike();
	ASSERT_TRUE(player().waitForTurn());
	auto crystals = [&] { return server().player("player")->count({3}); };
	int64_t before = crystals(), owed = 0;
	// 300 seconds outlast the 40 waited below, so the client is closed before an answer can come,
	// although the server has already counted the attack.
	server().add({.request = "battleEnd", .late = 300}); // heard, but never answered
	fightOut();
	tap("MythTitanRewardView/btnSure");
	wait(40);
	// Faults are cleared before the restart, so that the new session's requests are answered
	// normally.
	server().clearFaults();
	end();
	start();
	waitFor("btnStart");
	logIn();
	wait(2);
	// Read after the second login, so that grades paid out then are included.
	const Value deeds = server().player("player")->state("mythBoss")["deeds"];
	ASSERT_GT(deeds["grading"].toInt(), 0);
	// Adds up the rewards of the grades reached, from the first on. A row's key is 100 times the
	// chapter plus the grade, so grade 3 of chapter 2 is row 203, and an event without a chapter
	// uses rows 1, 2 and so on.
	for (int grading = 1; grading <= deeds["grading"].toInt(); grading++)
		owed += server()
					.world()
					.table("titan_grading")[100 * calendar().activity(event)->chapterID.value_or(0) + grading]["reward"]
					.at(1)
					.at(3)
					.toWhole();
	// Equality finds both mistakes: a reward that was never paid and one paid again after the
	// restart.
	EXPECT_EQ(crystals() - before, owed);
	enter();
	EXPECT_EQ(text("labTeamDamage"), game::groupThousands(deeds["total"].toWhole()));
}

TEST_F(MythTitanTest, HeroesGoWithOneTeamAndLockedTeamsSayWhenTheyOpen)
{
	calendar().start(event);
	calendar().nextStage(event);
	logIn();
	enter();
	tap("btnTeam2/btnClick");
	wait(0.5);
	EXPECT_EQ(text("btnTeam1/labChosen"), "Team 1") << "the second one is locked";
	// This local name hides the fixture's player(), so the fighter can't be reached by it below.
	server::Player &player = *server().player("player");
	// Writes the deeds straight into the server's state, in place of a battle. They carry the
	// number of the world's present hunt, so that they belong to it and not to an earlier one.
	player.state("mythBoss")
		.set("deeds", Value::table({{"number", server().world().state("mythBoss")["number"]}, {"total", 12000}, {"grading", 2}}));
	// The change above was made silently, so the client has to ask before it can show the new
	// grade and unlock the team.
	game::ctrl<game::MythTitanCtrl>().requestMythBossGetMainInfo();
	wait(3);
	tapBeside(); // the new grade
	wait(1);
	tap("btnTeam2/btnClick");
	wait(0.5);
	EXPECT_EQ(text("btnTeam2/labChosen"), "Team 2");
	tap("place1/btnSelect");
	ASSERT_TRUE(waitFor("TitanTroopSelectView"));
	wait(1);
	EXPECT_EQ(game::ctrl<game::HeroPartyCtrl>().getParty(game::HeroPartyCtrl::PartyType::TITAN, 1)["heroInfos"].size(), 5u);
}

TEST_F(MythTitanTest, ABattleMayOutlastTheHuntAndTheWholeEvent)
{
	calendar().start(event);
	calendar().nextStage(event);
	logIn();
	enter();
	strike();
	ASSERT_TRUE(player().waitForTurn());
	// The hunt closes in the middle of the battle while the event itself goes on.
	calendar().nextStage(event);
	fightOut();
	std::string damage = text("rowCurrent/labDamage");
	EXPECT_EQ(text("rowTotal/labDamage"), damage) << "begun in time, it counts";
	tap("MythTitanRewardView/btnSure");
	ASSERT_TRUE(waitFor("MythTitanRankUp"));
	wait(2);
	tapBeside();
	wait(1);
	EXPECT_TRUE(isShown("MythTitanMainView"));

	// Starts anew while the old event's screen is still open, so the settlement of the first one
	// has to appear by itself.
	calendar().start(event); // the next one
	calendar().nextStage(event);
	ASSERT_TRUE(waitFor("MythTitanSettleView"));
	wait(0.4); // until it is seen, it doesn't close
	tapBeside();
	wait(1);
	enter();
	strike();
	ASSERT_TRUE(player().waitForTurn());
	// This time the whole event ends during the battle. The damage no longer counts, the total
	// stays 0, and the way back leads to the city instead of the titan's screen.
	calendar().finish(event);
	fightOut();
	EXPECT_EQ(text("rowTotal/labDamage"), "0");
	tap("MythTitanRewardView/btnSure");
	ASSERT_TRUE(waitFor("MainCityView"));
	wait(2);
	EXPECT_FALSE(isShown("MythTitanMainView"));
}
