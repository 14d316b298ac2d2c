#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/uiDeque.h"
#include "app/constdef/HintDef.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/guideViews/GuideView.h"
#include "app/play/Newcomer.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Errors.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Touch.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

struct GuideTest : test::Game {
	void tapOn(int times, double apart = 0.3) // beside whatever is shown
	{
		for (int i = 0; i < times; i++)
			actor().tap({320, 1000}), wait(apart);
	}
	std::string follow(int guide) // the last thing done
	{
		EXPECT_TRUE(game::gGameGuide->startTriggerGuide(guide));
		game::Newcomer newcomer(actor());
		std::string last;
		for (int step = 0; step < 12 && game::gGameGuide->hasGuide(); step++) {
			last = newcomer.doAsTold();
			wait(1);
		}
		EXPECT_FALSE(game::gGameGuide->hasGuide());
		return last;
	}
};

// Two seats, the first of which is taken: she is led to the other one, and told the next time that there is none.
TEST_F(GuideTest, TheAcademysGuideEndsWhateverSeatsAreTaken)
{
	logIn();
	game::ctrl<game::AcademyCtrl>().reqAcademyStartReadBook(1, 200100045);
	wait(1);
	for (int free : {1, 0}) {
		ASSERT_EQ(game::ctrl<game::AcademyCtrl>().getEmptySeatCount(), free);
		EXPECT_EQ(follow(2039), free ? "follows" : "listens");
	}
	EXPECT_EQ(server().player("player")->state("academyDataAllNtc")["academyData"].at(2)["durationTime"], 5) << "a short book";
}

// His head stands in the middle then, but the wish is for somebody else.
TEST_F(GuideTest, TheTavernsGuideEndsWhenAHeroIsComplete)
{
	server().player("player")->give({{.type = game::ResourceTypeEnum::ITEM, .id = 223010006, .count = 20}});
	logIn();
	EXPECT_EQ(follow(2009), "follows");
}

TEST_F(GuideTest, WhoWasLetGoIsOnlyRemindedTheNextTime)
{
	logIn();
	for (bool isFirst : {true, false}) {
		EXPECT_EQ(game::gGameGuide->startTriggerGuide(2004), isFirst);
		wait(1);
		EXPECT_EQ(isShown("GuideView/animationFinger"), isFirst);
		tapOn(isFirst ? 4 : 0);
		game::gGameGuide->stopTriggerGuide();
		server().dropAfter(0);
		wait(10); // a lost link changes nothing
	}
}

// One that leads to what heroes can do now would be over for good.
TEST_F(GuideTest, NoGuideIsOverBecauseALostLinkIsBeingMended)
{
	logIn();
	engine::Value guide = engine::Value::table({{"hint", int(game::gHintType::HERO)}});
	ASSERT_FALSE(game::guideCtrl::isReached(guide));
	server().dropAfter(0);
	for (int frame = 0; frame < 60; frame++) {
		wait(1 / 60.0);
		ASSERT_FALSE(game::guideCtrl::isReached(guide)) << frame;
	}
}

// It closes nothing from which the guide keeps touches.
TEST_F(GuideTest, TheBackKeyIsATapBesideWhatTheFingerPointsTo)
{
	logIn();
	auto back = [this] {
		engine::director().touches().key({.code = engine::KeyEvent::escape});
		wait(0.7);
	};
	ASSERT_TRUE(game::gGameGuide->startTriggerGuide(2004));
	wait(1);
	tap("btnCollect");
	ASSERT_TRUE(waitFor("CollectView"));
	wait(1);
	ASSERT_TRUE(isShown("GuideView/animationFinger"));
	for (int pressed = 0; pressed < 4; pressed++) {
		EXPECT_TRUE(isShown("CollectView"));
		EXPECT_TRUE(game::gGameGuide->hasGuide());
		back();
	}
	EXPECT_FALSE(game::gGameGuide->hasGuide()) << "he is let go";
	back();
	EXPECT_FALSE(isShown("CollectView"));
}

