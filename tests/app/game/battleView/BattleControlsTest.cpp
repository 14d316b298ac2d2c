/*
 * Runs battles against a simulated server and checks what surrounds the board: auto battle, pause,
 * speed, limits, revivals, things to use and the screens at the end. Tests that change the rules
 * edit table rows before they enter a battle; inside it they tap, or set values directly to reach
 * a situation fast. In player().set the first argument picks the side, true for the enemies and
 * false for the heroes. Results are read from the views, the battle manager and the server's
 * purse, since the picture can lag behind the rules.
 */
#include "server/ResourceEnum.h"
#include "support/BattlePlayer.h"

#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleItems.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "engine/files/StoredText.h"

using engine::Value;

namespace {

// What stands around a battle: auto battle, limits, things to use, and the screens after it.
struct BattleControlsTest : test::Battle {
	int64_t has(int64_t thing, int type = 1) { return server().player("player")->count({.type = type, .id = thing}); }
	// Moves on when the stage is won, so comparing it before and after a battle tells a victory
	// from a defeat.
	int section() { return game::ctrl<game::ChapterBattleCtrl>().getCurPrgSection(901000001); }
	size_t heroesAlive() { return view().getLivingUnits(game::BattleDef::BattleSide::ATTACKER).size(); }
	bool canRevive() { return dynamic_cast<engine::Button &>(*actor().find("RewardView/btnRevive")).isEnabled(); }
	// Called before the battle begins, so that it starts with the new limit. The row comes in by
	// value, yet set reaches the table, because a Value is a handle and not a copy.
	void limit(const char *kind, int number)
	{
		changeRows("battle_section", [=](Value stage) { stage.set(kind, number); });
	}
};

} // namespace

TEST_F(BattleControlsTest, ABattlePlaysItselfToVictory)
{
	begin();
	int stage = section();
	int64_t gold = has(game::ResourceIDEnum::GOLD);
	tap("btnSpeedUpBattle");
	tap("btnAutoBattle");
	wait(0.1);
	EXPECT_FALSE(player().isMyTurn());
	ASSERT_TRUE(waitFor("RewardView/btnNext", 300));
	wait(4);
	EXPECT_FALSE(isShown("btnAutoBattle")); // a still picture of the battle lies below
	EXPECT_TRUE(isShown("BattleViewReplacementView/CaptureScreen_Battle_GameOver"));
	EXPECT_EQ(text("nodeCoin/numAdd"), "+2,800");
	EXPECT_EQ(has(game::ResourceIDEnum::GOLD), gold + 2800);
	tap("RewardView/btnNext");
	wait(3);
	EXPECT_FALSE(isShown("BattleView"));
	EXPECT_FALSE(isShown("RewardView"));
	EXPECT_EQ(section(), stage + 1);

	enter(); // the next one goes on like that
	EXPECT_TRUE(waitFor("RewardView/btnNext", 300));
}

TEST_F(BattleControlsTest, ABattleThatPlaysItselfWaitsWhileItIsPaused)
{
	begin(15000);
	// Units and clock in one text, so two equal texts mean that no blow has fallen and no time has
	// run.
	auto state = [] {
		return engine::storedText(game::gBattleMgr->getBattleDatabase()["units"]) + " after " +
			   std::to_string(game::gBattleMgr->getGameplayDuration_Real());
	};
	auto pause = [&] {
		tap("BattleView/Button_close");
		wait(20); // the move that runs ends
	};
	tap("btnAutoBattle");
	wait(1);
	pause();
	std::string before = state();
	wait(15);
	EXPECT_EQ(state(), before);
	for (int second = 0; second < 1000 && !isShown("CommonSysMsgBox"); second++) { // he is asked whether he is still there
		client->settle();
		client->frame(1);
	}
	// Answering the question is not the same as going on: the battle stays paused until
	// btnContinue.
	tap("CommonSysMsgBox/btnDefine");
	wait(5);
	EXPECT_EQ(state(), before);
	tap("btnContinue");
	wait(5);
	EXPECT_NE(state(), before);
	pause();
	tap("btnGiveUp");
	EXPECT_TRUE(waitFor("ChapterMapView"));
}

