#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/HuntCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/play/Newcomer.h"
#include "engine/files/localSettingRead.h"
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "support/EventPlayer.h"

using namespace game;

// The hunt as it is played, and what may go wrong with it.
struct HuntTest : test::Events {
	static constexpr int firstBeast = 906000001;
	void enterLodge()
	{
		logIn();
		weaken(1);
		tap("tabOutside/btnTab");
		ASSERT_TRUE(waitFor("OuterCityView"));
		wait(1);
		tap("OuterCityView/btnHunt");
		ASSERT_TRUE(waitFor("HuntHallView"));
		wait(1);
	}
	void begin() // the fight against the beast that comes next
	{
		tap("btnNext");
		ASSERT_TRUE(waitFor("HuntTroopSelectView"));
		wait(1);
		tap("HuntTroopSelectView/btnChallenge");
	}
	void returnToLodge()
	{
		for (int i = 0; i < 60 && isFighting(); i++) { // the lodge itself is still seen behind a battle that has just begun
			player().playOn();
			wait(0.5);
		}
		ASSERT_TRUE(waitFor("HuntHallView"));
		wait(1);
		EXPECT_FALSE(isFighting());
	}
	int64_t coins() { return has(ResourceIDEnum::HUNT_COIN); }
	void closeReward()
	{
		ASSERT_TRUE(waitFor("GetItemViewNew"));
		wait(2);
		tapBeside();
		wait(1);
		EXPECT_FALSE(isShown("GetItemViewNew"));
	}
};

TEST_F(HuntTest, FromTheFirstBeastToTheShelf)
{
	enterLodge();
	EXPECT_FALSE(isShown("btnQuick")) << "there is nothing yet to be hunted again";
	tap("btnLocked");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "Bring down first: Frost wolf");
	tap("btnNext");
	fightOut("HuntTroopSelectView");
	EXPECT_EQ(text("RewardView/labTitle"), "Frost wolf");
	EXPECT_TRUE(isFighting());
	leaveVictory();
	ASSERT_TRUE(waitFor("HuntHallView", 20));
	wait(1);
	EXPECT_FALSE(isFighting());
	EXPECT_EQ(text("labToday"), "Hunts left today: 3");
	EXPECT_EQ(coins(), 10);

	tap("btnQuick");
	closeReward();
	EXPECT_EQ(coins(), 40);
	EXPECT_FALSE(isShown("btnQuick"));
	EXPECT_TRUE(text("labToday").starts_with("New hunts in ")) << text("labToday");
	tap("btnAgain");
	wait(0.5);
	EXPECT_FALSE(isShown("HuntTroopSelectView"));

	EXPECT_TRUE(ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::HUNT_SHOP));
	wait(1);
	EXPECT_EQ(text("btnDrawMany"), "40");
	std::string shelf = text("nodeRing");
	tap("btnDrawMany");
	wait(0.5);
	tap("btnDraw");
	EXPECT_EQ(text("nodeRing"), shelf) << "only the light tells what was drawn";
	closeReward();
	EXPECT_EQ(coins(), 0);
	EXPECT_NE(text("nodeRing"), shelf);

	server().pass(86400);
	wait(1);
	EXPECT_EQ(ctrl<HuntCtrl>().getLeft(), 3);
}

TEST_F(HuntTest, HoweverAFightEndsItLeadsBackAndNewsComeAfterwards)
{
	enterLodge();
	server().add({.request = "battleBegin", .error = "HUNT_NONE_LEFT", .times = 1});
	begin();
	wait(2);
	EXPECT_TRUE(isShown("HuntTroopSelectView/btnChallenge"));
	EXPECT_FALSE(isFighting());

	tap("HuntTroopSelectView/btnChallenge");
	ASSERT_TRUE(player().waitForTurn());
	ZadaDShowTaskTip(TargetTipDef::TaskType::Achievement, 1, {.isComplete = true, .curProgress = 10});
	wait(3);
	EXPECT_FALSE(isShown("PromptTaskTip"));
	GameBattle::current()->startFleeBattle();
	returnToLodge();
	EXPECT_TRUE(waitFor("PromptTaskTip"));

	weaken(200000);
	begin();
	ASSERT_TRUE(player().waitForTurn());
	returnToLodge(); // beaten
	EXPECT_EQ(ctrl<HuntCtrl>().getNext()->stage, firstBeast);

	weaken(1);
	begin();
	ASSERT_TRUE(player().waitForTurn());
	server().pass(86400);
	server().dropAfter(0);
	wait(12); // the link heals, and the fight goes on
	playUntil("RewardView/btnNext");
	wait(2);
	leaveVictory();
	returnToLodge();
	EXPECT_TRUE(ctrl<HuntCtrl>().isBeaten(firstBeast));
	EXPECT_EQ(ctrl<HuntCtrl>().getLeft(), 3);

	begin();
	ASSERT_TRUE(player().waitForTurn());
	gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin());
	ASSERT_TRUE(waitFor("btnStart", 20));
	EXPECT_FALSE(isFighting());
	logIn();
}

TEST_F(HuntTest, ADrawWhoseAnswerIsLostCanBeSeen)
{
	logIn();
	EXPECT_EQ(server::obey(server(), "addResource {{type=60,id=10060,count=20}}"), "");
	EXPECT_TRUE(ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::HUNT_SHOP));
	wait(1);
	std::string shelf = text("nodeRing");
	server().add({.request = "huntDraw", .late = 60});
	tap("btnDraw");
	wait(2);
	EXPECT_EQ(coins(), 10);
	EXPECT_EQ(text("nodeRing"), shelf) << "he would know it before the light does";
	server().dropAfter(0);
	wait(12);
	closeReward(); // the link has healed, and he hears what he has drawn
	EXPECT_NE(text("nodeRing"), shelf);
	tap("btnDraw");
	closeReward();
	EXPECT_EQ(coins(), 0);
}

TEST_F(HuntTest, DevelopersNeedNotWaitForHuntsAndDraws)
{
	enterLodge();
	engine::localSettings().setItem("Game:huntAutoBattle-bool", true);
	begin();
	EXPECT_TRUE(waitFor("RewardView/btnNext", 90)) << "it fights by itself";
	wait(2);
	leaveVictory();
	returnToLodge();

	engine::localSettings().setItem("Game:huntFastSettlement-bool", true);
	tap("btnNext");
	wait(0.5);
	EXPECT_TRUE(ctrl<HuntCtrl>().isBeaten(firstBeast + 1));
	EXPECT_FALSE(isShown("HuntTroopSelectView"));

	engine::localSettings().setItem("Game:huntFastLottery-bool", true);
	EXPECT_TRUE(ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::HUNT_SHOP));
	wait(1);
	tap("btnDraw");
	EXPECT_TRUE(waitFor("GetItemViewNew", 0.5));
}

TEST_F(HuntTest, TheGuideLeadsToTheFirstBeast)
{
	logIn();
	ASSERT_TRUE(gGameGuide->startTriggerGuide(2041));
	Newcomer newcomer(actor());
	for (int step = 0; step < 8 && gGameGuide->hasGuide(); step++)
		newcomer.doAsTold(), wait(1);
	EXPECT_TRUE(isShown("HuntTroopSelectView"));
}
