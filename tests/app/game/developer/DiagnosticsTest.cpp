/*
 * Drives the diagnostic screens, the remote console, its client and the window for failed flows
 * inside a logged-in test game, and compares what they tell with expected text. Screens are opened
 * by name and given time to answer before a label is read. The two reminder tests need no login:
 * they call the calculating functions directly, one of them after writing the quiet hours into the
 * local settings. The last test counts living objects around ten minutes of play with each screen
 * open.
 */
#include "app/common/helpers/olderServices.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/developer/diagnostics/noticeSchedule.h"
#include "app/game/developer/panel/RemoteConsole.h"
#include "app/game/developer/panel/consoleClient.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/noticeModule.h"
#include "engine/files/Codes.h"
#include "engine/files/localSettingRead.h"
#include "engine/net/Tcp.h"
#include "engine/widget/EditBox.h"
#include "support/Complaints.h"
#include "support/Game.h"

#include <ctime>

using namespace game;

struct DiagnosticsTest : test::Game {
	void write(const char *box, const std::string &text)
	{
		// A failed ASSERT leaves this helper but not the test that called it; here it keeps the
		// cast from reaching a missing node. The cast itself is unchecked, so the path has to lead
		// to an EditBox.
		auto field = actor().find(box);
		ASSERT_TRUE(field) << box;
		static_cast<engine::EditBox &>(*field).setString(text);
	}
};

TEST_F(DiagnosticsTest, EachDumpTellsItsFeatureAndNoSecret)
{
	logIn();
	gUIMgr->showTip("testDataLog");
	wait(0.5);
	struct Case {
		const char *button, *told;
	} cases[] = {{"prisonTime", "囚犯"},     {"login", "是否认证:true"},  {"power", "总国力"},      {"synthesis", "预增面包数量"},
				 {"sevenDay", "登录天数"},   {"subscribe", "现在时间戳"}, {"videoNum", "视频数量"}, {"mainBtn", "限制数据"},
				 {"mainBtnAll", "systemID"}, {"popUp", "弹窗限制"},       {"mainPage", "轮播页"}};
	for (auto [button, told] : cases) {
		tap(std::string("testDataLog/") + button);
		wait(0.1);
		EXPECT_NE(text("testDataLog/labContent").find(told), std::string::npos)
			<< button << ": " << text("testDataLog/labContent");
	}
	write("testDataLog/editBox", "123456789"); // nothing has this id
	tap("testDataLog/mainBtn");
	wait(0.1);
	EXPECT_NE(text("testDataLog/labContent").find("没有配置"), std::string::npos);
	// An id without configuration adds its message to the dump and does not replace the usual
	// text.
	EXPECT_NE(text("testDataLog/labContent").find("限制数据"), std::string::npos);
	// A clone is changed and handed back, so the other login fields stay as they were. The dump
	// must then show *** in place of the token.
	Value info = gGameFlowContext->gameLogin->getLoginInfo().clone();
	info.set("sdkToken", "a secret");
	gGameFlowContext->gameLogin->setLoginInfo(info);
	tap("testDataLog/login");
	wait(0.1);
	EXPECT_EQ(text("testDataLog/labContent").find("a secret"), std::string::npos);
	EXPECT_NE(text("testDataLog/labContent").find("***"), std::string::npos);
}

// The latest line stands at the top.
TEST_F(DiagnosticsTest, SamplesTellWhatTheTaskMachineDoes)
{
	logIn();
	gUIMgr->show("testTabMachineSample");
	wait(0.5);
	struct Case {
		const char *sample;
		double seconds;
		// Read upwards, the first sample tells s1, s2, t2 and then final. The seconds must be
		// enough for a sample to finish, because the whole text is compared and a line still to
		// come would fail it.
		const char *told;
	} cases[] = {{"normal", 0.6, "final\nt2\ns2\ns1\n"},
				 {"event", 3.1, "final\ns2\ns1\n"},
				 {"output", 0.1, "final\noutput：ab12\ntab s2\nsTab s1\ntab s1\n"},
				 {"join", 1.1, "final\nj2\nsTab2 s3\nsTab1 s3\nsTab2 s1\nsTab1 s1\ntab s1\n"},
				 {"select", 1.1, "final\nj2\nsTab1 s3\nsTab2 s1\nsTab1 s1\ntab s1\n"},
				 {"notify", 0.6, "tab final\nsTab final\ntab event\nsTab event\nsTab s1\ntab s1\n"},
				 {"class_", 0.1, "tab final\nsTab baseTab s1\nsTab baseFunc\n"},
				 {"proxy", 2.1, "final\ntab s3\ntab s1\ntab_0 s1\n"}};
	for (auto [sample, seconds, told] : cases) {
		tap(std::string("testTabMachineSample/") + sample);
		wait(seconds);
		EXPECT_EQ(text("testTabMachineSample/labContent"), told) << sample;
	}
}