// The first offer costs 20 and is taken, the second costs 50 and is declined. At the end the purse
// must be down by 20, not 70, and the stage remains unwon.
TEST_F(BattleControlsTest, FallenHeroesAreRevivedOnceAndThenGivenUp)
{
	begin(80000);
	int stage = section();
	int64_t crystals = has(game::ResourceIDEnum::CRYSTAL);
	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnRevive", 20));
	wait(1);
	EXPECT_EQ(heroesAlive(), 0u);
	EXPECT_EQ(text("btnRevive/labPrice"), "20");
	EXPECT_EQ(text("RewardView/labLeft"), "Revivals left: 3");
	tap("RewardView/btnRevive");
	ASSERT_TRUE(player().waitForTurn());
	EXPECT_FALSE(isShown("RewardView"));
	EXPECT_EQ(heroesAlive(), 5u);
	EXPECT_EQ(has(game::ResourceIDEnum::CRYSTAL), crystals - 20);

	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnRetry", 20));
	wait(1);
	EXPECT_EQ(text("btnRevive/labPrice"), "50");
	tap("RewardView/btnRetry");
	wait(5);
	EXPECT_FALSE(isShown("BattleView"));
	EXPECT_FALSE(isShown("RewardView"));
	EXPECT_TRUE(isShown("ChapterMapView"));
	EXPECT_EQ(section(), stage);
	EXPECT_EQ(has(game::ResourceIDEnum::CRYSTAL), crystals - 20);
}

TEST_F(BattleControlsTest, WhoIsOfferedARevivalKnowsWhatTheBattleHasLeft)
{
	limit("timeLimit", 600);
	limit("roundLimit", 90);
	begin(1000000);
	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnRevive", 20));
	wait(1);
	std::string left = text("RewardView/labLeft");
	EXPECT_EQ(left.find("Revivals left: 3   Rounds left: "), 0u) << left;
	EXPECT_NE(left.find("Time left: "), std::string::npos) << left;
	EXPECT_TRUE(canRevive());
	// The clock runs on during the offer. Part of the 600 s is already used, so after 600 more
	// none is left and the button must be shut.
	wait(600);
	EXPECT_FALSE(canRevive()) << "nothing is left to fight on for";
}

TEST_F(BattleControlsTest, WhoPaysForARevivalLosesNoTimeToASlowLink)
{
	limit("timeLimit", 600);
	begin(80000);
	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnRevive", 20));
	wait(1);
	double before = game::gBattleMgr->getGameplayDuration_Real();
	// The answer to the payment comes 20 s late, and the battle's clock may not charge for that:
	// some time passes as play resumes, but less than 5 s.
	server().add({.request = "battleRebirth", .late = 20});
	tap("RewardView/btnRevive");
	ASSERT_TRUE(player().waitForTurn());
	double lost = game::gBattleMgr->getGameplayDuration_Real() - before;
	EXPECT_GT(lost, 0) << "it goes on";
	EXPECT_LT(lost, 5);
}

TEST_F(BattleControlsTest, WhoFallsInTheLastRoundIsNotAskedToPay)
{
	// With one round in all, revived heroes would have none left to fight in, so the end screen
	// comes without an offer.
	limit("roundLimit", 1);
	begin(15000);
	player().set(false, "healthCurrent", 0);
	ASSERT_TRUE(waitFor("RewardView/btnNext", 20));
	EXPECT_FALSE(isShown("btnRevive"));
}

