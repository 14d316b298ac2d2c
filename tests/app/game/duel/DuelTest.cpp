/*
 * Plays duels through their screen, from the first blow to victory, defeat or an early end.
 * begin() opens the daily duel and atOutpost() one of the campaign, and both return when the
 * battle view is up. From then on the tests tap, wait and compare power(), which tells the rival's
 * current segment and what is left of it. It looks the rival up by duelID, so that has to be set
 * first. Several tests change the server's state or cut the link in mid-duel, to see that the
 * client catches up.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/duel/DuelBattle.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "engine/files/FileUtils.h"
#include "engine/widget/ScrollView.h"
#include "server/ResourceEnum.h"
#include "server/allianceDuel.h"
#include "support/Game.h"

using namespace game;

namespace {

struct DuelTest : test::Game {
	// An ASSERT in here leaves only this function, so the test that called it goes on after a
	// failed start.
	void begin()
	{
		logIn();
		duelID = ctrl<DuelCtrl>().getDailyDuelID();
		gGamePlay->startBattle_Duel(Value::table({{"duelID", duelID}}));
		ASSERT_TRUE(waitFor("DuelBattleView"));
		wait(4);
	}
	// Leaves duelID at 0. A test that wants power() afterwards has to take the number from
	// DuelBattle::current().
	void atOutpost(int chapter, int outpost) // before the rival who holds it
	{
		logIn();
		Value open = Value::table({{"chapterID", chapter}, {"sectionID", outpost}, {"status", 1}});
		// The temporary Value shares its table with the player's state, so the chapter is added to
		// what the server keeps. The client gets a clone of that below.
		Value(server().player("player")->state("pveSync")["chapters"]).push(open);
		server().push("pveSync", server().player("player")->state("pveSync").clone());
		wait(1);
		ctrl<ChapterBattleCtrl>().showSectionInfoView(outpost);
		wait(1);
		tap("SectionDuelInfoView/btnChallenge");
		ASSERT_TRUE(waitFor("DuelBattleView"));
		wait(5);
	}
	// Gives 0 while the view isn't there, since the cast of a null pointer is null too.
	size_t thingsShown() // of those that chests held
	{
		auto list = dynamic_cast<engine::ScrollView *>(actor().find("GetItemViewNew/scrollView").get());
		return list ? list->getInnerContainer()->getChildren().size() - 1 : 0; // without their title
	}
	battle::DuelPower power() { return ctrl<DuelCtrl>().getPower(duelID); }
	int duelID = 0;
};

} // namespace

TEST_F(DuelTest, HeroesStrikeInTurnUntilTheRivalFalls)
{
	begin();
	auto before = power();
	tap("btnFight");
	wait(5);
	EXPECT_FALSE(power() == before);
	EXPECT_EQ(ctrl<DuelCtrl>().getDuelCanFightHeroCount(duelID), 5);
	tapBeside(); // what the first segment held, if it has been emptied
	tap("btnAutoFight");
	ASSERT_TRUE(waitFor("DuelSettlementView", 60));
	EXPECT_FALSE(isShown("DuelSettlementView/btnConfirm")) << "his power runs down first";
	// Ends the bar's run before its time. The button has to come out at once, not when the bar
	// would have been done.
	gUIContext->stop("duelBar");
	EXPECT_TRUE(isShown("DuelSettlementView/btnConfirm")) << "nobody is kept there";
	wait(3);
	EXPECT_TRUE(power().isBeaten());
	tap("DuelSettlementView/btnConfirm");
	wait(1);
	EXPECT_FALSE(isShown("DuelBattleView"));
	EXPECT_FALSE(DuelBattle::current());
}

TEST_F(DuelTest, ItEndsWithItsScreenWhoeverClosesThat)
{
	begin();
	tap("btnFight");
	wait(0.5);
	// Half a second after the tap the blow is still under way, so the steps that wait for it lose
	// their screen.
	gUIMgr->closeByName("DuelBattleView", true);
	wait(5);
	EXPECT_FALSE(DuelBattle::current());
	EXPECT_TRUE(isShown("MainCityView"));
}

TEST_F(DuelTest, AnEmptiedSegmentOpensItsChestAndWhatItHeldFliesIntoTheBag)
{
	begin();
	// One step for until(), which repeats it as long as the rival is in his first segment. How
	// many blows that takes depends on the tables.
	auto fight = [&] {
		tap("btnFight");
		wait(4);
	};
	ASSERT_TRUE(test::until([&] { return power().powerIdx != 1; }, fight));
	ASSERT_TRUE(isShown("GetItemViewNew"));
	tapBeside();
	// Short enough to see the bag while things still fly into it; two seconds later it must be
	// gone.
	wait(0.8);
	EXPECT_TRUE(isShown("nodeBag"));
	wait(2);
	EXPECT_FALSE(isShown("nodeBag"));
	tap("btnAutoFight");
	ASSERT_TRUE(waitFor("DuelSettlementView", 60));
	wait(1);
	EXPECT_FALSE(isShown("GetItemViewNew")) << "the last chest is part of the spoils";
}

TEST_F(DuelTest, ABlowThatEmptiesTwoSegmentsShowsWhatBothHeld)
{
	std::string rows = engine::files().read("tables/server/duel_rival.json"), power = "\"duelPower\": [";
	// Puts three numbers at the head of each rival's list, so "[5" would become "[1, 1, 900000,
	// 5". The first two segments hold so little that one blow empties both. The at++ moves past
	// the place just found; without it the same one would be found for ever.
	for (size_t at = 0; (at = rows.find(power, at)) != std::string::npos; at++)
		rows.insert(at + power.size(), "1, 1, 900000, ");
	// The changed table goes into the update package, and the game is started anew so that it
	// reads it.
	engine::files().write("updatePackage/res/tables/server/duel_rival.json", rows);
	end();
	start();
	begin();
	tap("btnFight");
	ASSERT_TRUE(waitFor("GetItemViewNew", 8));
	wait(1);
	EXPECT_EQ(thingsShown(), 2u);
}

TEST_F(DuelTest, WhatTwoBlowsHaveBroughtIsSeenByWhoLetsHisHeroesFight)
{
	begin();
	tap("btnAutoFight");
	// Waits 30 seconds at most, 60 times 0.5. powerIdx 3 means that two segments have been
	// emptied.
	for (int at = 0; at < 60 && power().powerIdx < 3; at++)
		wait(0.5);
	ASSERT_EQ(power().powerIdx, 3);
	wait(4);
	// Nobody has tapped the view away between the two blows, so the second chest's content has to
	// join the first's.
	EXPECT_EQ(thingsShown(), 2u);
}

TEST_F(DuelTest, HeroesStrikeInTheOrderThatWasChosen)
{
	begin();
	tap("btnChooseHero");
	wait(1);
	tap("sortBox/btnChoose");
	wait(0.5);
	constexpr double row = 40;
	// Heights grow upwards, so the row below is reached by taking 40 away.
	actor().tap(actor().find("sortBox/btnSelect")->toWorld({20, 20}) - Point{0, row}); // the one below the first
	auto list = actor().find("DuelHeroChooseView/scrollHeroes")->as<commonAutoScrollList>();
	actor().tap(list->getChildByIndex(2)->toWorld({60, 60}));
	// The list is told anew and the link is lost while the choice is open. Neither may undo the
	// order or the hero chosen.
	server::tellDuels(*server().player("player")); // somebody else has struck
	server().dropAfter(0);
	wait(12);
	tap("DuelHeroChooseView/btnUse");
	wait(1);
	// getChildByIndex(2) above and [1] here mean the same hero, as the list's children are counted
	// from one.
	EXPECT_EQ(DuelBattle::current()->heroID(), ctrl<DuelCtrl>().getHeroFightInfoList(duelID, true)[1].heroID);
	// The first tap opens the column and the second closes it, so no detail may be left open.
	tap("btnPartners");
	tap("btnPartners");
	EXPECT_FALSE(isShown("nodePartnerDetail"));
	tap("partner1"); // her head in the column
	tap("detail1/btnPartner");
	EXPECT_TRUE(waitFor("PartnerHandbookDetail")) << "who helps him is told";
	wait(0.3); // until it is seen, it doesn't close
	tapBeside();
	wait(0.5);
	tap("btnFight");
	wait(5);
	// After the blow the next hero is again the first of the chosen order, not the one after him
	// who was picked by hand.
	EXPECT_EQ(DuelBattle::current()->heroID(), ctrl<DuelCtrl>().getHeroFightInfoList(duelID, true).front().heroID)
		<< "the weakest";
}

TEST_F(DuelTest, ALostLinkDelaysABlowAndAnAnswerThatNeverComesIsAskedForAgain)
{
	begin();
	auto before = power();
	// The loss hits one request. Within the 30 seconds below the client has to send the blow again
	// by itself, and the changed power shows that it has.
	server().add({.request = "duelBattle", .isLost = true});
	tap("btnFight");
	wait(30);
	EXPECT_FALSE(power() == before);
	server().dropAfter(0);
	wait(10);
	EXPECT_TRUE(isShown("DuelBattleView"));
	tap("btnBack");
	wait(1);
	EXPECT_FALSE(isShown("DuelBattleView")) << "left in the middle";
	// Taken after leaving, so that it holds the blow already struck. Coming back must not give the
	// rival his strength again.
	auto left = power();
	gGamePlay->startBattle_Duel(Value::table({{"duelID", duelID}}));
	wait(3);
	EXPECT_TRUE(power() == left) << "the rival stands where he stood";
	gGamePlay->stopBattle_Duel({});
}

TEST_F(DuelTest, TheNextRivalComesWhoeverHasFelledTheOneBefore)
{
	begin();
	std::string former = text("DuelBattleView/labRivalName");
	auto player = server().player("player");
	// The server now has the rival in his second segment, while the screen still shows the first.
	// The next blow has to bring the new name.
	player->state("duel").set("duels",
							  Value::list({Value::table({{"duelID", duelID}, {"powerIdx", 2}, {"leftPower", 1'000'000}})}));
	server::tellDuels(*player);
	wait(1);
	tap("btnFight");
	wait(6);
	ASSERT_EQ(power().powerIdx, 2);
	EXPECT_NE(text("DuelBattleView/labRivalName"), former);
}

TEST_F(DuelTest, ADuelEndsWhenItsRivalLeavesAtMidnight)
{
	begin();
	Value tomorrow = server().player("player")->state("duelSync").clone();
	// Changes a clone, so the server's own state stays as it is. With another daily number the
	// running duel is no longer today's.
	tomorrow.set("dailyDuelID", duelID + 1);
	server().push("duelSync", tomorrow);
	wait(1);
	EXPECT_FALSE(isShown("DuelBattleView"));
	EXPECT_FALSE(DuelBattle::current());
}

TEST_F(DuelTest, WhoIsRemovedFromHisAllianceHearsOfItAfterTheDuel)
{
	begin();
	// Arrives during the duel and has to be kept until the screen is left, or the message would
	// cover the fight.
	server().push("allianceSync", Value::table({{"own", Value::table({{"removedFrom", "Morning Star"}})}, {"isKicked", true}}));
	wait(2);
	EXPECT_FALSE(isShown("CommonMsgTip"));
	tap("DuelBattleView/btnBack");
	EXPECT_TRUE(waitFor("CommonMsgTip"));
}

TEST_F(DuelTest, AFullPrisonIsToldBeforeSomebodyIsCaught)
{
	constexpr int withPrisoner = 902040005;
	logIn();
	Value prison = server().player("player")->state("prisonSync").clone();
	// With room for nobody the prison is full even without a prisoner in it.
	prison.set("maxNum", 0);
	server().push("prisonSync", prison);
	wait(0.5);
	ctrl<ChapterBattleCtrl>().showSectionInfoView(withPrisoner);
	wait(1);
	tap("SectionDuelInfoView/btnChallenge");
	wait(0.5);
	EXPECT_FALSE(isShown("DuelBattleView"));
	// Here the cancel button doesn't just close the question; it leads to the prison, where room
	// can be made.
	tap("CommonMsgTip/btnCancel");
	EXPECT_TRUE(waitFor("PrisonMainView"));
}

TEST_F(DuelTest, WhoHasStruckInVainIsRevivedForAPrice)
{
	atOutpost(901000053, 902530005); // far too strong
	duelID = DuelBattle::current()->duelID();
	tap("btnAutoFight");
	ASSERT_TRUE(waitFor("DuelBattleDefeatView", 90));
	EXPECT_FALSE(power().isBeaten());
	auto before = power();
	wait(1);
	tap("DuelBattleDefeatView/btnRevive");
	ASSERT_TRUE(waitFor("DuelHeroChooseView"));
	wait(0.5);
	EXPECT_TRUE(isShown("DuelHeroChooseView/btnLeave")) << "there is nobody left";
	// The price isn't fixed in this test; it is enough that fewer crystals are left afterwards.
	int64_t crystals = server().player("player")->count({.id = ResourceIDEnum::CRYSTAL});
	tap("DuelHeroChooseView/btnRevive");
	wait(0.5);
	tap("ItemBuyTip/btnDefine");
	wait(1);
	EXPECT_LT(server().player("player")->count({.id = ResourceIDEnum::CRYSTAL}), crystals);
	tap("DuelHeroChooseView/btnUse");
	wait(2);
	tap("btnFight");
	// Only one hero was revived, so his single blow ends in defeat again. The changed power shows
	// that it counted.
	ASSERT_TRUE(waitFor("DuelBattleDefeatView")) << "one blow, and nobody is left again";
	EXPECT_FALSE(power() == before);
	wait(1);
	tap("DuelBattleDefeatView/btnLeave");
	ASSERT_TRUE(waitFor("ChapterMapView"));
	wait(1);
	EXPECT_FALSE(isShown("DuelBattleDefeatView"));
}

TEST_F(DuelTest, AfterASkipTheNextRivalStandsThereAndOneSeesWhatItHasDone)
{
	atOutpost(901000053, 902530005); // far too strong
	duelID = DuelBattle::current()->duelID();
	std::string first = text("DuelBattleView/labRivalName");
	tap("btnAutoFight");
	ASSERT_TRUE(waitFor("btnBattleSkip", 20));
	tap("btnBattleSkip");
	ASSERT_TRUE(waitFor("DuelBattleDefeatView", 30));
	// The heroes have emptied one segment before they fell, so the second rival has to stand there
	// although the blows were skipped.
	EXPECT_EQ(power().powerIdx, 2);
	EXPECT_NE(text("DuelBattleView/labRivalName"), first);
	// Checked without a wait after the view has come, while the bar still runs. A second later
	// both must be there.
	for (const char *later : {"DuelBattleDefeatView/nodeItemReward", "DuelBattleDefeatView/btnLeave"})
		EXPECT_FALSE(isShown(later)) << "his power runs down first";
	wait(1);
	for (const char *later : {"DuelBattleDefeatView/nodeItemReward", "DuelBattleDefeatView/btnLeave"})
		EXPECT_TRUE(isShown(later));
}

TEST_F(DuelTest, AnOutpostOfTheCampaignFallsWithItsRival)
{
	constexpr int outpost = 902030004, chapter = 901000003;
	atOutpost(chapter, outpost);
	tap("btnAutoFight");
	ASSERT_TRUE(waitFor("btnBattleSkip", 20));
	tap("btnBattleSkip"); // all the others at once
	ASSERT_TRUE(waitFor("DuelSettlementView", 30));
	wait(3);
	tap("DuelSettlementView/btnConfirm");
	ASSERT_TRUE(waitFor("ChapterMapView"));
	// Asks the client's controller, so the victory has to be known there by the time the map is
	// back.
	EXPECT_TRUE(ctrl<ChapterBattleCtrl>().isFinishSection(chapter, outpost));
}