TEST_F(DiagnosticsTest, ALinkIsToldToBeWellSilentOrGone)
{
	logIn();
	gUIMgr->show("testEchoProtocol");
	wait(3.5);
	EXPECT_EQ(text("labVerdict"), "链路正常");
	EXPECT_TRUE(text("labCompared").ends_with("/0")) << text("labCompared"); // none was another one
	// Five such entries are added, this one and four by the loop, so that more than a single
	// answer is held back while the screen makes up its mind.
	server().add({.request = "cheat", .late = 600});
	for (int i = 0; i < 4; i++)
		server().add({.request = "cheat", .late = 600});
	wait(5);
	EXPECT_NE(text("labVerdict").find("没有回答"), std::string::npos) << text("labVerdict");
}

// The number that the server keeps is there again after the link has been cut; a second press comes from the new link.
TEST_F(DiagnosticsTest, AScreenFollowsTheServerOverABrokenLink)
{
	logIn();
	gUIMgr->show("testReconnectView");
	wait(0.3);
	tap("btnAddValue1");
	tap("btnAddValue2");
	wait(0.5);
	// Joining the labels checks both numbers at once: one press each has made the local value and
	// the server's value 1.
	EXPECT_EQ(text("lab1") + text("lab2"), "本地值:1服务端值:1");
	tap("btnReconnect");
	wait(8);
	EXPECT_EQ(text("lab2"), "服务端值:1");
	tap("btnAddValue2");
	wait(0.5);
	EXPECT_EQ(text("lab2"), "服务端值:2");
}

TEST_F(DiagnosticsTest, TheConsoleObeysItsOwnCommandsAlone)
{
	logIn();
	// No fixed port is asked for; the one in use is read from the console below, so the test does
	// not depend on a certain port being free.
	developer::RemoteConsole::open(0);
	wait(0.1);
	auto console = gGameFlowContext->getSub<developer::RemoteConsole>(developer::RemoteConsole::name);
	ASSERT_TRUE(console);
	engine::TcpClient peer;
	std::string heard;
	// Sends one line and gathers the answer until it ends in a newline. TCP keeps no message
	// bounds, so an answer may come in pieces; what was heard before is cleared first, or it would
	// be taken for part of this answer.
	auto say = [&](const std::string &line) {
		heard.clear();
		peer.send(line + "\n");
		EXPECT_TRUE(waitUntil([&] { return (heard += peer.receive().data).ends_with('\n'); }));
		return heard;
	};
	ASSERT_TRUE(waitUntil([&] { return peer.connect("127.0.0.1", console->port()); }));
	EXPECT_EQ(say("open/testResolution"), "\n");
	EXPECT_TRUE(isShown("testResolution"));
	EXPECT_EQ(say("open ../../etc/passwd"), "no screen is called ../../etc/passwd\n");
	// A nil takes up a place but yields no entry: 10101 comes out at 1, 1 and 10102 at 1, 3, while
	// 1, 2 is left out.
	EXPECT_EQ(say("convertToBoardData 10101,nil,10102"), "{{1, 1, 10101}, {1, 3, 10102}, }\n");
	EXPECT_NE(say("rm -rf /").find("open SCREEN"), std::string::npos);
	gGameFlowContext->stop(developer::RemoteConsole::name);
	wait(0.1);
	EXPECT_FALSE(engine::TcpClient().connect("127.0.0.1", 6666));
}

TEST_F(DiagnosticsTest, TheConsolesClientGreetsOpensAndTakesLeave)
{
	logIn();
	// The roles are turned round here: the test listens and the game connects to it.
	engine::TcpListener terminal;
	developer::consoleClient::connect(terminal.port());
	std::optional<engine::TcpClient> peer;
	// Once a peer is there the condition holds without calling accept again, which would overwrite
	// the connection.
	ASSERT_TRUE(waitUntil([&] { return peer || (peer = terminal.accept()); }));
	auto isTold = [&](const std::string &line) { return waitUntil([&] { return std::ranges::count(lines(), line) > 0; }); };
	// Of these, the last two open a screen, despite the extra part and the line end. A bare "open"
	// names no screen, and "show" is not the word that opens one. Each message is sent after the
	// one before has been logged, so that TCP cannot run two of them together.
	for (std::string said : {"open", "show/testDiskSpace", "open/testResolution/more", "open/testDataLog\r\n"}) {
		peer->send(said);
		ASSERT_TRUE(isTold("consoleClient received: " + said));
	}
	EXPECT_FALSE(gUIMgr->getByName("testDiskSpace"));
	EXPECT_TRUE(gUIMgr->getByName("testResolution") && gUIMgr->getByName("testDataLog"));
	wait(3);
	std::string heard;
	// Nothing was received from the peer before this, so the farewell has to be all that the
	// client has sent.
	EXPECT_TRUE(waitUntil([&] { return (heard += peer->receive().data) == "I'm consoleClient-------exit"; })) << heard;
	peer->close();
	EXPECT_TRUE(isTold("consoleClient:onClosed()"));
}

