/*
 * Plays stories on the plot screen and taps through them. They come from a hero's card, from a
 * single step that asks who speaks, from a plot with a question, and from steps written here as
 * JSON, which tell starts. Two cases watch the pictures behind the text: once when the player taps
 * faster than they change, once when he wants no movement. The last case plays nothing and checks
 * the rows of the plot table.
 */
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/movement.h"
#include "app/constdef/GuideDef.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/guideViews/gamePlotView.h"
#include "engine/draw/Program.h"
#include "engine/files/Json.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

struct StoryTest : test::Game {
	// Decodes the steps, makes a player of them and hands it to the UI context to run. It returns
	// when the first line can be tapped on; a failed wait ends only this helper.
	void tell(const std::string &steps)
	{
		game::gUIContext->call("story", game::GuidePlayer::of("PlotPlayer", {0, engine::Json::decode(steps).value, {}}));
		ASSERT_TRUE(waitFor("gamePlotView/labGoOn"));
	}
	// Dereferences what find gives, so it may be called only while the plot screen is open.
	const engine::Sprite &place() { return static_cast<engine::Sprite &>(*actor().find("gamePlotView/bgScene")); }
	void hear() // to the end of what is told
	{
		ASSERT_TRUE(waitFor("gamePlotView/labGoOn"));
		// Ten taps at most, so that a story that doesn't end can't hold the test for ever.
		for (int lines = 0; lines < 10 && isShown("gamePlotView"); lines++) {
			actor().tap({320, 900});
			wait(1);
		}
	}
};

TEST_F(StoryTest, AHeroTellsAStoryAndItsRewardComesOnce)
{
	logIn();
	auto crystals = [this] { return server().player("player")->count({.id = game::ResourceIDEnum::CRYSTAL}); };
	int64_t before = crystals();
	tap("tabHero/btnTab");
	wait(0.5);
	tap("HeroListView/btnStory"); // a book on his card says that one waits
	wait(0.5);
	EXPECT_TRUE(isShown("StoryListView"));
	tapBeside();
	tap("HeroListView/btnHero");
	wait(0.5);
	tap("HeroHandbookDetail/btnStory");
	wait(0.5);
	EXPECT_EQ(text("StoryListView/labListen"), "Listen");
	tap("StoryListView/btnListen");
	ASSERT_TRUE(waitFor("StoryBeginView"));
	EXPECT_EQ(text("StoryBeginView/txtTitle"), "STORY 1");
	wait(0.5);
	tap("StoryBeginView/btnNext");
	hear();
	ASSERT_TRUE(waitFor("GetItemViewNew"));
	EXPECT_EQ(crystals(), before + 20);
	wait(2);
	tapBeside();
	wait(1);

	EXPECT_EQ(text("StoryListView/labListen"), "Again"); // it may be heard again, for nothing
	tap("StoryListView/btnListen");
	ASSERT_TRUE(waitFor("StoryBeginView"));
	wait(0.5);
	tap("StoryBeginView/btnNext");
	hear();
	wait(1);
	// Neither the window nor the balance may show a second reward: the sum is still the first one
	// plus 20.
	EXPECT_FALSE(isShown("GetItemViewNew"));
	EXPECT_EQ(crystals(), before + 20);
}

TEST_F(StoryTest, AStoryAsksTheGameWhoSpeaks)
{
	logIn();
	// The test plays the game's part: the listeners only keep the function to reply with. It is
	// called when the step has been on the screen for a second, so a late answer must still be
	// taken in.
	engine::Value answerID, answerName;
	game::listen(*game::gUIMgr, "MESSAGE_GUIDE_PLOT_WAIT_AVATAR_ID",
				 [&](const engine::Value &asked) { answerID = asked["replayFunc"]; });
	game::listen(*game::gUIMgr, "MESSAGE_GUIDE_PLOT_WAIT_AVATAR_NAME",
				 [&](const engine::Value &asked) { answerName = asked["replayFunc"]; });
	auto story = game::gUIMgr->show<game::gamePlotView>({}, game::UIType::Plot);
	engine::Value step = engine::Value::table(
		{{"text", 770006}, {"name", -2}, {"image", engine::Value::list({4})}, {"imagePosition", engine::Value::list({2})}});
	game::gUIContext->call("step", story->tabContentEnter(0, step));
	wait(1);
	answerID.call({101000036});
	wait(0.1);
	answerName.call({"Somebody"});
	wait(0.1);
	EXPECT_EQ(text("gamePlotView/labName"), "Somebody");
	// The tag of the place carries the avatar's ID, which makes it possible to check the picture
	// without looking at it.
	EXPECT_EQ(story->child("placeMiddle")->getTag(), 101000036);
}

TEST_F(StoryTest, EachAnswerBringsItsOwnReply)
{
	logIn();
	// The same plot is played twice. Tapping the question's own line instead of an answer has to
	// bring a reply too, or the player would be stuck there.
	for (const auto &[where, reply] :
		 {std::pair("gamePlotView/btnAnswer2", "It's a thistle. But"), {"gamePlotView/labGoOn", "It's a very loyal"}}) {
		game::gGameGuide->startPlot(4032);
		ASSERT_TRUE(waitFor("gamePlotView/labGoOn"));
		wait(1);
		tap("gamePlotView/btnStep");
		wait(1);
		EXPECT_EQ(text("gamePlotView/labGoOn"), "What do you say?");
		tap(where);
		wait(1);
		EXPECT_TRUE(text("gamePlotView/labText").starts_with(reply)) << text("gamePlotView/labText");
		EXPECT_FALSE(isShown("gamePlotView/btnAnswer1"));
		// One tap after the reply ends the plot, so the reply to the other answer isn't told as
		// well.
		tap("gamePlotView/btnStep");
		wait(1);
		EXPECT_FALSE(isShown("gamePlotView"));
	}
}

