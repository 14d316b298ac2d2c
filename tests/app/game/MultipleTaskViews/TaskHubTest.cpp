/*
 * Tests the task hub and what belongs to it: daily tasks, missions, chests, achievements and the
 * growth fund. Deeds are reported straight to the server's player, the client claims by taps, and
 * the result is checked on both sides: count() and state() read the server, text() and isShown()
 * the screen. Where a test writes into the server's state by hand, it restarts the client or
 * pushes the change, so that the client hears of it. Most claims compare a count with one taken
 * just before, which makes a reward paid twice show up as well as one not paid.
 */
#include "app/common/ConfigManager.h"
#include "app/common/read/bountyChestRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/bountyChestViews/BountyChestRewardListView.h"
#include "app/game/commonView/figures/KingAppearChoose.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MissionChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/GrowthFundCtrl.h"
#include "server/TaskEnum.h"
#include "server/alliance.h"
#include "support/Game.h"

using namespace game;

namespace {

struct TaskHubTest : test::Game {
	server::Player &player() { return *server().player("player"); }
	int64_t count(int type) { return player().count({.type = type}); }
	// Tabs are counted from 1 here: missions, chests, daily tasks, achievements. With 0 the hub is
	// opened by its button in the city instead.
	void enter(int tab)
	{
		logIn();
		if (tab)
			gUIMgr->show("MultipleTaskView", Value(tab));
		else
			tapSystem(19);
		wait(1);
	}
	// Books a deed with the server as if the lord had done it, without playing anything.
	void did(server::DeedEnum::Number what, int64_t times = 1, int64_t which = 0)
	{
		player().happened({.what = what, .count = times, .which = which});
	}
};
constexpr int gold = 1, food = 2;

} // namespace

TEST_F(TaskHubTest, ADailyTaskPaysOnceAndFillsTheDay)
{
	logIn();
	// Makes a second daily task ready besides the visit, for the claim with the broken link
	// further down.
	did(server::DeedEnum::BATTLE_WON, 3);
	gUIMgr->show("MultipleTaskView", Value(3));
	wait(1);
	int64_t before = count(gold);
	tap("scrollViewDailyTask/btnReceive"); // the visit
	// The second tap comes before the first is settled; the 500 gold checked below show that only
	// one claim was paid.
	tap("scrollViewDailyTask/btnReceive"); // impatient
	wait(0.2);
	EXPECT_EQ(text("labDailyActiveCount"), "0") << "the sparks are on their way";
	wait(3);
	EXPECT_EQ(text("labDailyActiveCount"), "10");
	EXPECT_EQ(count(gold), before + 500);

	// An answer held back for 60 can't arrive within the waits below, so the client can learn of
	// the reward only by coming back. The second task adds 20 to the bar and 1000 gold to the
	// first one's 10 and 500.
	server().add({.request = "cycleQuestReward", .late = 60}); // heard, but never answered
	tap("scrollViewDailyTask/btnReceive");
	wait(0.5);
	server().dropAfter(0);
	wait(10);
	EXPECT_EQ(text("labDailyActiveCount"), "30") << "the hub shows what the server knows";
	EXPECT_EQ(count(gold), before + 1500);
	EXPECT_FALSE(isShown("scrollViewDailyTask/btnReceive"));

	tap("nodeBox1/btnGetReward");
	wait(2);
	EXPECT_EQ(count(food), 101000);
	EXPECT_EQ(player().state("cycleQuestSync")["rewardActive"].size(), 1u);
}

TEST_F(TaskHubTest, AClaimThatNeverArrivedIsMadeAgain)
{
	enter(3);
	int64_t before = count(gold);
	// Two ways to fail come before the claim that works: the server refuses it, then the request
	// gets lost on its way. Neither may pay anything, nor take away the button.
	server().add({.request = "cycleQuestReward", .error = "TASK_NOT_READY"});
	tap("scrollViewDailyTask/btnReceive");
	wait(1);
	server().add({.request = "cycleQuestReward", .isLost = true});
	tap("scrollViewDailyTask/btnReceive");
	wait(0.5);
	server().dropAfter(0);
	wait(10);
	EXPECT_EQ(count(gold), before);
	tap("scrollViewDailyTask/btnReceive");
	wait(3);
	EXPECT_EQ(count(gold), before + 500);
}