TEST_F(DiagnosticsTest, AFailedFlowIsToldInAWindowUntilOneHasEnough)
{
	test::expectComplaint("uncaught exception: it went wrong");
	logIn();
	engine::localSettings().setItem("Game:ReleaseAlertWindow-bool", true);
	// Each call starts a flow whose single step throws. Both failures are alike, so the window's
	// absence the second time comes from the cancel button pressed in between.
	auto fail = [] { gGameFlowContext->call("fails", Tab{{"s1", [] { throw std::runtime_error("it went wrong"); }}}); };
	fail();
	wait(0.5);
	ASSERT_TRUE(isShown("CommonSysMsgBox"));
	EXPECT_NE(text("CommonSysMsgBox").find("it went wrong"), std::string::npos);
	tap("CommonSysMsgBox/btnCancel"); // no more of them
	wait(0.5);
	fail();
	wait(0.5);
	EXPECT_FALSE(isShown("CommonSysMsgBox"));
}

// A reminder waits for the end of the time in which the player wants to be left alone; only its own hour counts, not the present
// one.
TEST_F(DiagnosticsTest, RemindersKeepTheQuietHours)
{
	// With quiet hours from 22 to 8, a reminder due at 27, three in the morning, is put off to 32,
	// eight o'clock; one due at 21 stays at 21. Hours from 1 to 6 lie within one day: they move 27
	// to 30 and leave 31 alone.
	struct Case {
		int start, end, now, due, shown; // hours; from 24 on the next day
	} cases[] = {{22, 8, 20, 27, 32}, {22, 8, 20, 23, 32}, {22, 8, 7, 23, 32},
				 {22, 8, 20, 21, 21}, {1, 6, 20, 27, 30},  {1, 6, 20, 31, 31}};
	// An hour of 24 or more has to run over into the next day, so that 27 becomes three o'clock on
	// the 11th; the differences below rest on it.
	auto hour = [](int of) { return engine::timeOf({.year = 2026, .month = 3, .day = 10, .hour = of}); };
	auto set = [](const char *name, const Value &value) {
		engine::localSettings().setItem(std::string("System:GameMessageView:NoDisturb") + name, value);
	};
	for (auto &one : cases) {
		set("-bool", true);
		set("Start-integer", hour(one.start));
		set("End-integer", hour(one.end));
		// Delays go in and come out counted from now: in the first case 27 - 20 = 7 hours go in
		// and 32 - 20 = 12 come out.
		EXPECT_EQ(NoticeModule::checkTime(double(hour(one.due) - hour(one.now)), hour(one.now)), hour(one.shown) - hour(one.now))
			<< one.due;
	}
	set("-bool", false);
	EXPECT_EQ(NoticeModule::checkTime(5, hour(23)), 5);
}

TEST_F(DiagnosticsTest, ACardIsRememberedOnItsLastDay)
{
	using developer::noticeSchedule::cardReminder;
	constexpr int64_t day = 86400;
	// Above one day the result is what exceeds it: a day and one second gives 1. Half a day or
	// nothing left gives 0, but exactly one day gives the whole day, so the boundary is a case of
	// its own.
	for (auto [left, reminded] : {std::pair(int64_t(0), 0.0), {day / 2, 0}, {day, day}, {day + 1, 1}})
		EXPECT_EQ(cardReminder(left), reminded) << left;
	EXPECT_GT(cardReminder(3 * day + 5), day);
}

TEST_F(DiagnosticsTest, TheCityAndItsButtonsGoAndComeBack)
{
	logIn();
	// Without this check, a menu that had not opened at all would pass for one hidden by the call
	// below.
	ASSERT_TRUE(isShown("MainMenuView"));
	ZadaDHideCurrentSceneViewAndMainUI();
	EXPECT_FALSE(isShown("MainCityView"));
	EXPECT_FALSE(isShown("MainMenuView"));
	ZadaDMainSceneShowView();
	EXPECT_TRUE(isShown("MainCityView"));
	EXPECT_TRUE(isShown("MainMenuView"));
}

// Ten minutes of the game's time each. What they cost meanwhile, ./dev bench --tools measures.
TEST_F(DiagnosticsTest, LeftOpenTheyKeepNothing)
{
	constexpr int townspeople = 200; // more are in the streets at one time than at another, at times by 100 objects
	logIn();
	// 1200 frames of half a second make the ten minutes; the client settles before anything is
	// counted.
	auto play = [&] {
		for (int i = 0; i < 1200; i++)
			client->frame(0.5);
		client->settle();
	};
	play(); // caches fill
	for (const char *screen : {"testDataLog", "testTabMachineSample", "testTabMachine", "testEchoProtocol",
							   "testPrintingNodeWPosView", "testResolution", "testTabMachineTreeGraph", "testSceneTreeGraph"}) {
		SCOPED_TRACE(screen);
		gUIMgr->showTip(screen);
		wait(0.5);
		gUIMgr->closeByName(screen, true); // what its first opening has loaded stays
		wait(1);
		// Counted with the screen closed, as at the end, so that the two numbers can be compared.
		// One object kept per frame would add 1200 and go well beyond the 200 allowed.
		int living = engine::Object::living();
		gUIMgr->showTip(screen);
		play();
		gUIMgr->closeByName(screen, true);
		wait(1);
		EXPECT_LT(engine::Object::living(), living + townspeople);
	}
}
