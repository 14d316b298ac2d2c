#include "server/ResourceEnum.h"
#include "support/BattlePlayer.h"

#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"

using namespace game;
using engine::Value;

namespace {

constexpr int stage = 902010001; // won long ago: it may be fought again and again

struct BattleLinkTest : test::Battle {
	server::Player &lord() { return *server().player("player"); }
	int64_t stamina() { return lord().resources().at(ResourceIDEnum::PVE_STA); }
	int64_t gold() { return lord().resources().at(ResourceIDEnum::GOLD); }
	int64_t won() { return lord().hasDone(server::DeedEnum::BATTLE_WON, stage); }

	void makeStagesEasy() // until the game ends
	{
		changeRows("battle_section", [](Value row) {
			row.set("strength", 1);
			row.set("waves", Value::list({row["waves"].at(1)}));
		});
	}
	void openMap()
	{
		logIn();
		makeStagesEasy();
		tap("tabBattle/btnTab");
		wait(1);
		tap("btnChapter901000001/btnChapter");
		wait(3);
	}
	// A person who taps "Fight" until there is one.
	void fightOn()
	{
		tap("nodeSectionItem" + std::to_string(stage) + "/btnSection");
		wait(0.5);
		tap("SectionInfoView/btnChallenge");
		wait(1);
		for (int i = 0; i < 40 && !isShown("BattleView"); i++) {
			actor().tap("ChapterTroopSelectView/btnChallenge");
			wait(1);
		}
		ASSERT_TRUE(player().waitForTurn());
		player().playOn();
	}
};

} // namespace

TEST_F(BattleLinkTest, WhereverTheLinkBreaksTheBattleIsWonAndPaidOnce)
{
	openMap();
	int64_t cost = 0, reward = 0;
	for (int package = 0, sent = 0; package <= sent; package++) {  // the first battle goes undisturbed
		lord().give({{ResourceIDEnum::PVE_STA - 10000, 0, cost}}); // for as many battles as there are packages
		int64_t staminaBefore = stamina(), goldBefore = gold(), wonBefore = won();
		if (package)
			server().dropAfter(package);
		int before = server().packages();
		fightOn();
		ASSERT_TRUE(waitFor("RewardView/btnNext", 60)) << "cut at package " << package;
		wait(1);
		if (!package) {
			sent = server().packages() - before;
			cost = staminaBefore - stamina(), reward = gold() - goldBefore;
			ASSERT_GT(cost, 0);
			ASSERT_GT(reward, 0);
		}
		EXPECT_EQ(won(), wonBefore + 1) << "cut at package " << package;
		EXPECT_NEAR(double(staminaBefore - stamina()), double(cost), 1)
			<< "cut at package " << package; // a point comes back in a long fight
		EXPECT_EQ(gold() - goldBefore, reward) << "cut at package " << package;
		EXPECT_FALSE(ctrl<BattleBaseCtrl>().getAllReward().empty()) << "cut at package " << package;
		server().clearFaults();
		tap("RewardView/btnNext");
		ASSERT_TRUE(waitFor("ChapterMapView"));
		wait(1);
	}
}

TEST_F(BattleLinkTest, AnAnswerThatNeverComesHoldsNobodyUp)
{
	server().add({.request = "battleBegin", .isLost = true});
	openMap();
	fightOn();
	ASSERT_TRUE(waitFor("RewardView/btnNext", 60));
	wait(1);
	tap("RewardView/btnNext");
	ASSERT_TRUE(waitFor("ChapterMapView"));
	wait(1);

	server().clearFaults();
	weaken(1000000); // nobody survives such enemies
	fight();
	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnRevive", 60));
	wait(1);
	int64_t crystals = lord().resources().at(ResourceIDEnum::CRYSTAL);
	server().add({.request = "battleRebirth", .isLost = true});
	tap("RewardView/btnRevive");
	wait(5);
	EXPECT_TRUE(isShown("RewardView"));
	server().clearFaults();
	wait(32);
	EXPECT_FALSE(isShown("RewardView"));
	EXPECT_TRUE(player().waitForTurn());
	EXPECT_EQ(crystals - lord().resources().at(ResourceIDEnum::CRYSTAL), 20); // the first one's price, once
}

