#include "app/common/gameMessageManager.h"
#include "app/common/helpers/shaking.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/share/commonSharePic.h"
#include "app/game/developer/phone/PlayedPhone.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/achievementModule.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "support/Game.h"

using namespace game;
using developer::PlayedPhone;

struct PhoneTest : test::Game {
	~PhoneTest() override { PlayedPhone::play("desktop"); }
	PlayedPhone &phone() { return *PlayedPhone::get(); }
	void drag(Point from, Point to)
	{
		auto &touches = engine::director().touches();
		touches.touch(0, TouchPhase::began, from);
		touches.touch(0, TouchPhase::moved, to);
		touches.touch(0, TouchPhase::ended, to);
	}
	Point middleOf(const char *node)
	{
		auto found = actor().find(node);
		return found->toWorld({found->getContentSize().width / 2, found->getContentSize().height / 2});
	}
};

TEST_F(PhoneTest, APictureIsCutAskedForAndKept)
{
	logIn();
	PlayedPhone::play("android");
	bool isLeft = false;
	gUIMgr->showBox<commonSharePic>({.closeCallBack = [&isLeft] { isLeft = true; }});
	wait(1);
	EXPECT_TRUE(isShown("nodeGuide"));
	std::string whole = text("Text_size");
	Point handle = middleOf("Top_Button_up");
	drag(handle, handle + Point{0, 200}); // no further than the picture
	EXPECT_EQ(text("Text_size"), whole);
	drag(handle, handle - Point{0, 300});
	EXPECT_NE(text("Text_size"), whole);
	EXPECT_FALSE(isShown("nodeGuide"));
	drag(middleOf("Button_down"), {320, 1100}); // the edges stay apart
	EXPECT_LT(middleOf("Button_down").y, middleOf("Top_Button_up").y);

	tap("Button_save");
	wait(0.5);
	EXPECT_TRUE(gLoadingMgr->isShow());
	tap("btnAllow"); // the album may be used
	wait(1);
	EXPECT_FALSE(gLoadingMgr->isShow());
	ASSERT_EQ(phone().album().size(), 1u);
	EXPECT_TRUE(engine::files().read("share.jpg").starts_with("\xFF\xD8\xFF"));
	tap("Button_share");
	wait(1);
	EXPECT_FALSE(gLoadingMgr->isShow());
	tap("Button_close");
	wait(1);
	EXPECT_TRUE(isLeft);
	EXPECT_FALSE(isShown("commonSharePic"));
}

TEST_F(PhoneTest, UnsavedPicturesAreAskedAboutAndRefusalsEndTheWait)
{
	logIn();
	PlayedPhone::play("ios");
	PlayedPhone::setPermission("album", PlayedPhone::Permission::refused);
	gUIMgr->showBox<commonSharePic>({});
	wait(1);
	tap("Button_close");
	wait(0.5);
	tap("CommonMsgTip/btnCancel");
	wait(0.5);
	ASSERT_TRUE(isShown("Button_save"));
	tap("Button_save");
	wait(1);
	EXPECT_FALSE(gLoadingMgr->isShow());
	EXPECT_TRUE(phone().album().empty());
	send("MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD", {{"groudType", 1}}); // the phone needs a moment
	tap("Button_close");
	wait(1);
	EXPECT_TRUE(isShown("commonSharePic"));
	wait(2);
	EXPECT_FALSE(isShown("commonSharePic"));
	EXPECT_FALSE(gLoadingMgr->isShow());
}

TEST_F(PhoneTest, AchievementsAndRemindersReachIt)
{
	logIn();
	achievementModule->upLoadList(); // a desktop has none
	PlayedPhone::play("android");
	achievementModule->init();
	achievementModule->upLoadList();
	wait(0.1);
	EXPECT_TRUE(achievementModule->isGoogleBinding);
	size_t earned = phone().achievements.size();
	EXPECT_GT(earned, 0u);
	PlayedPhone::play("ios");
	achievementModule->upLoadList();
	EXPECT_EQ(phone().achievements.size(), earned);
	EXPECT_TRUE(phone().achievements.begin()->starts_with("kingdom."));
	EXPECT_TRUE(achiProductRead::getForwardListID(530105, true).has(530105));
	EXPECT_FALSE(achiProductRead::getForwardListID(530105, false).has(530105));

	ZadaDAddNotice(60, "harvest", "Come");
	ZadaDAddNotice(90, "harvest", "Come soon");
	EXPECT_EQ(phone().reminders.size(), 1u);
	EXPECT_EQ(phone().reminders["harvest"].text, "Come soon");
}