TEST_F(StoryTest, NobodyWaitsForAPlaceThatStillTurnsIntoAnother)
{
	logIn();
	tell(R"([{"backgroundPicture": "bg_hall_1", "text": "1"},
		{"backgroundPicture": "bg_hall_2", "backgroundEffect": 6, "camera": 1, "text": "2"},
		{"backgroundPicture": "bg_hall_3", "backgroundEffect": 2, "camera": 4, "text": "3"},
		{"backgroundPicture": "bg_hall_1", "backgroundEffect": 5, "transition": 2, "text": "4"},
		{"backgroundPicture": "bg_hall_2", "transition": 1, "text": "5"}])");
	for (const char *line : {"2", "3", "4", "5"}) {
		// Half a second lies between two taps, so a change that takes longer is still running when
		// the next line is asked for. The text has to follow at once all the same.
		wait(0.4);
		tap("gamePlotView/btnStep");
		wait(0.1);
		EXPECT_EQ(text("gamePlotView/labText"), line);
	}
	wait(2);
	// After the haste only the last step counts: its picture stands there, the scenes on the way
	// are gone and the veil covers nothing.
	EXPECT_EQ(place().getSpriteFrame()->name, "bg_hall_2");
	EXPECT_EQ(actor().find("gamePlotView/nodeScenes")->getChildren().size(), 2u) << "the scene and its veil";
	EXPECT_EQ(actor().find("gamePlotView/veil")->getOpacity(), 0);
}

TEST_F(StoryTest, WhoWantsCalmSeesNothingMove)
{
	logIn();
	game::gUIMgr->showBox("SettingMainView");
	wait(0.5);
	tap("btnMovement");
	tapBeside();
	// The choice has to outlast a restart. If it didn't, the checks below would say nothing about
	// calm, hence the ASSERT.
	end();
	start();
	logIn();
	ASSERT_TRUE(game::isMovementCalm());
	std::string steps = R"([{"backgroundPicture": "bg_hall_1", "text": "0"})";
	// Builds one step for each effect from 0 to 11. Even ones get bg_hall_2 and odd ones
	// bg_hall_1, so after the opening bg_hall_1 the place changes with every step. The cameras run
	// along from 0 to 4: effect 7 comes with camera 2.
	for (int effect = 0; effect <= 11; effect++)
		steps += R"(, {"backgroundPicture": "bg_hall_)" + std::to_string(2 - effect % 2) + R"(", "backgroundEffect": )" +
				 std::to_string(effect) + R"(, "camera": )" + std::to_string(effect % 5) + R"(, "text": "1"})";
	tell(steps + "]");
	for (int effect = 0; effect <= 11; effect++) {
		wait(0.4);
		tap("gamePlotView/btnStep");
		// Looks three times, 0.1 seconds apart, because a movement could be over by a single later
		// look.
		for (int look = 0; look < 3; look++) {
			wait(0.1);
			EXPECT_FALSE(place().getProgramState()) << effect;
			// The unit square must come out of the world transform as itself, which rules out any
			// shift, turn or change of size.
			engine::Rect shown = place().worldTransform().box({0, 0, 1, 1}), still{0, 0, 1, 1};
			EXPECT_TRUE(shown == still) << effect;
		}
	}
}

// A slip in a row would show nothing, or something else.
TEST_F(StoryTest, StoriesSayWhatTheScreenKnows)
{
	namespace Def = game::GuideDef;
	const std::pair<const char *, const engine::EnumMembers &> fields[] = {
		{"poltType", engine::membersOf<Def::PlotViewType>()},
		{"transition", engine::membersOf<Def::PlotTransitionType>()},
		{"backgroundEffect", engine::membersOf<Def::PlotBgEffectType>()},
		{"camera", engine::membersOf<Def::CameraEffectType>()},
		{"floorColor", engine::membersOf<Def::FloorColorType>()},
	};
	// Keeps each plot below the ten taps after which hear gives up.
	constexpr int mostTaps = 9;
	for (auto [id, row] : game::gConfig->getCustomTable("plot").entries())
		for (const char *whose : {"male", "female"}) {
			// Counts the taps a player needs: the lines everybody hears and those that follow an
			// answer. Replies from the second on share one counter. With 4 common lines, 2 for the
			// first answer and 3 for the second, the longest way takes 7.
			int always = 0, replies[3] = {}, answers = 0;
			for (const engine::Value &step : row[whose].items()) {
				// A step may leave a field out, but a value that is there has to be a member of
				// its enum.
				for (auto &[field, known] : fields)
					EXPECT_TRUE(!step[field] || known.has(step[field].toInt())) << id.toText() << " " << field;
				int reply = step["answer"].toInt();
				// answers holds the size of the latest question and is 0 before the first, so a
				// reply that comes too early or names an answer beyond the last is found.
				EXPECT_LE(reply, answers) << id.toText() << ": a reply without a question";
				answers = step["answers"] ? int(step["answers"].size()) : answers;
				(reply ? replies[std::min(reply, 2)] : always)++;
			}
			EXPECT_LE(always + std::max(replies[1], replies[2]), mostTaps) << id.toText();
		}
}
