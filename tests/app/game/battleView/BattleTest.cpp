#include "support/BattlePlayer.h"

#include "app/game/battleView/BattleSettlement.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "battle/gem/GemBoard.h"
#include "server/ServerEnum.h"

using engine::Value;

namespace {

struct BattleScreenTest : test::Battle {
	int64_t gold() { return server().player("player")->resources().at(game::ResourceIDEnum::GOLD); }
	int section() { return game::ctrl<game::ChapterBattleCtrl>().getCurPrgSection(901000001); }
};

} // namespace

TEST_F(BattleScreenTest, AStageIsFoughtByTouchesAndWon)
{
	begin();
	int64_t before = gold();
	int stage = section();
	EXPECT_EQ(text("txtWaveCount"), "Wave 1/3");
	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnNext", 20));
	EXPECT_EQ(text("RewardView/labTitle"), "1 - 4   The Home Meadows");
	EXPECT_GT(gold(), before);
	wait(1);
	tap("RewardView/btnNext");
	wait(1);
	EXPECT_FALSE(isShown("BattleView"));
	EXPECT_TRUE(isShown("ChapterMapView"));
	EXPECT_EQ(section(), stage + 1);
}

TEST_F(BattleScreenTest, WhoGivesUpIsBackOnTheMapWithNothing)
{
	begin();
	int64_t before = gold();
	int stage = section();
	player().move(); // in the middle of whatever goes on
	wait(0.5);
	tap("Button_close");
	wait(0.5);
	tap("btnContinue");
	wait(0.5);
	EXPECT_TRUE(isShown("BattleView"));
	tap("Button_close");
	wait(0.5);
	tap("btnGiveUp");
	wait(3);
	EXPECT_FALSE(isShown("BattleView"));
	EXPECT_TRUE(isShown("ChapterMapView"));
	EXPECT_EQ(gold(), before);
	EXPECT_EQ(section(), stage);

	fight(); // and may try again
}

TEST_F(BattleScreenTest, AMoveThatMatchesNothingSwingsBack)
{
	begin();
	auto &board = gems().gemBoard;
	for (int row = 1; row <= 5; row++)
		for (int col = 1; col < 7; col++) {
			auto gem = board.getGemByRC(row, col), gem2 = board.getGemByRC(row, col + 1);
			Value before = board.getAllGemList();
			battle::GemBoard rules;
			rules.initBoardData(before);
			if (gem->gemFactionType == gem2->gemFactionType || rules.exchangeGem(rules.getGemByRC(row, col), rules.getGemByRC(row, col + 1)))
				continue;
			engine::Point place = view().gemBoardView->getGemNodeByGemId(gem->gemId)->node.getPosition();
			actor().drag(view().gemBoardView->convRL2PosWP(row, col), view().gemBoardView->convRL2PosWP(row, col + 1), 0.1);
			EXPECT_FALSE(player().isMyTurn());
			ASSERT_TRUE(player().waitForTurn(3));
			EXPECT_EQ(board.getAllGemList(), before);
			EXPECT_EQ(view().gemBoardView->getGemNodeByGemId(gem->gemId)->node.getPosition(), place);
			EXPECT_EQ(view().roundNumber, 1);
			return;
		}
}

TEST_F(BattleScreenTest, TwoTeamsFightAndTheirFeatureGetsTheReport)
{
	constexpr int kind = game::BattleTypeEnum::COMPETITION;
	logIn();
	Value outcome;
	game::BattleSettlement settlement{kind, [&](const Value &told) {
										  outcome = told;
										  return game::Tab();
									  }};
	Value rival = Value::table({{"posID", 1}, {"heroID", 200100001}, {"level", 1}, {"quality", 1}, {"skillLv", 1}});
	Value begin = Value::table({{"randSeed", 5}, {"defender", Value::table({{"heroInfos", Value::list({rival})}})}});
	game::gBattleMgr->StartPVEBattle(
		Value::table({{"battleType", kind}, {"party", game::ctrl<game::HeroPartyCtrl>().getParty()}, {"begin", begin}}));
	ASSERT_TRUE(waitFor("BattleView"));
	player().playOn();
	for (int i = 0; i < 100 && !outcome; i++)
		wait(0.2);
	EXPECT_TRUE(outcome["isWin"].toBool());
	EXPECT_GT(outcome["report"]["totalDamage"].toWhole(), 0);
	wait(2);
	EXPECT_FALSE(isShown("BattleView"));
	game::BattleSettlement::all().erase(kind);
}
