/*
 * Checks when guides, stories and battles may play and which of them gives way. Guides and stories
 * get players that only write into the string played, so its text is the exact order of what
 * happened. Custom tables supply the rows, and the game is restarted once they are written.
 * taken() returns that text and empties it, so each check sees just what came since the last one.
 * The last test puts small plays in the place of real battles in the same way.
 */
#include "app/game/gameFlow/GameGuide.h"

#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/files/FileUtils.h"
#include "support/Game.h"

using namespace game;

namespace {

std::string played; // what the players below have done

// Plays until it is stopped or told to end.
Tab until(const std::string &what)
{
	// The first step notes the start. The empty event keeps the tab alive afterwards, so a guide
	// counts as running until somebody stops it.
	return Tab{{"s1", [what] { played += what + " "; }}, {"event", g_t::empty_event}};
}

struct GameGuideTest : test::Game {
	GameGuideTest()
	{
		played.clear();
		auto row = [](const char *table, const char *json) {
			engine::files().write(std::string("updatePackage/res/tables/custom/") + table + ".json", json);
		};
		// Type 1 is the main line, played in order, 2 is started by a trigger and 3 is a mild
		// guide that gives way.
		row("guide",
			R"({"1": {"type": 1}, "2": {"type": 1}, "3": {"type": 1}, "20": {"type": 2}, "21": {"type": 2}, "22": {"type": 2}, "23": {"type": 2}, "30": {"type": 3}})");
		row("plot", R"({"7": {"male": [{"text": 1}]}, "8": {"male": [{"text": 2}], "repeat": 1}})");
		end();
		start();
	}
	// A seen story's handler, counted.
	GameGuide::PlotDone done()
	{
		return [](const Value &result) { played += "done:" + result.toText() + " "; };
	}
	std::string taken() { return std::exchange(played, {}); }

	GuidePlayer guides{"guideStep", [](const ValueList &args) { return until("guide" + args[0].toText()); }};
	GuidePlayer plots{"PlotPlayer", [](const ValueList &args) {
						  // The arguments are copied into the flow, because it goes on after the
						  // delay, when the caller's list may be gone.
						  return flow([args](Context &) -> Flow<Value> {
							  played += "plot" + args[0].toText() + args[2]["pattern"].toText() + " ";
							  co_await g_t::delay(1);
							  co_return Value("seen");
						  });
					  }};
};

} // namespace

TEST_F(GameGuideTest, OneGuideAtATimeAndTheMainOnesInTheirOrder)
{
	logIn();
	EXPECT_EQ(taken(), "guide1 ");
	// Refused because the first main guide runs. The mild one asked for next leaves no trace
	// either.
	EXPECT_FALSE(gGameGuide->startTriggerGuide(20));
	gGameGuide->startMildGuide(30);
	gGameGuide->startPlot(*gGameGuide, 7, done());
	wait(1.5);
	EXPECT_EQ(taken(), "plot7 done:seen ") << "stories are told over it";

	// Names guide 1 as the one being played, so that finishing marks it and the main line moves on
	// to 2.
	gGameGuide->setPlayGuideID(1);
	gGameGuide->finishTriggersGuide();
	EXPECT_EQ(gGameGuide->getMainNextID(), 2);
	ctrl<guideCtrl>().finishGuide(3);
	gGameGuide->stopMain();
	send("MESSAGE_GUIDE_CHECK_ALL_GUIDE");
	EXPECT_EQ(taken(), "") << "the last one is done, so nobody asks for the second";

	// The trigger's guide pushes the mild one out, and a mild one asked for meanwhile doesn't
	// start. An unknown number is refused.
	gGameGuide->startMildGuide(30);
	EXPECT_TRUE(gGameGuide->startTriggerGuide(20));
	EXPECT_FALSE(gGameGuide->hasMildGuide());
	gGameGuide->startMildGuide(30);
	EXPECT_FALSE(gGameGuide->startTriggerGuide(4711));
	EXPECT_EQ(taken(), "guide30 guide20 ");

	wait(0.5);
	end();
	start();
	logIn();
	EXPECT_TRUE(ctrl<guideCtrl>().isGuideFinished(1)) << "the server remembers";
	EXPECT_EQ(taken(), "");
}

TEST_F(GameGuideTest, SwitchedOffTheyStayAwayAfterALostLinkToo)
{
	GameGuide::setGuideClosed(true);
	logIn();
	server().dropAfter(0);
	wait(10);
	EXPECT_EQ(taken(), "");
	// Set on the class and not on one game, so it is put back for the tests that follow.
	GameGuide::setGuideClosed(false);
}