// He taps on before the reminder shows itself, so it never ends.
TEST_F(GuideTest, AReminderKeepsNothingFromWhoTapsOn)
{
	logIn();
	engine::Value seen = server().player("player")->state("guideSync").clone();
	seen.set("guideIDs", engine::Value::list({1001, 1002, 3001}));
	server().push("guideSync", seen);
	game::uiDeque &news = *game::gUiDeque;
	int told = 0;
	news.addNews(news, "news", [&](int id) { told++, news.closeDeque(id); });
	ASSERT_TRUE(game::gGameGuide->startTriggerGuide(2004));
	wait(2);
	EXPECT_EQ(told, 0) << "he is led";
	tapOn(4);
	tapOn(20, 2);
	ASSERT_TRUE(game::gGameGuide->hasMildGuide());
	EXPECT_EQ(told, 1);

	tap("MainBottomView/tabBattle");
	wait(1);
	tap("btnChapter901000001/btnChapter");
	wait(3);
	tap("nodeSectionItem902010001/btnSection");
	wait(1);
	EXPECT_TRUE(isShown("SectionInfoView/btnSweep"));
	tapBeside();
	tap("ChapterMapView/btnBack");
	wait(2);
	tap("MainBottomView/tabCastle");
	wait(2);
	EXPECT_TRUE(game::gGameGuide->startTriggerGuide(2036)) << "another one has its turn";
	wait(1);
	EXPECT_TRUE(isShown("GuideView/animationFinger"));
	tapOn(4);
	wait(5);
	EXPECT_TRUE(isShown("GuideView/animationFinger")) << "who hesitates is reminded";

	// as when he loses his alliance: the guide's screen stays, but its name is forgotten
	game::gUIMgr->closeAllExcept("MainCityView", true);
	game::gGameGuide->stopMildGuide();
	wait(0.1);
	EXPECT_FALSE(isShown("GuideView"));
}

TEST_F(GuideTest, AReminderMovesTheMapForWhoHesitatesLong)
{
	logIn();
	tap("MainBottomView/tabBattle");
	wait(2);
	engine::Value next = engine::Value::table({{"on", "ChapterMapView"}, {"tap", "next"}});
	game::gUIMgr->show<game::GuideView>({engine::Value::list({next}), true}, game::UIType::Guide);
	wait(6);
	ASSERT_TRUE(isShown("GuideView/animationFinger"));
	for (int way = 0; way < 2; way++)
		actor().drag({100, 800}, {600, 300}), wait(1);
	wait(6);
	EXPECT_FALSE(isShown("GuideView/animationFinger")) << "he looks around";
	wait(20);
	EXPECT_TRUE(isShown("GuideView/animationFinger"));
}

TEST_F(GuideTest, WhoHasBeenThereBeforeIsToldSo)
{
	logIn();
	server::Player &lord = *server().player("player");
	engine::Value collects = lord.state("collectSync"), visits = lord.state("visitSync");
	for (engine::Value one : collects["collects"].items())
		one.set("times", 0), one.set("remainTime", lord.now() + 3600);
	visits.set("stamina", 0);
	server().push("collectSync", collects.clone());
	server().push("visitSync", visits.clone());
	wait(0.5);
	for (int guide : {2004, 2036})
		EXPECT_EQ(follow(guide), "listens") << guide;
}

TEST_F(GuideTest, TheFirstVisitBringsWhatIsPromised)
{
	logIn();
	int64_t before = server().player("player")->state("visitSync")["stamina"].toWhole();
	EXPECT_EQ(follow(2036), "follows");
	EXPECT_EQ(server().player("player")->state("visitSync")["stamina"], before - 1);
}

TEST_F(GuideTest, TavernAndShopGiveWhatIsFree)
{
	logIn();
	server::Player &lord = *server().player("player");
	EXPECT_EQ(follow(2009), "follows");
	EXPECT_EQ(lord.state("recruitSync")["calls"], 1);
	EXPECT_EQ(follow(2015), "follows");
	EXPECT_EQ(lord.state("shopSync")["shelves"].at(1)["goods"].at(1)["bought"], 1);
}

TEST_F(GuideTest, AStoryIsToldAlsoWhenItsSpeakerCantBeDrawn)
{
	logIn();
	engine::setErrorHandler([] {}); // as a player has it: the game goes on
	engine::AtEnd strict{[] { engine::setErrorHandler({}); }};
	engine::files().write("updatePackage/res/tables/client/avatar/kings.json", "{");
	game::gConfig->unloadAll();
	game::gGameGuide->startPlot(1001);
	ASSERT_TRUE(waitFor("gamePlotView/labText"));
	for (const char *line : {"At last", "Then let's"}) {
		wait(1);
		EXPECT_TRUE(text("gamePlotView/labText").starts_with(line));
		tap("gamePlotView/btnStep");
	}
}
