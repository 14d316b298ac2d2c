/*
 * Plays the ladder, the group season and the watchtower from their main screens through the match
 * and the battle to the settlement. The server runs beside the client, so the tests change its
 * state between steps: they make the rival weak or strong, lose answers, cut the link or move the
 * season on. What the screens show afterwards is compared with the server or with what was shown
 * before. The helpers of the fixture build on each other: a rival has to be found before he can be
 * weakened, and challenged before the fight can be played out.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "server/ResourceEnum.h"
#include "support/BattlePlayer.h"
#include "support/HonestReport.h"
#include "support/OtherPlayer.h"

using engine::Value;

namespace {

// The ladder and the watchtower as a player meets them.
struct CompetitionPlayTest : test::Battle {
	// A failed ASSERT in a helper ends the helper only, not the test that called it; this holds
	// for fightOut as well.
	void findRival() // on the ladder's own screen
	{
		game::gUIMgr->show("CompetitionTrophyMainView");
		wait(1);
		tap("btnMatch");
		ASSERT_TRUE(waitFor("CompetitionMatchInfoView"));
		wait(1);
	}
	// Needs a match that has been found and must come before the challenge. The values share their
	// data with the server's state, so setting the list here changes the real defender.
	void weakenRival() // who stands against the player brings one hero who can hardly fight
	{
		Value match = server().player("player")->state("competition")["match"];
		Value hero = match["defender"]["heroInfos"].at(1);
		hero.set("level", 1);
		hero.set("quality", 1);
		Value(match["defender"]).set("heroInfos", Value::list({hero}));
	}
	// Expects a challenge to be under way. Plays until the named settlement is shown, notes
	// whether a new rank is announced over it and taps that away, so that the caller can go on
	// with the settlement's own buttons.
	void fightOut(const char *settlement = "CompetitionSettlementView")
	{
		ASSERT_TRUE(waitFor("BattleView", 20));
		playUntil(settlement);
		ASSERT_TRUE(isShown(settlement));
		wait(2);
		hasNewRank = isShown("CompetitionLevelChangeView");
		if (hasNewRank)
			tapBeside();
	}
	bool hasNewRank = false;
};

} // namespace

TEST_F(CompetitionPlayTest, FromTheHubToTheSettlementAndBack)
{
	logIn();
	tap("btnCompetition");
	wait(1);
	tap("btnCompetition");
	ASSERT_TRUE(waitFor("CompetitionTrophyMainView"));
	wait(1);
	std::string own = text("numRankCup");
	tap("btnRankNext");
	wait(1.2);
	EXPECT_NE(text("numRankCup"), own);
	// Refused once only, so the same button must work at the next tap.
	server().add({.request = "competitionOpponent", .error = "LADDER_CLOSED", .times = 1});
	tap("btnMatch"); // refused: the search has ended all the same
	wait(1);
	tap("btnMatch");
	ASSERT_TRUE(waitFor("CompetitionMatchInfoView"));
	wait(1);
	std::string first = text("nodeOpponent/labPlayerName");
	tap("btnReplace");
	wait(2);
	EXPECT_NE(text("nodeOpponent/labPlayerName"), first);
	weakenRival();
	// The request is swallowed and nothing comes back. After the wait the button has to be free
	// again, and the second challenge gets through.
	server().add({.request = "competitionFight", .isLost = true});
	tap("btnChallenge");
	wait(30); // no answer comes: he may try again
	tap("btnChallenge");
	fightOut();
	EXPECT_EQ(text("txtCupNum").front(), '+');
	EXPECT_TRUE(hasNewRank) << "told over the settlement";
	tap("btnConfirm");
	ASSERT_TRUE(waitFor("CompetitionTrophyMainView", 20));
	wait(1);
	EXPECT_EQ(text("labCurrent"), "1/5");
	tap("btnReports");
	wait(1);
	EXPECT_EQ(text("CompetitionReportView/labName").find("You have attacked "), 0u);
}

TEST_F(CompetitionPlayTest, ADefenderIsReplacedWhereHeStands)
{
	logIn();
	game::gUIMgr->show("CompetitionTrophyMainView");
	wait(1);
	// Tapping a place opens the change of heroes with that very place already selected.
	tap("bgTeamInfo/place2");
	wait(1);
	EXPECT_TRUE(isShown("HeroChangeView/btn_complete"));
	EXPECT_TRUE(isShown("place2/nodeSelect"));
}

TEST_F(CompetitionPlayTest, TheLadderClosesWhileItIsLookedAt)
{
	logIn();
	game::gUIMgr->show("CompetitionTrophyMainView");
	wait(1);
	ASSERT_EQ(text("labTime").find("Closes in"), 0u);
	// Moves the server's time to two seconds after the season's end, however long it still had to
	// run.
	server().pass(double(game::ctrl<game::competitionCtrl>().getCompetitionTime()->dieTime - server().world().now()) + 2);
	wait(5);
	EXPECT_EQ(text("labTime").find("Opens in"), 0u) << text("labTime");
}

TEST_F(CompetitionPlayTest, AFightThatBrokeOffBeginsAgainForNothing)
{
	using game::ResourceIDEnum;
	logIn();
	auto lord = server().player("player");
	server::Item spirit{.type = game::ResourceTypeEnum::PVP_STA, .id = ResourceIDEnum::PVP_STA};
	// Pays all but one, so that the first challenge takes the last spirit and the second one has
	// none to take.
	spirit.count = lord->count(spirit) - 1;
	ASSERT_TRUE(lord->pay({spirit}));
	lord.reset();
	findRival();
	std::string rival = text("nodeOpponent/labPlayerName");
	tap("btnChallenge");
	ASSERT_TRUE(waitFor("BattleView", 20));
	end(); // in the middle of it
	start();
	logIn();
	findRival();
	// The match is kept by the server, so the restarted client meets the same rival.
	EXPECT_EQ(text("nodeOpponent/labPlayerName"), rival);
	tap("btnReplace"); // another one would cost the fight
	wait(1);
	// Another rival is offered only after a question, and refusing it leaves everything as it was.
	tap("CommonMsgTip/btnCancel");
	wait(1);
	EXPECT_EQ(text("nodeOpponent/labPlayerName"), rival);
	weakenRival();
	tap("btnChallenge");
	ASSERT_TRUE(waitFor("BattleView", 20)) << "with the last spirit gone";

	int64_t trophies = game::ctrl<game::competitionCtrl>().getTrophyNum();
	playUntil("BattleResultView");
	// Ended before the settlement is reached. The trophies must have grown by the next login all
	// the same, so the victory has to be reported before its screen is left.
	end(); // while the victory shows
	start();
	logIn();
	wait(1);
	EXPECT_GT(game::ctrl<game::competitionCtrl>().getTrophyNum(), trophies) << "he need not win again";
}

TEST_F(CompetitionPlayTest, AFightThatWouldBeginOnTheWayToTheGateDoesNot)
{
	logIn();
	findRival();
	tap("btnChallenge");
	ASSERT_TRUE(waitFor("CompetitionBeforeBattleView"));
	// Logs in anew while the screen before the battle is still up. The start that was already on
	// its way must not take hold after the new login.
	game::gGameFlowContext->call("reLogin", game::gGameFlowContext->tabReLogin());
	logIn();
	EXPECT_FALSE(game::gBattleMgr->isBattleRunning());
}

TEST_F(CompetitionPlayTest, AfterALostLinkItIsTheOpponentOfTheServer)
{
	logIn();
	findRival();
	std::string first = text("nodeOpponent/labPlayerName");
	// Taken away on the server only: the client still shows the old rival until the link breaks
	// and it asks again.
	server().player("player")->state("competition").set("match", {}); // a new season has begun meanwhile
	server().dropAfter(0);
	wait(12);
	EXPECT_NE(text("nodeOpponent/labPlayerName"), first);
	EXPECT_EQ(text("nodeOpponent/labPlayerName"),
			  game::ctrl<game::competitionCtrl>().getCurrOpponent().info["nickname"].toText());
	tap("btnTeamEdit");
	ASSERT_TRUE(waitFor("TrophyTroopSelectView"));
	wait(1);
	server().dropAfter(0);
	wait(12);
	// The renewed match must not put its own screen over the one where the team is chosen.
	EXPECT_EQ(game::gUIMgr->getStackTop(), game::gUIMgr->getByName("TrophyTroopSelectView")) << "he chooses his team";
	findRival(); // a task has led him back to the ladder
	EXPECT_EQ(game::gUIMgr->getStackTop(), game::gUIMgr->getByName("CompetitionMatchInfoView"));
}

TEST_F(CompetitionPlayTest, WhoHasLostMayTryAgain)
{
	logIn();
	findRival();
	// Heroes of level 100 make sure that the player loses.
	for (Value hero : server().player("player")->state("competition")["match"]["defender"]["heroInfos"].items()) // shared
		hero.set("level", 100);
	std::string rival = text("nodeOpponent/labPlayerName"), title = "Archduchess Wilhelmina of the Seven Northern Valleys";
	// Set in the client's copy of the opponent. It is long enough to be cut short on the
	// settlement, where a tap on the name then shows it in a tip.
	Value(game::ctrl<game::competitionCtrl>().getCurrOpponent().info).set("nickname", title);
	// Remembered so that the slide at the second visit can be compared with where he stood at the
	// first.
	double place = actor().find("CompetitionMatchInfoView/nodeOpponent")->toWorld({}).x;
	tap("btnChallenge");
	ASSERT_TRUE(waitFor("BattleView", 20));
	server().dropAfter(0);
	wait(12);
	fightOut();
	EXPECT_EQ(game::soundAux->getPlayingSelectorInfo().labelName, "BGM0009") << "the triumph is for who has won";
	EXPECT_EQ(text("nodeOpponent/labHeroName").find("Archduchess"), 0u) << "known after a lost link, too";
	EXPECT_NE(text("nodeOpponent/labHeroName"), title) << "too long for its place";
	tap("nodeOpponent/btnHeroName");
	wait(0.5);
	EXPECT_TRUE(isShown("commonDesListTip"));
	tapBeside();
	tap("CompetitionSettlementView/btnRetry");
	ASSERT_TRUE(waitFor("CompetitionMatchInfoView", 20));
	wait(1);
	EXPECT_EQ(text("nodeOpponent/labPlayerName"), rival);
	EXPECT_NEAR(actor().find("CompetitionMatchInfoView/nodeOpponent")->toWorld({}).x, place, 1) << "he has slid in to the end";
	tap("MainTopView/btnBack");
	wait(1);
	EXPECT_TRUE(isShown("CompetitionTrophyMainView"));
}

TEST_F(CompetitionPlayTest, AGroupSeasonFromTheSignUpToAVictory)
{
	constexpr int season = 920100003;
	logIn();
	auto &calendar = server().world().calendar();
	calendar.start(season);
	wait(1);
	tap("btnCompetition");
	wait(1);
	game::gUIMgr->show("CompetitionGroupMainView");
	wait(1);
	tap("btnSignUp");
	wait(1);
	EXPECT_TRUE(isShown("lblSigned"));
	calendar.nextStage(season);
	// The groups exist from this stage on, and the teams have to be changed before the next one
	// opens the fights. Each robot gets a single hero, so that whoever is drawn can be beaten.
	for (Value group : server().world().state("groupPK")["groups"].items())
		for (Value member : group.items())
			if (const server::Lord *lord = server().world().lord(member["uid"].toWhole()); lord->isRobot) {
				server::Hero hero{.heroID = lord->heroInfos.front().heroID};
				member.set("team", engine::toRecord(server::Team{.heroInfos = {{hero, 1}}}));
			}
	calendar.nextStage(season);
	wait(2);
	server().dropAfter(0);
	wait(12);
	EXPECT_FALSE(isShown("CommonMsgTip")) << "the season goes on when the link is back";
	EXPECT_EQ(text("txtChallengeNum"), "5/5");
	tap("btnChallenge");
	ASSERT_TRUE(waitFor("CompetitionMatchInfoView"));
	wait(1);
	tap("CompetitionMatchInfoView/btnChallenge");
	fightOut("CompetitionGroupVictory");
	EXPECT_EQ(text("labTotalScore"), "20");
	tap("btnDetermine");
	ASSERT_TRUE(waitFor("CompetitionGroupMainView", 20));
	wait(1);
	// One of the five fights is used up, and the 20 points of the victory are counted.
	EXPECT_EQ(text("txtChallengeNum"), "4/5");
	EXPECT_EQ(text("txtCurrentPoint"), "20");
	tap("btnReward");
	wait(1);
	// The stage ends while a box of the season is open. After the message is confirmed, the
	// season's screens close together and the reward takes their place.
	calendar.nextStage(season);
	wait(1);
	tap("CommonMsgTip/btnDefine");
	wait(1);
	EXPECT_FALSE(isShown("CompetitionRankReward")) << "the fights are over, and all that told of them goes";
	EXPECT_FALSE(isShown("CommonMsgTip"));
	EXPECT_FALSE(isShown("CompetitionGroupMainView"));
	EXPECT_TRUE(isShown("CompetitionGroupRewardView")) << "what his place has brought";
	tap("CompetitionGroupRewardView/btnConfirm");
	wait(1);
	game::gUIMgr->show("CompetitionGroupMainView");
	wait(1);
	EXPECT_TRUE(isShown("CommonMsgTip")) << "also who comes by another way is told";
}

TEST_F(CompetitionPlayTest, WhoWasAttackedStrikesBackFromTheWatchtower)
{
	logIn();
	test::OtherPlayer lena(server(), "lena");
	auto attacker = server().player("lena");
	// She gets the player's own heroes and a fitting level and trophy count, so that the ladder
	// gives her this player as opponent. The check below makes sure of that, since the report must
	// land in his watchtower.
	attacker->lord().heroInfos = server().player("player")->lord().heroInfos;
	attacker->lord().playerLev = 30;
	attacker->lord().trophyNum = 125;
	ASSERT_EQ(lena.ask("competitionOpponent").content["matchInfo"]["opponentInfo"]["nickname"].toText(), "Mira");
	lena.ask("competitionFight", Value::table({{"index", 1}}));
	lena.ask("competitionFightEnd", test::versusReport(*attacker, true));
	wait(1);

	game::gUIMgr->show("SentryTowerMainView");
	wait(1);
	EXPECT_EQ(text("scrollViewRecord/labPlayerName"), attacker->lord().nickname);
	// Raises the flag and sends the latest report once more while the tower is open. The client
	// has to answer that it was seen, which lowers the flag again.
	server().player("player")->state("sentryTower").set("hasNewReport", true);
	auto &[id, report] = *server().player("player")->entries("towerReports").rbegin();
	// Copied, since the id is added for the message only and the stored report must not get it.
	Value told = report.clone();
	told.set("id", id);
	server().push("competitionReportNew", Value::table({{"report", told}}));
	wait(1);
	EXPECT_FALSE(server().player("player")->state("sentryTower")["hasNewReport"].toBool()) << "he is looking at it";
	// Left with one hero of level 1, so that striking back succeeds.
	attacker->lord().heroInfos.resize(1);
	attacker->lord().heroInfos[0].level = 1;
	tap("btnAttackBack");
	ASSERT_TRUE(waitFor("CompetitionMatchInfoView"));
	wait(1);
	tap("btnChallenge");
	fightOut();
	EXPECT_TRUE(lena.heard("competitionReportNew"));
	tap("btnConfirm");
	wait(2);
	game::gUIMgr->show("SentryTowerMainView");
	wait(1);
	// The fight back has added a newer report, so the attack that was avenged is the last but one.
	EXPECT_EQ(std::next(server().player("player")->entries("towerReports").rbegin())->second["vengeWin"], true);
}
