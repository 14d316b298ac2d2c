/*
 * Plays the gem game by touch, from its start to the screen it leaves behind. begin() opens a
 * section, then waitForTurn() and move() take turns until the score is reached or the play is
 * over. The play can vanish between two steps, so playing() looks it up afresh, and its being null
 * is how the tests know that the game has ended.
 */
#include "app/game/TinyGame/TinyGemMatch.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/play/Actor.h"
#include "battle/BattleAssistant.h"
#include "engine/node/Touch.h"
#include "support/Game.h"

using namespace game;

namespace {

struct TinyGemMatchTest : test::Game {
	static Ref<TinyGemMatch> playing() { return gGamePlay->getPlay<TinyGemMatch>("TinyGemMatch"); }
	void begin(int sectionID)
	{
		gGamePlay->startTinyGame_TinyGemMatch(Value::table({{"sectionID", sectionID}}));
		ASSERT_TRUE(waitFor("TinyGemMatchView"));
		waitForTurn();
	}
	// Looks every 0.1 seconds, 200 times at most, so for about 20 seconds, until a round has begun
	// and the board is at rest. It also returns true when the score is reached or the time has run
	// out, which is why the loops ask isReached() themselves and mostly limit their moves.
	bool waitForTurn()
	{
		for (int i = 0; i < 200 && playing() && !playing()->isReached() &&
						(playing()->getCurrentGameplayRound() == 0 || playing()->gemBoard().isOperation);
			 i++)
			wait(0.1);
		return playing() && !playing()->getIsGameOver();
	}
	// Rows and columns count from 1 on a board of 7 by 5, and the half leads to a cell's middle:
	// column 4, row 3 gives 3.5/7 and 2.5/5, the centre of the board.
	engine::Point at(const Value &cell) // the board's middle is at 320,290
	{
		Ref<engine::Node> board = engine::director().scene().find("node_gems");
		Size size = board->getContentSize();
		return board->toWorld({size.width * (cell["col"].toReal() - 0.5) / 7, size.height * (cell["row"].toReal() - 0.5) / 5});
	}
	// Needs a running play, so waitForTurn() comes first. A best move with a target gem is a swap
	// and is dragged; one without is a tap on the gem itself.
	void move(int64_t scoreWorth = 20) // the best one, by touch; a negative worth leaves score gems alone
	{
		Value best = battle::BattleAssistant::bestMove(playing()->gemBoard().getAllGemList(), {}, [&](const battle::Gem &gem) {
			return gem.gemFactionType == battle::GemFactionTypeEnum::EXTRA ? scoreWorth : 2;
		});
		const Value &cells = best["opParam"];
		if (cells["targetGem"])
			actor().drag(at(cells["curGem"]), at(cells["targetGem"]), 0.1);
		else
			actor().tap(at(cells["curGem"]));
		wait(0.3);
	}
};

} // namespace

TEST_F(TinyGemMatchTest, ScoreGemsFlyUntilThereAreEnough)
{
	logIn();
	begin(101);
	EXPECT_TRUE(gGamePlay->getIsGameplayBattle());
	EXPECT_TRUE(isShown("limitTime"));
	EXPECT_FALSE(isShown("limitRound"));
	EXPECT_EQ(text("labScore"), "0/15");
	for (auto [row, col] : {std::pair{3, 1}, {3, 2}, {4, 3}}) // the first move is plain to see
		EXPECT_EQ(playing()->gemBoard().getGemByRC(row, col)->gemFactionType, battle::GemFactionTypeEnum::EXTRA);
	int moves = 0;
	for (; waitForTurn() && !playing()->isReached() && moves < 60; moves++)
		move();
	EXPECT_GT(moves, 2);
	wait(4);
	EXPECT_EQ(text("labScore"), "15/15");
	wait(10);
	EXPECT_FALSE(playing());
	EXPECT_TRUE(isShown("MainCityView"));
}

TEST_F(TinyGemMatchTest, MovesRunOutAndWhoFleesIsLedAway)
{
	logIn();
	begin(102);
	int rounds = playing()->getMaxGameplayRound();
	EXPECT_EQ(text("limitRound"), std::to_string(rounds));
	actor().drag(at(Value::table({{"row", 1}, {"col", 1}})), at(Value::table({{"row", 1}, {"col", 2}})),
				 0.1); // accepted or not, it is a move
	wait(0.5);
	waitForTurn();
	EXPECT_EQ(text("limitRound"), std::to_string(rounds - 1));
	// Worth -5, score gems are avoided, so that the rounds run out before the score is reached.
	while (waitForTurn() && !playing()->isReached())
		move(-5);
	wait(12);
	EXPECT_FALSE(playing());

	// With a jumpID, closing the game leads to another screen instead of back to the city.
	gGamePlay->startTinyGame_TinyGemMatch(Value::table({{"sectionID", 100}, {"jumpID", 21001}}));
	waitForTurn();
	tap("Button_close");
	wait(1);
	EXPECT_FALSE(playing());
	EXPECT_TRUE(isShown("MiniGameDogMainView"));
}

TEST_F(TinyGemMatchTest, ItEndsWithItsScreenWhoeverClosesThat)
{
	logIn();
	// The times also choose the branch: only 8.3 is above 8 and makes a move first. This variable
	// hides the fixture's at() within the loop, but not inside move().
	for (double at : {0.5, 8.0, 8.3}) { // while it comes, before a move, and while gems fall
		gGamePlay->startTinyGame_TinyGemMatch(Value::table({{"sectionID", 101}}));
		wait(at);
		if (at > 8)
			move();
		gUIMgr->closeAllExcept("MainCityView", at < 1);
		wait(5);
		EXPECT_FALSE(playing()) << at;
		EXPECT_TRUE(isShown("MainCityView")) << at;
	}
	gGamePlay->startTinyGame_TinySaveDog(Value::table({{"sectionID", 1}}));
	wait(5);
	gUIMgr->closeByName("TinySaveDogView");
	wait(5);
	EXPECT_FALSE(gGamePlay->getPlay("TinySaveDog"));
}

TEST_F(TinyGemMatchTest, AStoryLeadsThroughItToTheLineGame)
{
	logIn();
	tapSystem(82);
	ASSERT_TRUE(waitFor("btnFeed"));
	tap("btnFeed");
	for (int i = 0; i < 60 && !playing(); i++) {
		actor().tap({320, 300});
		wait(0.5);
	}
	ASSERT_TRUE(playing());
	for (int moves = 0; waitForTurn() && !playing()->isReached() && moves < 60; moves++)
		move();
	wait(14); // the last bones fly, and the game closes
	EXPECT_FALSE(playing());
	EXPECT_TRUE(isShown("MiniGameDogMainView"));
	EXPECT_EQ(soundAux->getPlayingSelectorInfo().labelName, "BGM0029"); // its music is back
	EXPECT_FALSE(gGameGuide->hasTriggerGuide());
}

TEST(TinyGemMatchSeedTest, TheTimesLastDigitsAreTurnedRound)
{
	// The last six digits, 123456, are read backwards. In the next case 100000 becomes 000001, so
	// the leading zeros fall away and 1 is left.
	EXPECT_EQ(TinyGemMatch::seedOf(1798123456), 654321);
	EXPECT_EQ(TinyGemMatch::seedOf(1798100000), 1);
}
