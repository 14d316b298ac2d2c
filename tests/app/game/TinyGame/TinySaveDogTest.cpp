/*
 * Plays the puppy-saving mini game from the city to its result pages, with taps and a simulated
 * finger, against a test server that can refuse, delay or lose an answer. Four tests go the same
 * way: log in, openStages(), begin(), then draw(), with the game running on during the waits.
 * Results are read from the screen, from the running game through playing() and from
 * MiniGameDogCtrl, which knows the scores. The last test starts no game: it pushes progress to the
 * client and looks at the campaign map.
 */
#include "app/game/TinyGame/TinySaveDog.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MiniGameDogCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Random.h"
#include "engine/node/Touch.h"
#include "engine/physics/PhysicsWorld.h"
#include "support/Game.h"

using namespace game;

namespace {

struct TinySaveDogTest : test::Game {
	static Ref<TinySaveDog> playing() { return gGamePlay->getPlay<TinySaveDog>("TinySaveDog"); }
	void openStages() // through the city
	{
		tapSystem(82);
		ASSERT_TRUE(waitFor("MiniGameDogMainView"));
		wait(0.5);
	}
	void begin() // the first stage
	{
		// Seeded before the stage opens, so that what it draws from this generator is the same in
		// every run.
		engine::seedRandom(7);
		tap("btnStage");
		ASSERT_TRUE(waitFor("TinySaveDogView"));
		wait(3);
	}
	void draw(const std::vector<engine::Point> &way) // from the middle of the screen
	{
		auto touch = [](engine::TouchPhase phase, engine::Point at) {
			engine::director().touches().touch(0, phase, at + engine::director().screen().centre());
		};
		touch(engine::TouchPhase::began, way[0]);
		// A piece takes twelve steps of a sixtieth of a second, 0.2 seconds together; the wait
		// lets the game see the finger on its way and not just at the corners.
		for (size_t piece = 1; piece < way.size(); piece++)
			for (int i = 1; i <= 12; i++) {
				touch(engine::TouchPhase::moved, way[piece - 1] + (way[piece] - way[piece - 1]) * (i / 12.0));
				wait(1.0 / 60);
			}
		touch(engine::TouchPhase::ended, way.back());
	}
	const std::vector<engine::Point> lid{{-232, -183}, {-173, -215}, {10, -186}, {237, -174}};
};

} // namespace

TEST_F(TinySaveDogTest, ALineSavesThePuppyAndTheNextStageOpens)
{
	logIn();
	openStages();
	auto found = engine::physicsWorld().getSettings();
	begin();
	EXPECT_FALSE(isShown("nodeGuideDrawLine"));
	// begin() has waited 3 seconds already, so the hint has to come between about the third and
	// the sixth second.
	wait(3);
	EXPECT_TRUE(isShown("nodeGuideDrawLine")); // who hesitates is shown
	draw(lid);
	EXPECT_FALSE(isShown("nodeGuideDrawLine"));
	EXPECT_TRUE(isShown("nodeLastTime"));
	wait(0.5);
	EXPECT_EQ(text("labelLastTime"), "10");
	ASSERT_TRUE(waitFor("MiniGameDogWinView", 15));
	wait(1);
	int score = ctrl<MiniGameDogCtrl>().getScore(1);
	EXPECT_GT(score, 100);
	EXPECT_EQ(text("placeScore/labScore"), ZadaDGetThousandsDivideStr(score));
	EXPECT_FALSE(isShown("labAgain")); // there was a reward

	tap("btnNext");
	wait(4);
	ASSERT_TRUE(playing());
	EXPECT_EQ(playing()->sectionID(), 2);
	draw({{0, 250}, {0, 240}}); // no shelter
	ASSERT_TRUE(waitFor("MiniGameDogLoseView", 10));
	wait(2);
	EXPECT_EQ(soundAux->getMusicPlayingCount("sound_minigame_girlCry"), 0); // the wasps go on behind it, in silence
	tap("btnRetry");
	wait(0.5);
	EXPECT_TRUE(playing()->checkBeginDrawLine());
	tap("TinySaveDogView/btnBack");
	wait(1);
	EXPECT_FALSE(playing());
	EXPECT_TRUE(isShown("MiniGameDogMainView"));
	EXPECT_EQ(engine::physicsWorld().getSettings().gravity, found.gravity);
	EXPECT_TRUE(engine::physicsWorld().getSettings().autoStep);
}

TEST_F(TinySaveDogTest, WhatGoesWrongEndsInAChoice)
{
	logIn();
	openStages();
	server().add({.request = "miniGameDogPass", .error = "NOT_ENOUGH"});
	begin();
	draw(lid);
	ASSERT_TRUE(waitFor("MiniGameDogWinView", 15));
	wait(1);
	EXPECT_TRUE(isShown("labNotKept")); // refused: nothing is promised
	EXPECT_EQ(ctrl<MiniGameDogCtrl>().getScore(1), 0);
	tap("btnRetry");
	wait(1);

	draw(lid);
	wait(5);
	tap("btnReset"); // in the middle of the attack
	wait(1);
	EXPECT_FALSE(playing()->getIsGamePlayStarted());
	// Longer than the countdown of about ten seconds, so one left over from the attempt that was
	// reset would have shown itself.
	wait(13);
	EXPECT_FALSE(isShown("nodeLastTime")); // nobody comes before there is a line

	server().add({.request = "miniGameDogPass", .isLost = true});
	draw(lid);
	ASSERT_TRUE(waitFor("MiniGameDogWinView", 20));
	EXPECT_TRUE(waitFor("labNotKept", 60)); // no answer is one, too
	tap("MiniGameDogWinView/btnBack");
	wait(1);
	EXPECT_FALSE(playing());
}

