/*
 * Plays the ranked challenge from the dungeon hall to its rewards, and tests the scoring rules by
 * themselves at the end. The server's calendar is moved by hand: enterChallenge() begins a fresh
 * run with a chosen chapter and opens its view, and the tests then fight, lose, give up or let the
 * event close. Results are compared on the pages, in the client's controller and in the server's
 * records. The scoring test calls battle::ChallengeScore directly and needs no game.
 */
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChallengeCtrl.h"
#include "battle/ChallengeScore.h"
#include "server/ResourceEnum.h"
#include "support/EventPlayer.h"

using engine::Value;

namespace {

constexpr int event = 920100007;

// The ranked challenge as a player meets it.
struct ChallengeTest : test::Events {
	void enterChallenge(int chapterID)
	{
		enterDungeons();
		auto &calendar = server().world().calendar();
		// Finishing and starting gives a new run that is announced but not open yet. The chapter
		// has to be set in between, before nextStage() opens the run, or the one whose turn it is
		// would be played.
		calendar.finish(event);
		calendar.start(event);
		calendar.activity(event)->chapterID = chapterID; // they take turns
		calendar.nextStage(event);
		wait(1);
		tap("DungeonChallengeItem/btnActivity");
		hearStory(); // of its beginning
		ASSERT_TRUE(waitFor("ActivityChallengeView"));
		wait(1);
	}
};

} // namespace

TEST_F(ChallengeTest, AStageBringsPointsAPlaceAndItsReward)
{
	enterChallenge(914000001);
	tap("btnSection");
	ASSERT_TRUE(waitFor("ActivityChallengeSectionView"));
	wait(1);
	EXPECT_EQ(text("labMyScore"), "-");
	tap("ActivityChallengeSectionView/btnNext");
	fightOut("ActivityChapterTroopSelectView", "ActivityChallengeRewardResult");
	// Kept before the page is left, because the event's own page has to show the same number
	// later.
	std::string score = text("labTotalScore");
	EXPECT_TRUE(isShown("labIsNewHighScore"));
	EXPECT_GT(score.size(), 4u);
	tap("ActivityChallengeRewardResult/btnNext"); // to what it has brought
	wait(2);
	tap("ActivityChallengeRewardResult/btnRetry");
	ASSERT_TRUE(waitFor("ActivityChapterTroopSelectView", 20)) << "the same stage again";
	wait(2);
	game::gUIMgr->navigateBack();
	ASSERT_TRUE(waitFor("ActivityChallengeView"));
	wait(1);
	EXPECT_EQ(text("numMyData"), score + " points");
	tap("tabButton2/btnClick");
	wait(1);
	EXPECT_TRUE(isShown("nodeRank/bgItem")) << "others have fought here too";
	tap("tabButton3/btnClick");
	wait(1);
	EXPECT_TRUE(isShown("nodeReward/labClearance"));

	// the event closes: the stages go, the places are settled, and what they have brought is told once
	auto &calendar = server().world().calendar();
	calendar.nextStage(event);
	wait(1);
	EXPECT_FALSE(isShown("tabButton1"));
	// Counted between the two stages of the calendar, after the fighting has closed and before the
	// places are settled, so the gain below comes from the settlement.
	int64_t crystals = server().player("player")->count({.id = game::ResourceIDEnum::CRYSTAL});
	calendar.nextStage(event);
	wait(1);
	EXPECT_GT(server().player("player")->count({.id = game::ResourceIDEnum::CRYSTAL}), crystals);
	// Opened on purpose after the stages have gone, so that the end of the event finds a page it
	// has to close.
	game::gUIMgr->show("ActivityChallengeSectionView", Value::table({{"sectionID", 914010101}, {"chapterID", 914000001}}));
	wait(1);
	calendar.finish(event);
	wait(1);
	EXPECT_FALSE(isShown("ActivityChallengeSectionView")) << "its way on has gone";
	EXPECT_FALSE(isShown("ActivityChallengeView"));
	game::gUIMgr->navigateBack();
	ASSERT_TRUE(waitFor("ActivityChallengeRewardShowView")) << "the city tells it";
	wait(1);
	tapBeside();
	EXPECT_TRUE(game::ctrl<game::ActivityChallengeCtrl>().getResult().empty());
}