TEST_F(GameGuideTest, GuidesToWhatHasOpenedPlayOneAfterEachBattle)
{
	logIn();
	gGameGuide->finishAllMainGuide();
	taken();
	auto &control = ctrl<guideCtrl>();
	// The unknown 4711 is passed over and the second 20 adds nothing, so 20 and then 21 are left
	// waiting.
	for (int id : {4711, 20, 21, 20})
		control.setWaitingTriggerGuide(id);
	send("MESSAGE_PVE_END_RET");
	// A second battle's end doesn't start 21, as 20 is still being played.
	send("MESSAGE_PVE_END_RET");
	EXPECT_EQ(taken(), "guide20 ");
	control.finishGuide(20);
	gGameGuide->stopTriggerGuide();
	EXPECT_EQ(taken(), "");
	send("MESSAGE_PVE_END_RET");
	EXPECT_EQ(taken(), "guide21 ");

	control.finishGuide(21);
	gGameGuide->stopTriggerGuide();
	control.setWaitingTriggerGuide(22);
	gGameGuide->startPlot(7);
	taken();
	// The battle ends during the story. Guide 22 is kept back and starts when the story is over.
	send("MESSAGE_PVE_END_RET");
	EXPECT_EQ(taken(), "") << "nobody is led away from a story";
	wait(1.5);
	EXPECT_EQ(taken(), "guide22 ");

	control.finishGuide(22);
	gGameGuide->stopTriggerGuide();
	control.setWaitingTriggerGuide(23);
	gGameGuide->startPlot(8);
	// The last battle's end was used up by guide 22, so the end of this story doesn't start 23.
	wait(1.5);
	EXPECT_EQ(taken(), "plot8 ") << "one has played since the last battle";
}

TEST_F(GameGuideTest, StoriesAlwaysTellTheirEnd)
{
	logIn();
	gGameGuide->finishAllMainGuide();
	taken();
	gGameGuide->setupPlotParams(Value::table({{"pattern", "!"}}));
	// Story 0 has nothing to tell, so its handler is called at once with an empty result. 7
	// begins, and 8 is turned away while it plays but still gets its answer. Had the pattern been
	// kept, the text would read "plot7!".
	gGameGuide->startPlot(*gGameGuide, 0, done());
	gGameGuide->startPlot(*gGameGuide, 7, done());
	gGameGuide->startPlot(*gGameGuide, 8, done());
	EXPECT_EQ(taken(), "done: plot7 done: ") << "the parameters went with the empty story";
	wait(1.5);
	EXPECT_EQ(taken(), "done:seen ");
	EXPECT_TRUE(gGameGuide->checkCanPlayPlotChapter(7));
	ctrl<guideCtrl>().requireSavePlotData(
		Value::list({Value::table({{"plotID", 7}, {"isPlayed", true}}), Value::table({{"plotID", 8}, {"isPlayed", true}})}));
	EXPECT_FALSE(gGameGuide->checkCanPlayPlotChapter(7));
	// Both are saved as played, but the row of 8 has repeat set, so it may be told again.
	EXPECT_TRUE(gGameGuide->checkCanPlayPlotChapter(8));
}

namespace {

class TinyGame : public Play {
public:
	STEPS(TinyGame, event)
	void BeginPlay(const Value &data) override { played += "begin" + data["sectionID"].toText() + " "; }
	// The note is written before stop(), which ends the play itself.
	void StopPlay(const Value &) override
	{
		played += "stop ";
		stop();
	}
};

// In place of the real ones while it lives.
struct TinyGames {
	TinyGames()
	{
		for (const char *name : {"TinyGemMatch", "GameBattle"})
			Play::all()[name] = [] { return Tab::of<TinyGame>(); };
	}
	~TinyGames() { Play::all() = former; }
	// Filled before the constructor's body runs, so it holds the real plays and the destructor can
	// put them back.
	std::map<std::string, Play::Make, std::less<>> former = Play::all();
};

} // namespace

TEST_F(GameGuideTest, OnlyOneThingOfAKindIsPlayed)
{
	TinyGames games;
	logIn();
	taken();
	gGamePlay->startTinyGame_TinyGemMatch(Value::table({{"sectionID", 1}}));
	gGamePlay->startTinyGame_TinyGemMatch(Value::table({{"sectionID", 2}}));
	// The second start stops the first game before it begins its own.
	EXPECT_EQ(taken(), "begin1 stop begin2 ");
	gGamePlay->startBattle_Duel(Value::table({{"duelID", 10001}}));
	EXPECT_TRUE(gGamePlay->getPlay("DuelBattle"));
	gGameGuide->startTriggerGuide(20);
	gGameGuide->checkStopGuide();
	EXPECT_TRUE(gGameGuide->hasGuide()) << "a battle's guide stays";
	taken();
	// Ends the small game and the duel together. Only the small game writes a note when it stops,
	// hence the single word.
	gGamePlay->createNewBattle({});
	EXPECT_EQ(taken(), "stop ") << "a battle is alone";
	EXPECT_FALSE(gGamePlay->getPlay("DuelBattle"));
	EXPECT_TRUE(gGamePlay->getIsGameplayBattle());
	gGamePlay->stopBattle();
	gGamePlay->startBattle_Duel(Value::table({{"duelID", 10001}}));
	// A duel is a battle of its own kind and doesn't count as this one.
	EXPECT_FALSE(gGamePlay->getIsGameplayBattle());
}