TEST_F(TinySaveDogTest, ALateAnswerBelongsToItsOwnAttempt)
{
	logIn();
	openStages();
	begin();
	// 16 seconds leave time to retry, draw and win again, as an attack lasts about ten. So the
	// first attempt's answer arrives while the second one's win page is open.
	server().add({.request = "miniGameDogPass", .late = 16});
	draw(lid);
	ASSERT_TRUE(waitFor("MiniGameDogWinView", 15));
	tap("btnRetry");
	wait(0.5);
	ASSERT_TRUE(playing()->checkBeginDrawLine());
	server().add({.request = "miniGameDogPass", .late = 6, .error = "NOT_ENOUGH"});
	draw(lid);
	ASSERT_TRUE(waitFor("MiniGameDogWinView", 15));
	// Four seconds are fewer than the 6 by which the second answer is late, so the page must have
	// no result yet although the first score is kept. The three seconds below make it 7, and the
	// refusal is in.
	wait(4); // the first one is here
	EXPECT_GT(ctrl<MiniGameDogCtrl>().getScore(1), 0);
	EXPECT_FALSE(isShown("nodeResult"));
	wait(3);
	EXPECT_TRUE(isShown("labNotKept"));
}

TEST_F(TinySaveDogTest, ALineIsShortAndSoon)
{
	logIn();
	openStages();
	begin();
	auto game = playing();
	std::vector<engine::Point> zigzag{{-300, 0}};
	// Twelve strokes from side to side, each after the first climbing by 8: (-300, 0), (300, 0),
	// (-300, 8), (300, 16) and so on, about 7200 units in all.
	for (int i = 0; i < 12; i++)
		zigzag.push_back({i % 2 ? -300.0 : 300.0, i * 8.0});
	draw(zigzag); // longer than allowed: it ends where the length does
	EXPECT_TRUE(game->getIsGamePlayStarted());
	// The finger moves 600 / 12 = 50 units a step, and the step that uses up the length may
	// overshoot by as much. Hence zero or less, but more than -60.
	EXPECT_LE(game->getRemainLength(), 0);
	EXPECT_GT(game->getRemainLength(), -60);
	tap("btnReset");
	// Sent without draw(), because the finger has to stay down; these are plain screen
	// coordinates, with no centre added.
	engine::director().touches().touch(0, engine::TouchPhase::began, {100, 700});
	wait(5);
	EXPECT_FALSE(game->getIsGamePlayStarted());
	wait(8); // the finger stays for too long
	EXPECT_TRUE(game->getIsGamePlayStarted());
	engine::director().touches().touch(0, engine::TouchPhase::ended, {100, 700});
	ASSERT_TRUE(waitFor("MiniGameDogLoseView", 10));
}

TEST_F(TinySaveDogTest, TheCampaignTellsWhichVictoryOpensAStage)
{
	logIn();
	Value chapter = Value::table({{"chapterID", 901000001}, {"sectionID", 902010004}, {"status", 1}});
	server().push("pveSync", Value::table({{"chapters", Value::list({chapter})}}));
	wait(0.2);
	EXPECT_FALSE(ctrl<MiniGameDogCtrl>().getSectionUnlockInfo(902010005)) << "who has never played isn't told";
	Value played = Value::list();
	// The check stands before the push, so it runs with none, one and two stages won. What the
	// third victory changes is checked after the loop.
	for (int sectionID : {1, 2, 3}) {
		EXPECT_FALSE(ctrl<MiniGameDogCtrl>().getSectionUnlockInfo(902010005)) << "the one before it isn't won";
		played.push(Value::table({{"sectionID", sectionID}, {"score", 100}}));
		server().push("miniGameDogSync", Value::table({{"sections", played}}));
		wait(0.2);
	}
	EXPECT_EQ(ctrl<MiniGameDogCtrl>().getFirstLockSectionNum(), 4);
	tap("tabBattle/btnTab");
	ASSERT_TRUE(waitFor("btnChapter901000001"));
	wait(1);
	tap("btnChapter901000001");
	ASSERT_TRUE(waitFor("nodeSectionItem902010005"));
	wait(1);
	EXPECT_FALSE(isShown("nodeSectionItem902010004/miniGameUnlockTip"));
	EXPECT_EQ(text("miniGameUnlockTip"), "Win here for Good Dog 4");
	tap("miniGameUnlockTip/btnTip");
	EXPECT_TRUE(waitFor("MiniGameDogMainView"));
}