// The link breaks before the request has arrived, or before its answer has: nothing is lost, and nothing comes twice.
TEST_F(TaskHubTest, NoClaimIsLostWithTheLink)
{
	struct Claim {
		const char *request, *screen;
		int tab;
		const char *button;
	};
	// The claims pay in different kinds, so the first five are added up and only the sum is
	// compared.
	auto wealth = [&] {
		int64_t sum = 0;
		for (int type = 1; type <= 5; type++)
			sum += count(type);
		return sum;
	};
	logIn();
	did(server::DeedEnum::BATTLE_WON, 3);
	for (const Claim &claim : {Claim{"missionReward", "MultipleTaskView", 1, "nodeScrollView/btnReceive"},
							   Claim{"bountyChestReward", "MultipleTaskView", 2, "scrollViewChests/btnReceive"},
							   Claim{"reqGetAchievementReward", "MultipleTaskView", 4, "scrollViewAchievement/btnReceive"},
							   Claim{"growthFundReward", "GrowthFundMainView", 0, "rewardScrollView/btnReceive"},
							   Claim{"prosperLvReward", "PathProsperityMainView", 0, "btnOneComplete"}}) {
		SCOPED_TRACE(claim.request);
		// Each claim starts from a new login, with nothing left over from the link that broke
		// before.
		client->restart();
		logIn();
		gUIMgr->show(claim.screen, claim.tab ? Value(claim.tab) : Value());
		wait(1);
		if (isShown("PathProsperityMainView/btnReward"))
			tap("btnReward");
		wait(1);
		int64_t before = wealth();
		// Here the server never hears the request, so nothing may be paid; the button must still
		// work for the second try.
		server().add({.request = claim.request, .isLost = true});
		tap(claim.button);
		wait(0.5);
		server().dropAfter(0);
		wait(10);
		EXPECT_EQ(wealth(), before);

		// Now the server does hear it and pays, and only the answer is missing.
		server().add({.request = claim.request, .late = 60}); // heard, but never answered
		tap(claim.button);
		wait(0.5);
		server().dropAfter(0);
		wait(10);
		int64_t paid = wealth();
		EXPECT_GT(paid, before);
		// A fresh login must not bring the reward again: the wealth stays at what was paid.
		client->restart();
		logIn();
		EXPECT_EQ(wealth(), paid);
	}
}

// A task may only ask for what a lord can do by then.
TEST_F(TaskHubTest, NoTaskLeadsToAClosedDoor)
{
	logIn();
	for (const char *table : {"daily_task", "achievement", "mission"})
		for (auto [id, row] : gConfig->getServerTable(table).entries()) {
			EXPECT_TRUE(gConfig->getServerConfig("task", row["taskID"], true)) << table << " " << id.toText();
			// A jumpID of 0 means that the row leads nowhere, so there is no door to check.
			int jumpID = row["jumpID"].toInt();
			EXPECT_TRUE(!jumpID || ctrl<SystemJumpCtrl>().isUnlock(jumpID)) << table << " " << id.toText();
		}
	int level = gConfig->getServerTable("unlock_config")[54]["unlock"].at(1).at(2).toInt(); // the lord's, at least
	for (const Value &chapter : gConfig->getServerTable("mission_chapter").items()) {
		// A level asked for in this chapter counts only from the next one on. If 5 is reached and
		// a mission here asks for level 8, its neighbours may still need no more than 5, and those
		// of the next chapter no more than 8.
		int reached = level;
		for (const Value &id : chapter["missions"].items()) {
			Value mission = gConfig->getServerConfig("mission", id, true),
				  task = gConfig->getServerConfig("task", mission["taskID"], true);
			// The entry to look up is the jumpID without its last two digits: 5401 / 100 gives 54.
			for (const Value &condition :
				 gConfig->getServerTable("unlock_config")[mission["jumpID"].toInt() / 100]["unlock"].items())
				EXPECT_LE(condition.at(2).toInt(), level) << "mission " << id.toText();
			if (task["type"] == "PLAYER_LEVEL")
				reached = std::max(reached, task["aimParam"].toInt());
		}
		level = reached;
	}
}