TEST_F(ChallengeTest, WhoGivesUpHasNoPointsAndNoPlace)
{
	enterChallenge(914000001);
	tap("btnSection");
	ASSERT_TRUE(waitFor("ActivityChallengeSectionView"));
	wait(1);
	tap("ActivityChallengeSectionView/btnNext");
	ASSERT_TRUE(waitFor("ActivityChapterTroopSelectView"));
	wait(1);
	tap("ActivityChapterTroopSelectView/btnChallenge");
	ASSERT_TRUE(waitFor("BattleView", 20));
	ASSERT_TRUE(player().waitForTurn());
	tap("BattleView/Button_close");
	wait(0.5);
	tap("StopBattleView/btnGiveUp");
	ASSERT_TRUE(waitFor("ActivityChallengeView", 20));
	wait(2);
	auto first = game::ctrl<game::ActivityChallengeCtrl>().getActivitySectionList(914000001, 1).front();
	EXPECT_EQ(first.challengeCount, 1);
	EXPECT_EQ(first.score, 0);
	// The scores are keyed by the player's uid as text, so the number is converted before the
	// lookup. No entry at all is expected, not one with 0 points.
	EXPECT_FALSE(server().world().state("challenge")["scores"]["1"][Value(std::to_string(server().player("player")->uid()))]);
}

TEST_F(ChallengeTest, ADefeatIsCountedButWinsNothing)
{
	enterChallenge(914000002);
	tap("btnSection");
	ASSERT_TRUE(waitFor("ActivityChallengeSectionView"));
	wait(1);
	tap("ActivityChallengeSectionView/btnNext");
	lose();
	ASSERT_TRUE(isShown("ActivityChallengeRewardView")) << "this one's results stand on one page";
	EXPECT_FALSE(isShown("nodeState/labTitle"));
	EXPECT_EQ(text("nodeScore2/labNum"), "-") << "a defeat brings nothing for its time";
	tap("ActivityChallengeRewardView/btnNext");
	ASSERT_TRUE(waitFor("ActivityChallengeView", 20));
	wait(2);
	auto first = game::ctrl<game::ActivityChallengeCtrl>().getActivitySectionList(914000002, 1).front();
	EXPECT_EQ(first.challengeCount, 1);
	EXPECT_EQ(first.passCount, 0);
}

TEST_F(ChallengeTest, WhoseRevivalIsRefusedSeesHisPointsToo)
{
	enterChallenge(914000002);
	tap("btnSection");
	ASSERT_TRUE(waitFor("ActivityChallengeSectionView"));
	wait(1);
	tap("ActivityChallengeSectionView/btnNext");
	weaken(200000);
	// Here the fight is awaited up to the offer of a revival, not to a result page; the weakening
	// before it brings the defeat about.
	fightOut("ActivityChapterTroopSelectView", "RewardView/btnRevive");
	server().add({.request = "battleRebirth", .error = "NOT_ENOUGH"});
	tap("RewardView/btnRevive");
	EXPECT_TRUE(waitFor("ActivityChallengeRewardView", 10));
	EXPECT_FALSE(isShown("RewardView"));
}