TEST_F(PhoneTest, ShakesAreFeltOnceInTwoSeconds)
{
	logIn();
	auto view = gUIMgr->show("testPhoneView");
	wait(0.5);
	int shaken = 0;
	double tilted = 0;
	ZadaDShackON(*view, [] { FAIL() << "a later one of the class takes its place"; });
	ZadaDShackON(*view, [&shaken] { shaken++; });
	ZadaDAddShakeOffsetHandl(*view, [&tilted](const Tilt &tilt) { tilted = tilt.x; }, "test");
	PlayedPhone::play("android");
	phone().shake();
	wait(1);
	EXPECT_EQ(shaken, 1);
	phone().shake();
	wait(0.5);
	EXPECT_EQ(shaken, 1);
	wait(1.5);
	phone().shake();
	wait(1);
	EXPECT_EQ(shaken, 2);
	engine::director().touches().key({.code = engine::KeyEvent::right, .control = true});
	wait(0.1);
	EXPECT_NEAR(tilted, 1000 * std::sin(15 * M_PI / 180), 1);

	PlayedPhone::play("desktop");
	engine::device().acceleration = {9, 0, 0};
	wait(0.1);
	engine::device().acceleration = {-9, 0, 0};
	wait(0.1);
	EXPECT_EQ(shaken, 2);
	view->closePanel();
	wait(1);
	EXPECT_FALSE(shakeOffsetModule::getInstance()->isOn());
}

TEST_F(PhoneTest, LandsMoveApartWhenItIsTilted)
{
	logIn();
	PlayedPhone::play("android");
	auto view = gUIMgr->show("testLayeredScene");
	wait(0.5);
	auto placeOf = [&view](const char *layer) { return view->child(layer)->toWorld({}).x; };
	double sky = placeOf("layer1"), near = placeOf("layer7");
	engine::director().touches().key({.code = engine::KeyEvent::right, .control = true});
	wait(5); // it goes no farther than 15 points
	EXPECT_NEAR(placeOf("layer7") - near, 15, 0.5);
	EXPECT_NEAR(placeOf("layer1") - sky, 7.35, 0.5);
}

TEST_F(PhoneTest, OlderHelpersKeepTheirWords)
{
	logIn();
	PlayedPhone::play("android");
	auto &older = *userSDKManager;
	int called = 0;
	auto view = gUIMgr->getByName("MainCityView");
	EXPECT_FALSE(older.insertNeedCallBack2SDK(*view, {"bag", [](const Value &) {}, {}}));
	EXPECT_TRUE(older.insertNeedCallBack2SDK(*view, {"bag", [](const Value &) { FAIL(); }, 1}));
	EXPECT_TRUE(older.insertNeedCallBack2SDK(*view, {"bag",
													 [&called](const Value &data) {
														 called += data.toInt();
														 throw std::runtime_error("on the way");
													 },
													 2}));
	EXPECT_TRUE(older.needCallBack2SDK("bag"));
	EXPECT_FALSE(older.needCallBack2SDK("bag"));
	EXPECT_EQ(called, 2);
	EXPECT_EQ(older.getDuration("voice1"), 0);
	PlayedPhone::setPermission("microphone", PlayedPhone::Permission::granted);
	older.capture();
	wait(2.5);
	older.stopCapture();
	EXPECT_EQ(older.getDuration("voice1"), 3);
	older.startRecording();
	EXPECT_FALSE(older.isRecording());               // Android doesn't tell
	EXPECT_EQ(ZadaDGetPackageName(), "mac_vorlaks"); // known since the start, which was on a desktop
	EXPECT_EQ(ZadaDGetPackageName(), older.readFromSaveConstTable("ZadaDGetPackageName")->toText());
	older.resetTimeInfo();
	EXPECT_EQ(older.timeInfo["t_res"]["taccu"], Value(0));
	EXPECT_EQ(older.timeInfo.size(), 9u);
}

TEST_F(PhoneTest, ThePersianEditionIsRatedInItsOwnStore)
{
	logIn();
	PlayedPhone::play("android");
	gUIMgr->showBox("testPhoneView");
	wait(0.5);
	auto reviews = [&] { return std::ranges::count(phone().heard, "ir_bazzer_goto_reviewPage"); };
	tap("btnReview");
	EXPECT_EQ(reviews(), 1);
	gSDKMgr->goToAppStore(); // no other edition is
	EXPECT_EQ(reviews(), 1);
}