TEST_F(TaskHubTest, AChapterIsToldToItsEnd)
{
	logIn();
	did(server::DeedEnum::HERO_TRAINED, 5);
	did(server::DeedEnum::BATTLE_WON, 2);
	for (int64_t stage : {902010002, 902010004, 902010005})
		did(server::DeedEnum::STAGE_PASSED, 1, stage);
	gUIMgr->show("MultipleTaskView", Value(1));
	wait(1);
	EXPECT_EQ(text("labChapterTitleNum"), "Chapter 1");
	for (int i = 0; i < 6; i++) {
		tap("nodeScrollView/btnReceive");
		wait(1.5);
	}
	EXPECT_EQ(text("labPart"), "Part 2/2") << "the story of the geese goes on";
	EXPECT_EQ(text("labChapterRewardDesc"), "5/6 missions done");
	// Finishes the sixth mission but leaves its reward unclaimed, which is why the chapter's own
	// reward is refused at first.
	did(server::DeedEnum::HERO_TRAINED, 3);
	wait(1);
	tap("btnGet");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "Claim the missions' rewards first.");
	tap("nodeScrollView/btnReceive");
	wait(1.5);
	// Taken after the last mission has paid, so that the 2000 below are the chapter's alone.
	int64_t before = count(gold);
	tap("btnGet");
	// The story comes in between: its pages are tapped away, for 30 rounds at most, until the next
	// chapter is offered.
	for (int i = 0; i < 30 && !isShown("btnNext"); i++) {
		wait(1);
		if (isShown("gamePlotView/labGoOn"))
			tap("gamePlotView/labGoOn");
	}
	EXPECT_EQ(count(gold), before + 2000);
	wait(1);
	tapBeside(); // what was won
	wait(1);
	tap("btnNext");
	wait(1);
	EXPECT_EQ(text("labChapterTitleNum"), "Chapter 2");
	EXPECT_EQ(player().state("missionChapterSync")["missions"].size(), 6u);
}

TEST_F(TaskHubTest, AMissionCanBeLedToFromTheCity)
{
	constexpr int readABook = 520201;
	logIn();
	// at() counts from 1, so this is the second mission. The client hears of the change at its
	// next login, hence the restart.
	player().state("missionChapterSync")["missions"].at(2).set("questID", readABook); // the first that isn't done
	client->restart();
	enter(1);
	tap("nodeScrollView/btnGo");
	wait(2);
	EXPECT_FALSE(isShown("MultipleTaskView"));
	EXPECT_TRUE(gGameGuide->hasTriggerGuide());
	tap("btnAcademy");
	wait(1);
	tap("btnLibrary");
	wait(1);
	EXPECT_TRUE(isShown("AcademyLibraryView"));
	EXPECT_FALSE(gGameGuide->hasTriggerGuide()) << "he is there";
}

TEST_F(TaskHubTest, AMissionInAClosedLandSaysWhatOpensIt)
{
	constexpr int inTheFifthLand = 520601;
	logIn();
	player().lord().playerLev = 17; // the first land beyond the sea is open then
	Value chapters = Value::list();
	// The first four lands are entered as finished, so what still closes the fifth is the kingdom
	// level, 17 where 21 is asked.
	for (int chapterID = 901000001; chapterID <= 901000004; chapterID++)
		chapters.push(Value::table({{"chapterID", chapterID}, {"sectionID", 0}, {"status", 2}}));
	player().state("pveSync").set("chapters", chapters);
	player().state("missionChapterSync")["missions"].at(2).set("questID", inTheFifthLand); // the first that isn't done
	client->restart();
	enter(1);
	tap("nodeScrollView/btnGo");
	wait(1);
	EXPECT_EQ(text("ChapterPlotView/labCondition"), "Opens at kingdom level 21");
}

TEST_F(TaskHubTest, AnAchievementBringsTheNextOfItsChain)
{
	enter(4);
	// Reads the state anew at each call, since a claim replaces the entry by the next goal of its
	// chain.
	auto first = [&] { return player().state("achievementDataSync")["achievementData"].at(1); };
	ASSERT_EQ(first()["curAchievementID"], 530101);
	int goals = 0;
	// Ends as soon as a goal isn't ready, or after twelve, so the number of goals reached needn't
	// be known.
	for (; goals < 12 && first()["state"] == 1; goals++) { // a lady of level 30 has reached many of them
		tap("scrollViewAchievement/btnReceive");
		wait(1.5);
	}
	EXPECT_GE(goals, 1);
	EXPECT_GT(first()["curAchievementID"].toInt(), 530101);
}