// Five heroes are told to cast in quick succession, and the enemy falls to the second. The three
// casts behind it must be dropped with their mana kept, hence 5 - 2 = 3 full heroes in the next
// wave.
TEST_F(BattleControlsTest, CastsThatWaitEndWithTheirWave)
{
	logIn();
	ASSERT_TRUE(player().begin(902010005)); // one enemy comes first
	ASSERT_TRUE(player().waitForTurn());
	// Enough health that the first cast does not fell the enemy, and enough mana that all five
	// heroes can cast.
	player().set(true, "healthMax", 900'000);
	player().set(true, "healthCurrent", 900'000);
	player().set(false, "manaCurrent", 1'000'000);
	wait(0.5);
	for (auto &hero : view().heroView->getUnitsList()) {
		actor().tap(hero->node.toWorld({0, 80}));
		wait(0.05);
		if (hero->index == 2)
			player().set(true, "healthCurrent", 1); // he fells it
	}
	for (int i = 0; i < 100 && view().battleCount < 2; i++)
		wait(0.2);
	ASSERT_TRUE(player().waitForTurn());
	wait(2);
	int ready = 0;
	for (auto &hero : view().heroView->getUnitsList())
		ready += hero->isMPFull;
	EXPECT_EQ(ready, 3);
	EXPECT_TRUE(player().cast()) << "and may be tapped again";
}

// A thing is spent on a fitting target alone: with everybody well, healing marks no one, and a tap
// on the wrong side closes the choice with nothing used. Used rightly, it costs one piece but not
// the turn.
TEST_F(BattleControlsTest, AThingIsUsedOnWhomItIsFor)
{
	begin(15000);
	constexpr int frostStone = 222010013;
	auto enemy = view().enemyView->getLivingUnits().front();
	int64_t health = enemy->getAttr_healthCurrent(), stones = has(frostStone, game::ResourceTypeEnum::ITEM);
	dynamic_cast<engine::Button &>(*view().items->getHealingButton()).simulateClick();
	wait(0.5);
	EXPECT_FALSE(isShown("useItemMarks/btnTarget")); // all are well
	EXPECT_FALSE(isShown("useBlack"));
	tap("useItemBack");
	tap("battleItemContainer/itemBtn"); // the last one
	wait(0.5);
	EXPECT_EQ(text("txtUseName"), "Frost Stone");
	tap("useItemMarks/btnOther"); // it is for enemies
	EXPECT_EQ(text("PromptStationTip"), "It would do nothing there.");
	EXPECT_FALSE(isShown("btnUse"));
	tap("battleItemContainer/itemBtn");
	wait(0.5);
	tap("useItemMarks/btnTarget");
	wait(2);
	EXPECT_FALSE(isShown("btnUse"));
	EXPECT_LT(enemy->getAttr_healthCurrent(), health);
	EXPECT_EQ(has(frostStone, game::ResourceTypeEnum::ITEM), stones - 1);
	EXPECT_TRUE(player().isMyTurn());

	tap("btnAutoBattle"); // whoever lets it play by itself may help
	// In a battle that plays itself the right moment is not known beforehand, so the tap is
	// repeated for up to 50 * 0.2 = 10 s.
	for (int i = 0; i < 50 && !isShown("btnUse"); i++) {
		tap("battleItemContainer/itemBtn");
		wait(0.2);
	}
	EXPECT_TRUE(isShown("btnUse"));
}

TEST_F(BattleControlsTest, WhoTapsOnOneWhomAThingDoesNotHelpReadsWhy)
{
	constexpr int draught = 222010007, emberStone = 222010034;
	server().player("player")->give({{.type = game::ResourceTypeEnum::ITEM, .id = emberStone, .count = 1}});
	logIn();
	ASSERT_TRUE(player().begin(902050001)); // two enemies come first
	ASSERT_TRUE(player().waitForTurn());
	// Hurt heroes give the draught something to heal, so that unCure is the ground for the refusal
	// and not full health.
	player().set(false, "healthCurrent", 1);
	player().set(false, "unCure", 1);
	// player().set takes a side but no index, so the one enemy that taunts is reached by an
	// operation. His taunt is what protects the first enemy from the ember stone.
	game::GameBattle::current()->sendOperation(
		battle::OpType::GM_PROP_CHANGE,
		Value::table({{"battleSide", "defender"}, {"index", 2}, {"attrKey", "tauntStatus"}, {"attrValue", 1}}));
	wait(1);
	auto tell = [&](int thing, game::BattleChar &unit) {
		actor().tap(view().items->getItemButtonByID(thing)->toWorld({40, 40}));
		wait(0.5);
		actor().tap(unit.node.toWorld({0, 50}));
		return text("PromptStationTip");
	};
	EXPECT_EQ(tell(draught, *view().heroView->getHero(1)), "Cannot be healed.");
	wait(5);
	EXPECT_EQ(tell(emberStone, *view().enemyView->getHero(1)), "Protected");
}

// The rules are ahead of the pictures: in the enemies' turn nothing is seen of it for seconds, and people tap again.
TEST_F(BattleControlsTest, WhoTapsAgainBeforeAThingIsSeenUsesNoSecondOne)
{
	constexpr int scroll = 222010008;
	begin(15000);
	// The enemies have to outlive up to 20 moves, or it might not become their turn.
	player().set(true, "healthMax", 900'000);
	player().set(true, "healthCurrent", 900'000);
	wait(0.5);
	auto scrolls = [&] { return has(scroll, game::ResourceTypeEnum::ITEM); };
	// Tells whether the game asked for a target. The hero is tapped only in that case, so a
	// refused try can't turn into a tap on him for some other end.
	auto use = [&] { // on the second hero
		actor().tap(view().items->getItemButtonByID(scroll)->toWorld({40, 40}));
		wait(0.3);
		bool isAsked = isShown("btnUse");
		if (isAsked)
			actor().tap(view().heroView->getHero(2)->node.toWorld({0, 80}));
		return isAsked;
	};
	int64_t before = scrolls();
	for (int i = 0; i < 20 && player().isMyTurn(); i++) { // until they strike
		player().move();
		for (int frame = 0; frame < 100 && !isShown("boardMask"); frame++)
			wait(0.05);
	}
	ASSERT_TRUE(use());
	wait(0.1);
	EXPECT_TRUE(isShown("battleItemContainer/onItsWay"));
	EXPECT_EQ(scrolls(), before - 1);
	EXPECT_FALSE(use()) << "it waits until the first one has been seen";
	// Six more tries, over a second apart, reach past the moment when the first scroll is seen. By
	// the end the hero is full, and still no second scroll may be gone.
	for (int i = 0; i < 6; i++, wait(1))
		use();
	EXPECT_EQ(scrolls(), before - 1);
	EXPECT_FALSE(isShown("battleItemContainer/onItsWay"));
	EXPECT_TRUE(view().heroView->getHero(2)->isMPFull);
}

TEST_F(BattleControlsTest, AChosenEnemyIsLetGoAgain)
{
	begin(15000);
	EXPECT_FALSE(isShown("btnCancelSelect"));
	tap("battleEnemyContainer/btnSelect");
	wait(0.1);
	EXPECT_TRUE(view().casting->getSelectedEnemyIDInfo());
	tap("btnCancelSelect");
	wait(0.1);
	EXPECT_FALSE(view().casting->getSelectedEnemyIDInfo());
	EXPECT_FALSE(isShown("btnCancelSelect"));
}

TEST_F(BattleControlsTest, WhileTheEnemiesStrikeTheWholeBoardIsClosedInWideWindowsToo)
{
	begin();
	view().controls->enableInputBlockGemBoard();
	auto board = view().child("node_gems"), block = view().child("inputBlockGemBoard");
	engine::Size size = board->getContentSize();
	for (engine::Size window : {engine::Size{640, 1136}, {1400, 900}}) {
		engine::director().setScreen(window);
		// The corners are turned into world points after each change of window, since the board's
		// place moves with the layout. Two opposite corners, one unit inside, show that the block
		// spans the whole rectangle.
		for (engine::Point corner : {engine::Point{1, 1}, {size.width - 1, size.height - 1}})
			EXPECT_TRUE(block->hits(board->toWorld(corner))) << window.width;
	}
}

TEST_F(BattleControlsTest, WhoHesitatesIsShownAMoveAndLosesWhenTheTimeHasRunOut)
{
	limit("timeLimit", 20);
	begin();
	auto pulsing = [this] {
		int count = 0;
		for (auto &gem : gems().gemBoard.getAllGems())
			count += view().gemBoardView->getGemNodeByGemId(gem->gemId)->nodeContainer->getScale() > 1.01;
		return count;
	};
	wait(5);
	EXPECT_EQ(pulsing(), 0);
	// About 20 - 5 = 15 s are left, so the clock reads 00:1 and one more digit, which is left
	// open.
	EXPECT_EQ(text("limitTime").substr(0, 4), "00:1");
	// The hint is due between 5 and 5 + 1.2 = 6.2 s of doing nothing: no gem pulses before, at
	// least one does after.
	wait(1.2);
	EXPECT_GT(pulsing(), 0);
	ASSERT_TRUE(waitFor("RewardView/btnNext", 30));
	EXPECT_TRUE(isShown("wordDefeat"));
}

TEST_F(BattleControlsTest, AfterItsLastRoundABattleIsLost)
{
	limit("roundLimit", 2); // one of the player's, one of the enemies'
	begin(15000);
	EXPECT_EQ(text("limitRound"), "2");
	tap("btnLimit");
	wait(0.5);
	EXPECT_EQ(text("BattleRuleInfoView/labText"),
			  "Your move and the enemies' answer count one round each. When none are left, the battle is lost.");
	tapBeside();
	// Plays the move and the enemies' answer, 2 - 1 - 1 = 0, so the defeat has to follow without
	// another move.
	player().playRound();
	ASSERT_TRUE(waitFor("RewardView/btnNext", 40));
	EXPECT_TRUE(isShown("wordDefeat"));
}

TEST_F(BattleControlsTest, SomeBattlesRunThriceAsFastOrAreFoughtByHand)
{
	auto rows = [this](const char *column, const Value &value) {
		changeRows("battle_config", [=](Value row) { row.set(column, value); });
	};
	// The first number belongs to double speed, the second to triple. 99 is out of reach and 1 is
	// not, so the button must step from 1 to 3 and back to 1, passing over 2.
	rows("speedUpLevels", Value::list({99, 1})); // twice as fast isn't open
	begin();
	for (int speed : {3, 1}) {
		tap("btnSpeedUpBattle");
		EXPECT_EQ(game::gBattleMgr->getSpeedStatus(), speed);
		EXPECT_EQ(view().gemBoardView->effects.shine < 255, speed > 1) << "or the picture would flash";
		double before = game::gBattleMgr->getGameplayDuration_Mock();
		wait(3);
		EXPECT_NEAR(game::gBattleMgr->getGameplayDuration_Mock() - before, 3, 0.1) << "he thinks as long at any speed";
	}
	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnNext", 20));
	wait(4);
	tap("RewardView/btnNext");
	wait(3);

	// Set between two battles; the next one entered must come without either button.
	for (const char *ban : {"isAutoBattleBan", "isSpeedUpBan"})
		rows(ban, 1);
	enter();
	EXPECT_FALSE(isShown("btnAutoBattle"));
	EXPECT_FALSE(isShown("btnSpeedUpBattle"));
}
