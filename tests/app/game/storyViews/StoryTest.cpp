#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/guideViews/gamePlotView.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

struct StoryTest : test::Game {
	void hear() // to the end of what is told
	{
		ASSERT_TRUE(waitFor("gamePlotView/labGoOn"));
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
	EXPECT_FALSE(isShown("GetItemViewNew"));
	EXPECT_EQ(crystals(), before + 20);
}

TEST_F(StoryTest, AStoryAsksTheGameWhoSpeaks)
{
	logIn();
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
	EXPECT_EQ(story->child("placeMiddle")->getTag(), 101000036);
}