TEST_F(TaskHubTest, AChestRestsAfterAClaim)
{
	logIn();
	did(server::DeedEnum::BATTLE_WON, 3);
	gUIMgr->show("MultipleTaskView", Value(2));
	wait(1);
	int64_t before = count(gold);
	auto first = [&] { return player().state("bountyChestSync")["chests"].at(1); };
	// A copy of its own, to compare with the id that stands in the same place after the claim.
	Value chestID = first()["chestID"].clone();
	tap("scrollViewChests/btnReceive");
	wait(1);
	EXPECT_EQ(text("labNextDesc"), "After 5 more chests") << "first it is unpacked";
	tapBeside();
	wait(3);
	// The count falls from 5 to 4 only once the reward has been tapped away.
	EXPECT_EQ(text("labNextDesc"), "After 4 more chests");
	tap("btnElementBox");
	wait(0.5);
	EXPECT_TRUE(isShown("commonDesListTip"));
	actor().tap(actor().find("labNextDesc")->toWorld({5, 5}));
	wait(0.5);
	EXPECT_FALSE(isShown("commonDesListTip"));
	EXPECT_EQ(count(gold), before + 2000);
	EXPECT_NE(first()["chestID"], chestID);

	tap("scrollViewChests/btnRefresh");
	wait(1);
	int64_t crystals = player().count({.type = 3});
	tap("btnConfirm"); // two hours' rest
	wait(1);
	EXPECT_EQ(player().count({.type = 3}), crystals - 20);
	// No rest is left if the timestamp is empty or if it is 0; both are accepted.
	EXPECT_FALSE(first()["cooldownTimestamp"].toBool() && first()["cooldownTimestamp"].toWhole());
}

TEST_F(TaskHubTest, AChestAtTheCitysSideOpensAtATouch)
{
	logIn();
	did(server::DeedEnum::BATTLE_WON, 3);
	wait(1);
	int64_t before = count(gold);
	tap("chest1/btnChest");
	wait(1);
	EXPECT_EQ(count(gold), before + 2000);
	tapBeside(); // what was won
	tap("chest1/btnChest");
	wait(1);
	EXPECT_TRUE(isShown("BountyChestBoxPreView/nodeSpeedUp")) << "the next one is on its way";
}

TEST_F(TaskHubTest, AGreatChestHoldsMoreForWhoHasFreedMore)
{
	constexpr int ofFire = 540101;
	logIn();
	// The second entry of the reward is the gold, and its third field the amount.
	auto shownGold = [] { return bountyChestRead::getReward(ofFire).at(2).at(3).toWhole(); };
	EXPECT_EQ(shownGold(), 5000);
	gUIMgr->showBox<BountyChestRewardListView>({ofFire});
	wait(1);
	auto crystals = [&] {
		return actor().find("columnPools")->find("gridReward")->getChildren().front()->find<engine::Label>("labNum")->getString();
	};
	EXPECT_EQ(crystals(), "60");
	Value chapter = player().state("pveSync")["chapters"].at(1);
	chapter.set("status", 2);
	// The chapter is part of the player's state, so the state sent here already holds the new
	// status. The open list must follow without being opened again.
	server().push("pveSync", player().state("pveSync").clone());
	wait(1);
	EXPECT_EQ(crystals(), "70") << "an open list follows the campaign";
	// The chest is put in the first place and filled, to check that it pays the 6500 gold that are
	// shown.
	player().state("bountyChestSync")["chests"].at(1).set("chestID", ofFire);
	did(server::DeedEnum::BATTLE_WON, 5);
	client->restart();
	logIn();
	EXPECT_EQ(shownGold(), 6500);
	int64_t before = count(gold);
	tap("chest1/btnChest");
	wait(1);
	EXPECT_EQ(count(gold), before + 6500);
}

