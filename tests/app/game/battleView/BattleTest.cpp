#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"
#include "support/BattlePlayer.h"

#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "battle/gem/GemBoard.h"
#include "server/battles.h"

using engine::Value;

namespace {

struct BattleScreenTest : test::Battle {
	int64_t gold() { return server().player("player")->resources().at(game::ResourceIDEnum::GOLD); }

	// A kind of battle as a feature would host it, in place of whoever does.
	struct Hosted {
		int kind;
		std::map<int, server::BattleKind> kinds = server::HostedBattles::all();
		std::map<int, game::BattleSettlement::Show> shows = game::BattleSettlement::all();
		Value outcome;
		Hosted(server::BattleKind own) : kind(own.battleType)
		{
			server::HostedBattles::all()[kind] = own;
			game::BattleSettlement::all()[kind] = [this](const Value &told) {
				outcome = told;
				return game::Tab();
			};
		}
		~Hosted() { server::HostedBattles::all() = kinds, game::BattleSettlement::all() = shows; }
	};
	void start(const Value &battleData)
	{
		Value data = battleData.clone();
		data.set("party", game::ctrl<game::HeroPartyCtrl>().getParty());
		game::gBattleMgr->StartPVEBattle(data);
	}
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
			if (gem->gemFactionType == gem2->gemFactionType ||
				rules.exchangeGem(rules.getGemByRC(row, col), rules.getGemByRC(row, col + 1)))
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
	auto usual = game::BattleSettlement::all();
	game::BattleSettlement::all()[kind] = [&](const Value &told) {
		outcome = told;
		return game::Tab();
	};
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
	game::BattleSettlement::all() = usual;
}

TEST_F(BattleScreenTest, AFeatureHostsARaidBossWithItsOwnLimitsAndBooksTheDamage)
{
	int begun = 0;
	Hosted raid({.battleType = game::BattleTypeEnum::ALLIANCE_BOSS,
				 .mayBegin = [](server::Player &, const Value &asked) { return asked["bossID"] == 7 ? "" : "WRONG_PARAMETER"; },
				 .begin =
					 [&](server::Player &, const Value &) {
						 begun++;
						 return Value::table(
							 {{"sectionID", 902010005}, {"strength", 100}, {"leftHp", Value::list({40})}, {"timeLimit", 900}});
					 },
				 .end =
					 [](server::Player &, const Value &battle, const Value &btResult) {
						 Value info =
							 Value::table({{"currDamage", btResult["totalDamage"]}, {"leftHp", battle["begin"]["leftHp"].at(1)}});
						 return Value::table({{"allianceBossInfo", info}});
					 }});
	logIn();
	start(Value::table({{"battleType", raid.kind}, {"bossID", 8}}));
	wait(1);
	EXPECT_FALSE(isShown("BattleView"));
	for (bool isBrokenOff : {true, false}) { // once more, for nothing
		start(Value::table({{"battleType", raid.kind}, {"bossID", 7}}));
		ASSERT_TRUE(waitFor("BattleView"));
		if (isBrokenOff)
			game::gGamePlay->stopBattle();
		wait(1);
	}
	EXPECT_EQ(begun, 1);
	EXPECT_EQ(game::gBattleMgr->getTimeLimit(), 900);
	EXPECT_EQ(game::gBattleMgr->bdb_getGameBattleUnit("defender", 3, 1)["hero"]["healthCurrent"], 40);
	player().playOn();
	for (int i = 0; i < 100 && !raid.outcome; i++)
		wait(0.2);
	EXPECT_TRUE(raid.outcome["isWin"].toBool());
	Value told = raid.outcome["info"]["allianceBossInfo"];
	EXPECT_EQ(told["currDamage"], raid.outcome["report"]["totalDamage"]);
	EXPECT_EQ(told["leftHp"], 40);
}

TEST_F(BattleScreenTest, ATitanLosesItsHealthInSegmentsAndTheDamageIsTold)
{
	Hosted event(
		{.battleType = game::BattleTypeEnum::MYTH_BOSS,
		 .mayBegin = [](server::Player &, const Value &) { return ""; },
		 .begin = [](server::Player &, const Value &) { return Value::table({{"sectionID", 902010001}, {"roundLimit", 6}}); },
		 .end =
			 [](server::Player &, const Value &, const Value &btResult) {
				 return Value::table({{"mythBossInfo", Value::table({{"currDamage", btResult["totalDamage"]}})}});
			 }});
	logIn();
	changeRows("monster_state", [](Value monster) {
		monster.set("monsterType", 6);
		monster.set("segments", 20);
		monster.set("undead", 1);
	});
	start(Value::table({{"battleType", event.kind}, {"titanID", 1}, {"hard", 2}}));
	ASSERT_TRUE(waitFor("BattleView"));
	ASSERT_TRUE(player().waitForTurn());
	EXPECT_TRUE(isShown("nodeCumulativeDamage"));
	EXPECT_EQ(text("labelBossSegments"), "x20");
	player().playRound();
	ASSERT_TRUE(player().waitForTurn());
	EXPECT_NE(text("labelBossSegments"), "x20");
	EXPECT_NE(text("labCumulativeDamage"), "0");
	player().playOn();
	for (int i = 0; i < 100 && !event.outcome; i++)
		wait(0.2);
	EXPECT_EQ(event.outcome["resultTag"], game::BattleResultEnum::ROUND_LIMIT);
	EXPECT_EQ(event.outcome["info"]["mythBossInfo"]["currDamage"], event.outcome["report"]["totalDamage"]);
}