TEST_F(ChallengeTest, ALevelsLastVictoryBringsItsRewardOnce)
{
	constexpr int chapter = 914000002;
	enterChallenge(chapter);
	auto player = server().player("player");
	Value won = Value::list(), stages = game::gConfig->getServerTable("activity_challenge")[chapter]["levels"].at(1)["sections"];
	int last = int(stages.size());
	// The list counts from 1, so this marks every stage but the last: of three it would mark 1 and
	// 2, and the third is fought below.
	for (int i = 1; i < last; i++)
		won.push(Value::table({{"sectionID", stages.at(i)}, {"passCount", 1}}));
	Value state = player->state("challenge"); // shared: all but the last stage are won
	// The wins are stored together with the running event and its round, so that they count for
	// this run.
	state.set("activityID", event);
	state.set("round", server().world().calendar().activity(event)->round);
	state.set("sections", won);
	// Nothing is pushed after the record has been changed; the client meets the new state by
	// leaving and entering again.
	auto reopen = [this] {
		game::gUIMgr->navigateBack();
		wait(1);
		tap("DungeonChallengeItem/btnActivity");
		ASSERT_TRUE(waitFor("ActivityChallengeView"));
		wait(2);
	};
	reopen();
	EXPECT_FALSE(isShown("GetItemViewNew"));
	jumpToTeam(game::JumpDef::JumpID::ACTIVITY_CHALLENGE, chapter, stages.at(last).toInt());
	fightOut("ActivityChapterTroopSelectView", "ActivityChallengeRewardView");
	// Taken after the fight, so the 40 crystals below are the level's reward alone and not mixed
	// with what the battle gave.
	int64_t crystals = has(game::ResourceIDEnum::CRYSTAL);
	tap("ActivityChallengeRewardView/btnNext");
	ASSERT_TRUE(waitFor("GetItemViewNew", 20));
	EXPECT_EQ(has(game::ResourceIDEnum::CRYSTAL), crystals + 40);
	wait(2);
	tapBeside();
	ASSERT_TRUE(waitFor("gamePlotView")); // the story of its end
	// Let go before end(), so the test doesn't hold on to the player across the restart.
	player.reset();
	end(); // before he has heard it
	start();
	enterDungeons();
	tap("DungeonChallengeItem/btnActivity");
	hearStory();
	reopen();
	EXPECT_FALSE(isShown("GetItemViewNew"));
	EXPECT_EQ(has(game::ResourceIDEnum::CRYSTAL), crystals + 40);
}

TEST(ChallengeScoreTest, CountsWhatWasDone)
{
	using namespace battle::ChallengeScore;
	Stage stage{.baseScore = 1000, .baseTime = 60, .baseSpGemNum = 10, .baseSpGemHp = 0, .comboMaxNum = 12};
	struct Case {
		int kind;
		Deeds deeds;
		bool isLost;
		int64_t points;
		double percent;
	};
	// Ratios count in ten-thousandths: 8550 is 85.5 %, and of a base score of 1000 that makes 855.
	// Time works the other way round: 60 seconds against a base of 60 bring the full 2500, 120
	// bring 60 / 120 = 50 %, or 1250. A combo of 24 against a maximum of 12 stays at 100 %. A time
	// of 0 brings nothing instead of dividing by zero, and a revival takes points away.
	const Case cases[] = {{ENEMIES, {.enemyRatio = 8550}, false, 855, 85.5},
						  {TIME, {.time = 60}, false, 2500, 100},
						  {TIME, {.time = 120}, false, 1250, 50},
						  {TIME, {.time = 30}, true, 0, 0},
						  {COMBO, {.comboNum = 24}, false, 3000, 100},
						  {HEALTH, {.healthRatio = 5000}, false, 400, 50},
						  {SPECIAL_GEMS, {.specialNum = 10}, false, 1500, 100},
						  {SPECIAL_GEMS, {.specialNum = 0}, false, 0, 0},
						  {REVIVALS, {.reviveNum = 0}, false, 0, 100},
						  {REVIVALS, {.reviveNum = 1}, false, -665, 0},
						  {TIME, {}, false, 0, 0}};
	for (const Case &one : cases) {
		Part part = partOf(one.kind, one.deeds, stage, one.isLost);
		EXPECT_EQ(part.points, one.points) << one.kind;
		EXPECT_DOUBLE_EQ(part.percent, one.percent) << one.kind;
	}
	// Revivals alone would pull the sum below zero, as the -665 for a single one shows, but the
	// total stops at 0.
	EXPECT_EQ(total({.reviveNum = 3}, stage, true), 0);
}
