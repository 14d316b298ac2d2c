/*
 * Uses the developer panel's tools as a tester would, by typing into boxes and tapping buttons,
 * and checks the result in toasts, labels and the test server's own records. The fixture's helpers
 * find boxes by path and buttons by title, and read stocks from the server. Several tests first
 * give a tool empty or unusable input and expect a toast that refuses it, then go on with good
 * input on the same screen. Toasts and stocks outlast a single step, so the order of waits and
 * readings matters.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/gameDefines.h"
#include "app/game/developer/panel/entrance.h"
#include "app/game/developer/panel/testBuilds.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"
#include "support/PanelButtons.h"
#include "support/WebServer.h"
#include "support/ZipFile.h"

using namespace game;

struct PanelToolsTest : test::Game {
	void type(const char *box, const std::string &text)
	{
		auto field = actor().find(box);
		ASSERT_TRUE(field) << box;
		static_cast<engine::EditBox &>(*field).setString(text);
	}
	std::string toast() { return text("PromptStationTip"); }
	std::string typed(const char *box) { return static_cast<engine::EditBox &>(*actor().find(box)).getString(); }
	void press(engine::Node &in, const std::string &title) // the button of that title
	{
		auto button = dynamic_cast<engine::Button *>(&in);
		// The return ends the search below this button but not among its neighbours, so a title
		// that is shown twice is tapped twice.
		if (button && button->getTitleText() == title && button->isShown())
			return actor().tap(button->toWorld({10, 10}));
		for (auto &child : engine::NodeList(in.getChildren()))
			press(*child, title);
		if (auto scroll = dynamic_cast<engine::ScrollView *>(&in))
			press(*scroll->getInnerContainer(), title);
	}
	// Asks the server's player and not the client, so the checks see what has really been booked.
	int64_t has(int type, int64_t id) { return server().player("player")->count({type, id}); }
	void open(const char *screen)
	{
		gUIMgr->showTip(screen);
		wait(0.5);
	}
};

TEST_F(PanelToolsTest, TheServersClockIsPutForward)
{
	logIn();
	gUIMgr->show("cheatView");
	wait(0.5);
	tap("btnTab3");
	wait(0.3);
	tap("btnSetTime");
	EXPECT_EQ(toast(), "输入有效时间");
	// A number this large is refused with the same toast as empty boxes.
	type("boxDays", "999999999999999");
	tap("btnSetTime");
	EXPECT_EQ(toast(), "输入有效时间");
	int64_t before = ctrl<TimeCtrl>().getServerTime();
	type("boxDays", "1");
	type("boxMinutes", "x"); // counts as none
	type("boxSeconds", "30");
	tap("btnSetTime");
	wait(1);
	// One day is 86400 seconds, the minutes count as 0, and 30 seconds come on top: 86430. The
	// tolerance of 5 takes in the second waited and the time of the request.
	EXPECT_NEAR(double(ctrl<TimeCtrl>().getServerTime() - before), 86430, 5);
	tap("btnCustomUpdate");
	EXPECT_EQ(toast(), "输入的版本号不规范!");
}

// Its data goes before the game's own, and what leads out of its folder is not unpacked.
TEST_F(PanelToolsTest, ATestBuildBringsItsData)
{
	logIn();
	std::string zip = folder.path + "build.zip", bad = folder.path + "bad.zip";
	test::makeZip(zip, {{"res/tables/client/cheat_args.json", R"({"echo": "{val='new'}"})"}});
	test::makeZip(bad, {{"../escaped.txt", "out"}});
	// Answers with bad.zip when the request contains "bad", otherwise with build.zip; the path in
	// the address thus chooses the archive.
	test::WebServer web{[&](const std::string &request) {
		return test::WebServer::ok(engine::files().read(request.find("bad") != request.npos ? bad : zip));
	}};
	auto fetch = [&](const char *path) {
		developer::testBuilds::fetch(web.url(path), gReplaceType::version);
		EXPECT_TRUE(waitUntil([&] { return !toast().empty(); }, web));
		std::string told = toast();
		// The toast has to be gone before the next fetch, which would otherwise take this old one
		// for its own answer. Its text was copied beforehand.
		wait(3);
		return told;
	};
	EXPECT_EQ(fetch("/all.zip"), "更新完成");
	EXPECT_TRUE(engine::localSettings().getItem(developer::testBuilds::banned).toBool());
	EXPECT_EQ(gConfig->getClientTable("cheat_args")["echo"].toText(), "{val='new'}");
	developer::testBuilds::clear(gReplaceType::person); // another one's
	EXPECT_EQ(gConfig->getClientTable("cheat_args")["echo"].toText(), "{val='new'}");
	// Clearing under the type it was fetched with takes the data away, and the game's own table is
	// read again.
	developer::testBuilds::clear(gReplaceType::version);
	EXPECT_NE(gConfig->getClientTable("cheat_args")["echo"].toText(), "{val='new'}");
	EXPECT_TRUE(fetch("/bad.zip").starts_with("解压失败"));
	EXPECT_FALSE(engine::files().isFileExist(engine::files().writablePath() + "escaped.txt"));
}

TEST_F(PanelToolsTest, TheStripSendsUntilItIsStoppedOrGone)
{
	logIn();
	// One function both shows and removes the strip: this call brings it up, the same call further
	// down takes it away.
	developer::switchStrip();
	wait(0.2);
	auto gold = [this] { return has(ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD); };
	int64_t before = gold();
	tap("cheatOffHand/btnSwitch");
	wait(0.3);
	press(*actor().find("cheatOffHand"), "定时发送请求");
	wait(2);
	// The running timer brings in about 10 gold within the two seconds. The tolerance of 2 allows
	// for a request falling just inside or outside them.
	EXPECT_NEAR(double(gold() - before), 10, 2);
	developer::switchStrip();
	wait(0.5);
	// Read anew half a second after the strip has gone, so that a request still under way is not
	// mistaken for one sent later.
	before = gold();
	wait(2);
	EXPECT_EQ(gold(), before);
}

TEST_F(PanelToolsTest, ProductionIsAddedEndedAndFetched)
{
	constexpr int64_t material = 225010001, product = 242010011;
	logIn();
	server().player("player")->give({{ResourceTypeEnum::ITEM, material, 100}});
	wait(0.5);
	// Counted after the gift has arrived, so that the 100 pieces do not blur what production takes
	// and gives.
	int64_t materials = has(ResourceTypeEnum::ITEM, material), products = has(ResourceTypeEnum::ITEM, product);
	open("testProduce");
	tap("btnAdd"), wait(0.3);
	tap("btnAdd"), wait(0.3);
	// The first number counts what is in production, the second what is finished: two are added
	// here, and after one is cancelled and the other ended it reads 0 / 1.
	EXPECT_EQ(text("labCount"), "2 / 0");
	tap("btnCancel"), wait(0.3);
	// After two were added and one cancelled, 50 pieces in all remain spent.
	EXPECT_EQ(has(ResourceTypeEnum::ITEM, material), materials - 50);
	tap("btnOver"), wait(0.3);
	EXPECT_EQ(text("labCount"), "0 / 1");
	tap("btnGetReward"), wait(1);
	EXPECT_EQ(has(ResourceTypeEnum::ITEM, product), products + 1);
}

TEST_F(PanelToolsTest, AnybodysRankIsFound)
{
	logIn();
	open("testUniversalRank");
	EXPECT_FALSE(isShown("labAcitivityNoOpen"));
	tap("btnQuery");
	EXPECT_EQ(toast(), "未输入玩家ID");
	// The player's own id is looked up, so that rank, place and score can be compared with what
	// the screen already shows for oneself.
	type("EditBox", text("labMyID"));
	tap("btnQuery");
	wait(0.5);
	EXPECT_EQ(text("labPlayerRank"), text("labMyRank"));
	EXPECT_EQ(text("labPlayerRank1"), text("labMyRank1"));
	EXPECT_TRUE(text("labMyRank1").starts_with("top ")) << "as players read a place that is so far away";
	EXPECT_EQ(text("labPlayerScore"), text("labMyScore"));
	EXPECT_GT(std::stoi(text("labUserCount")), 100); // also those beyond the list
}

// A story's step is changed while it is shown, and the next one comes as it is.
TEST_F(PanelToolsTest, StoriesPlayByTheirIdsAndCanBeTried)
{
	logIn();
	open("testGuideView");
	tap("btnPlayGuide");
	EXPECT_EQ(toast(), "无效ID");
	// An empty box and a number that belongs to no guide are told apart by their toasts.
	type("boxID", "12345678");
	tap("btnPlayGuide");
	EXPECT_EQ(toast(), "无该引导");
	type("boxID", "4011");
	tap("btnPlayPlot");
	ASSERT_TRUE(waitFor("testGuideDebugNode"));
	wait(0.5);
	// A filled box shows that the tool has loaded the step now playing.
	EXPECT_NE(typed("testGuideDebugNode/image"), "");
	tap("btnHide");
	EXPECT_FALSE(isShown("nodeRows"));
	// Hiding the rows must not end the story underneath.
	EXPECT_TRUE(gGameGuide->hasPlot());
}

// Word by word: each frame but the last has all four tags.
TEST_F(PanelToolsTest, ATypewriterKeepsStylesWhole)
{
	test::pressPanelButton(developer::CheatGroup::programmers, "富文本打字");
	std::vector<std::string> frames;
	for (const std::string &line : lines())
		if (line.starts_with("resultArray "))
			frames.push_back(line.substr(12));
	// Stops the test when there are fewer frames, since the lines below reach for the sixth and
	// seventh.
	ASSERT_EQ(frames.size(), 7u);
	// The sixth frame has just the two characters before the first tag, yet both pairs of tags
	// stand complete, though empty. The seventh has no text at all.
	EXPECT_EQ(frames[5], "我是%{sgold03}%{/sgold03}%{sgold03}%{/sgold03}");
	EXPECT_EQ(frames[6], "");
}

TEST_F(PanelToolsTest, SmallGamesBeginFromThePanel)
{
	logIn();
	test::pressPanelButton(developer::CheatGroup::testers, "小游戏-画线救狗狗");
	EXPECT_TRUE(waitFor("TinySaveDogView"));
}

TEST_F(PanelToolsTest, ATeamIsAskedForOnlyWithAllFields)
{
	logIn();
	open("testTeamAssist");
	// Confirming with empty boxes brings a toast. All five boxes are then filled before the second
	// try, which must open the selection of troops.
	tap("btnConfirm");
	EXPECT_EQ(toast(), "检查是否有未填项");
	for (auto [box, value] : {std::pair("boxStar", "5"),
							  {"boxFaction", "4,2,3,1,5"},
							  {"boxTeamType", "1"},
							  {"boxPlayerID", "1000003"},
							  {"boxAssistID", "1000003_2"}})
		type(box, value);
	tap("btnConfirm");
	EXPECT_TRUE(waitFor("AssistTroopSelectView"));
}