TEST_F(BattleLinkTest, WhoClosesTheGameInABattleBeginsItAgainAndHasPaidForNothing)
{
	constexpr server::Item frostStones{99, 222010013};
	auto purse = [&] { return std::array{lord().resources().at(ResourceIDEnum::CRYSTAL), lord().count(frostStones)}; };
	openMap();
	weaken(1000000); // nobody survives such enemies
	fight();
	auto before = purse();
	lord().pay({{ResourceIDEnum::PVE_STA - 10000, 0, stamina()}}); // its price was the last
	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnRevive", 60));
	wait(1);
	tap("RewardView/btnRevive");
	wait(3);
	ASSERT_TRUE(player().waitForTurn());
	tap("battleItemContainer/itemBtn"); // the last one
	wait(0.5);
	tap("useItemMarks/btnTarget");
	wait(2);
	EXPECT_EQ(purse(), (std::array{before[0] - 20, before[1] - 1}));
	end();
	start();
	waitFor("btnStart");
	openMap();
	fight();
	EXPECT_EQ(purse(), before);
	EXPECT_NEAR(double(stamina()), 0, 1); // a point may have come back
}

TEST_F(BattleLinkTest, AThingTheServerNeverHeardOfIsPaidWithTheReport)
{
	constexpr int frostStone = 222010013;
	auto has = [&] { return lord().count({.type = ResourceTypeEnum::ITEM, .id = frostStone}); };
	auto use = [&] {
		tap("battleItemContainer/itemBtn"); // the last one
		wait(0.5);
		tap("useItemMarks/btnTarget");
		wait(2);
	};
	openMap();
	weaken(6000);
	fight();
	int64_t stones = has();
	server().add({.request = "battleUseItem", .isLost = true});
	use();
	server().clearFaults();
	wait(40); // the game gives up waiting
	EXPECT_EQ(has(), stones);
	use();
	EXPECT_EQ(has(), stones - 1);
	tap("btnAutoBattle");
	ASSERT_TRUE(waitFor("RewardView/btnNext", 300));
	EXPECT_EQ(has(), stones - 2);
	EXPECT_FALSE(ctrl<BattleBaseCtrl>().getAllReward().empty());
}

TEST_F(BattleLinkTest, WhoHasLeftABattleStillSeesWhatItBrings)
{
	openMap();
	server().add({.request = "battleEnd", .isLost = true});
	fightOn();
	wait(5);
	gGamePlay->stopBattle();
	server().clearFaults();
	wait(1);
	EXPECT_FALSE(isShown("GetItemViewNew"));
	wait(31);
	EXPECT_TRUE(isShown("GetItemViewNew"));
	EXPECT_FALSE(isShown("RewardView"));
}

// The report goes out when the server is there again: in the same run of the game or in the next one.
TEST_F(BattleLinkTest, AVictoryCountsHoweverLateItIsReported)
{
	openMap();
	int64_t before = won();
	server().add({.request = "battleEnd", .isLost = true});
	fightOn();
	wait(5);
	end();
	start();
	waitFor("btnStart");
	EXPECT_EQ(won(), before);
	makeStagesEasy();
	logIn();
	EXPECT_TRUE(waitFor("GetItemViewNew")) << "before the city, where he sees it";
	EXPECT_EQ(won(), before + 1);
	end();
	start();
	waitFor("btnStart");
	logIn();
	wait(2);
	EXPECT_EQ(won(), before + 1) << "once";
}

TEST_F(BattleLinkTest, AVictoryNobodyHeardOfIsReportedBeforeTheNextBattleBegins)
{
	openMap();
	int64_t before = won();
	server().add({.request = "battleEnd", .isLost = true, .times = 0});
	fightOn();
	wait(150); // the game gives up waiting and goes on
	server().clearFaults();
	ASSERT_TRUE(isShown("RewardView/btnNext"));
	tap("RewardView/btnNext");
	ASSERT_TRUE(waitFor("ChapterMapView"));
	wait(1);
	EXPECT_EQ(won(), before);
	fightOn();
	EXPECT_EQ(won(), before + 1);
}