TEST_F(TaskHubTest, TheAlliancesChestIsFilledByItsMembers)
{
	constexpr int crystal = 3, ironOath = 10000029;
	auto chest = [&] { return player().state("bountyChestSync")["chests"].at(5); };
	// The restart makes the client learn anew from the server how the lord stands to his alliance
	// before the chest's text is read.
	auto tellOfIt = [&] {
		client->restart();
		logIn();
		tap("chest5/btnChest");
		wait(1);
		return text("BountyChestBoxPreView/labDesc");
	};
	logIn();
	int64_t before = count(crystal);
	did(server::DeedEnum::BATTLE_WON, 8);
	wait(1);
	tap("chest5/btnChest");
	wait(1);
	EXPECT_EQ(count(crystal), before + 25);
	// Without this the next wins would meet a resting place, and a progress of 0 would say nothing
	// about the alliance.
	server().pass(7200); // its place rests
	server::leaveAlliance(server().world(), player().uid());
	did(server::DeedEnum::BATTLE_WON, 3);
	EXPECT_EQ(chest()["progress"], 0);
	EXPECT_EQ(tellOfIt(), "Only members of an alliance have this chest. Everybody fills their own.");
	EXPECT_TRUE(isShown("btnJoin"));

	server().world().join(player().uid(), ironOath);
	did(server::DeedEnum::BATTLE_WON, 3);
	EXPECT_TRUE(tellOfIt().starts_with("You have just changed alliances."));
	server().pass(86400);
	did(server::DeedEnum::BATTLE_WON, 3);
	// Exactly 3: neither the wins without an alliance nor those just after joining have been kept.
	EXPECT_EQ(chest()["progress"], 3);
}

TEST_F(TaskHubTest, StagesPassedBeforeTheFirstLoginCount)
{
	constexpr int secondStage = 520101;
	logIn();
	// The test itself passes no stage, so this progress must come from what the kingdom held
	// before the login.
	EXPECT_EQ(ctrl<GrowthFundCtrl>().getProgress(GrowthFundCtrl::chapterFund), 3);
	EXPECT_EQ(ctrl<MissionChapterCtrl>().getMissionState(secondStage), server::QuestStateEnum::COMPLETE);
}

TEST_F(TaskHubTest, ABoughtFundPaysTwice)
{
	constexpr int crystal = 3, free = 375, paid = 3200, atOnce = 300;
	constexpr int64_t gown = 870100002;
	logIn();
	gUIMgr->show("GrowthFundMainView");
	wait(1);
	int64_t before = count(crystal);
	tap("rewardScrollView/btnReceive"); // everybody's
	wait(1);
	tapBeside();
	EXPECT_EQ(count(crystal), before + 15);
	EXPECT_FALSE(isShown("btnOneComplete"));

	tap("rewardScrollView/btnGo"); // and more, for who has the fund
	wait(1);
	tap("GrowthFundReward/btnBuy");
	wait(8);
	EXPECT_FALSE(isShown("GrowthFundReward"));
	tapBeside(); // the crystals that come at once
	EXPECT_EQ(count(crystal), before + 15 + atOnce);
	// The 35 is the level that was reached, not a number of deeds to add.
	player().happened({.what = server::DeedEnum::PLAYER_LEVEL, .count = 35, .isLevel = true});
	wait(1);
	tap("btnOneComplete"); // the last goal is one of two dresses
	wait(1);
	// Nothing at all is paid while the choice between the dresses is open, not even the crystals
	// of the other goals.
	EXPECT_EQ(count(crystal), before + 15 + atOnce);
	// From here on a tap beside must not close the choice. The dress is then changed and
	// confirmed, and this pays for everything together.
	gUIMgr->get<KingAppearChoose>()->setCantClose();
	tapBeside();
	tap("btnChange");
	wait(1);
	tap("btnChoose");
	wait(2);
	// The first 15 crystals aren't added again, as they are part of the total: 375 + 80 + 300 +
	// 3200 = 3955 since the beginning.
	EXPECT_EQ(count(crystal), before + free + 80 + atOnce + paid);
	// Since at() counts from 1, the size itself is the index of the last skin, the one just won.
	EXPECT_EQ(player().state("skinSync")["skins"].at(int64_t(player().state("skinSync")["skins"].size()))["lookID"], gown);
	EXPECT_EQ(ctrl<GrowthFundCtrl>().getPayReward(ctrl<GrowthFundCtrl>().getGoals(1).back()).at(1).at(2), gown)
		<< "what he chose";
}
