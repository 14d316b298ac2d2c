/*
 * Checks what stands between the program's start and the login: version checks, downloads,
 * announcements and the confirming of an account. Versions takes the place of the update service
 * through gGameUpdate and plays back prepared answers and download messages. The tests then read
 * the screen with box() and press its buttons. A test that starts the client again must call
 * versions() again, as the service hangs on the flow context of that run.
 */
#include "app/MyApp/MyApp.h"
#include "app/common/tabMachine/g_t.h"
#include "app/constdef/UpdateDef.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/JobSystem.h"
#include "support/Game.h"
#include "support/WebServer.h"

using namespace game;
using UpdateDef::DownLoaderErrorType;
using UpdateDef::UnzipErrorType;
using UpdateDef::VersionUpdateType;

namespace {

// A version service and downloads that go as the test says. The last answer stays.
class Versions : public GameUpdate {
public:
	std::deque<VersionAnswer> answers;
	std::deque<std::vector<Value>> downloads; // what each tells; the last is its result

	TabOf<VersionAnswer> tabCheckUpdate() override
	{
		// The answer is taken when the flow is made, not when it runs. With {small, newest} the
		// first check gets small and each later one newest.
		VersionAnswer answer = answers.front();
		if (answers.size() > 1)
			answers.pop_front();
		return flow([answer](Context &) -> Flow<VersionAnswer> { co_return answer; });
	}
	TabOf<Value> tabHotUpdate(Value) override
	{
		// Unlike the answers, each download is used up, so a test must provide one for every time
		// it is started.
		std::vector<Value> told = downloads.front();
		downloads.pop_front();
		return flow([told](Context &c) -> Flow<Value> {
			// Everything but the last entry is sent upward, 0.1 seconds apart, as a running
			// download would; the last is returned.
			for (size_t i = 0; i + 1 < told.size(); i++) {
				c.upwardNotify(told[i]);
				co_await g_t::delay(0.1);
			}
			co_return told.back();
		});
	}
};

struct UpdateGateTest : test::Game {
	Versions &versions(std::deque<VersionAnswer> answers)
	{
		auto &made = *gGameFlowContext->call<Versions>("versions").get();
		// Must be set before the gate asks for the version, so tests call this before they let
		// time pass.
		gGameUpdate = &made;
		made.answers = std::move(answers);
		return made;
	}
	std::string box()
	{
		// The second lets the next screen come up. The boxes are looked for before the login, and
		// an empty text means that none of them is shown.
		wait(1);
		for (const char *name : {"CommonSysMsgBox", "UpdateView"})
			if (isShown(name))
				return text(std::string(name) + "/labDescribe");
		return isShown("btnStart") ? "login" : "";
	}
	static Value told(const char *name, const char *event, const Value &response)
	{
		return Value::table({{"name", name}, {"jobEventName", event}, {"response", response}});
	}
};

const VersionAnswer newest, unknown{VersionUpdateType::UPDATE_ERROR},
	small{VersionUpdateType::SMALL_VERSION_UPDATE, "",
		  Value::table({{"downUrl", "http://example.com/a"}, {"downSize", 5 << 20}})};

} // namespace

TEST_F(UpdateGateTest, AsksAgainAfterAFailureAndLetsWhoIsUpToDatePass)
{
	// Five failures and then success: each press on the box must lead to exactly one new check, or
	// the count of boxes doesn't fit.
	versions({unknown, unknown, unknown, unknown, unknown, newest});
	for (int attempt = 1; attempt <= 5; attempt++) {
		EXPECT_EQ(box(), "We could not find out whether there is a new version.");
		tap("btnDefine");
	}
	EXPECT_EQ(box(), "login");
}

TEST_F(UpdateGateTest, AStoreVersionIsOfferedOrForced)
{
	versions({{VersionUpdateType::BIG_VERSION_RECOMMAND_UPDATE, "Dragons have come."}});
	EXPECT_EQ(box(), "Dragons have come.");
	tap("btnCancel");
	EXPECT_EQ(box(), "login");

	end();
	start();
	versions({{VersionUpdateType::BIG_VERSION_FORCE_UPDATE}});
	// The one answer stays, so the box returns after each press and there is no way around it. As
	// the answer brings no text, the client's own is shown.
	for (int press = 0; press < 3; press++) {
		EXPECT_EQ(box(), "The kingdom has grown. Please get the new version to play on.");
		tap("btnDefine");
	}
}

TEST_F(UpdateGateTest, ASmallUpdateIsFetchedAndStartsTheClientAnew)
{
	Value failed = told("DOWNLOAD_OVER", "", Value::table({{"code", 1}, {"downErrorCode", DownLoaderErrorType::NETWORK}}));
	Value half = told("DOWNLOAD_EVENT", "JOB_EVENT_PROGRESS", Value::table({{"progress", 2 << 20}, {"total", 5 << 20}}));
	Value patch = Value::table({{"errorCode", UnzipErrorType::dspacth}, {"errorMsg", "no such picture"}});
	auto &service = versions({small, small, newest});
	// The first download fails. The second reports 2 of 5 megabytes, then a patch that didn't fit,
	// and still ends with code 0, so the client starts anew and offers the repair.
	service.downloads = {
		{failed}, {half, told("UNZIP_EVENT", "JOB_EVENT_ERROR", patch), told("UNZIP_OVER", "", Value::table({{"code", 0}}))}};
	EXPECT_EQ(box(), "The download has failed.");
	auto *former = gGameFlowContext;
	tap("btnDefine");
	// Read without any wait, as the progress is told before the first delay and the next message
	// would replace it.
	EXPECT_EQ(text("txtTip"), "Fetching what is new (2M/5M)");

	EXPECT_EQ(box(), "Some files of the game are damaged. Repair them now? The game starts again afterwards.");
	EXPECT_NE(gGameFlowContext, former);
	// A mark to see whether the repair clears the settings; it must be gone afterwards.
	engine::localSettings().setItem("Game:Test-bool", true);
	tap("btnDefine");
	EXPECT_EQ(box(), "login");
	EXPECT_TRUE(engine::localSettings().getItem("Game:Test-bool").isNothing());
}

TEST_F(UpdateGateTest, WhatCantBeUnpackedIsToldAndOnlyAFullDiskEndsTheProgram)
{
	Value isFull = Value::table({{"errorCode", UnzipErrorType::insufficientMemory}});
	versions({small}).downloads = {{told("UNZIP_OVER", "", Value::table({{"code", 1}}))}};
	EXPECT_EQ(box(), "The update can't be used. You play on with what was installed, and the next update comes by itself.");
	tap("btnDefine");
	EXPECT_EQ(box(), "login");

	end();
	start();
	// The same ending as above, but the error told before it makes the difference: the button now
	// ends the program, and not before it is pressed.
	versions({small}).downloads = {
		{told("UNZIP_EVENT", "JOB_EVENT_ERROR", isFull), told("UNZIP_OVER", "", Value::table({{"code", 1}}))}};
	EXPECT_EQ(box(), "There is not enough room on your device to unpack.");
	EXPECT_FALSE(gApp->hasExited());
	tap("btnDefine");
	wait(0.5);
	EXPECT_TRUE(gApp->hasExited());
}

TEST_F(UpdateGateTest, AnAnnouncementIsReadBeforeTheLogin)
{
	int asked = 0; // the maintenance is over when it is asked for the third time
	test::WebServer maker([&](const std::string &) {
		return test::WebServer::ok(++asked < 3 ? R"({"title": "Maintenance", "html": "We build <b>towers</b>."})" : "{}");
	});
	gSvrConfig->announcePage = maker.url("/news");
	// Waiting this way also serves the page. A plain wait() doesn't, so after closing the view the
	// next question stays open until comes() runs again.
	auto comes = [&](const char *screen) { return waitUntil([&] { return isShown(screen); }, maker); };
	for (int time = 1; time <= 2; time++) {
		EXPECT_TRUE(comes("AnnouncementMaintainView"));
		EXPECT_EQ(text("AnnouncementMaintainView/txtTitle"), "Maintenance");
		EXPECT_FALSE(isShown("btnStart"));
		wait(0.5); // while it opens nothing closes it
		tap("AnnouncementMaintainView/btnClose");
		wait(0.5);
		EXPECT_FALSE(isShown("AnnouncementMaintainView")); // nobody has answered yet
	}
	EXPECT_TRUE(comes("btnStart"));
	// Two rounds of maintenance and the empty "{}" that lets the player through.
	EXPECT_EQ(asked, 3);
	EXPECT_EQ(box(), "login");
	wait(1);
	logIn();
}

TEST_F(UpdateGateTest, WhoHelpsSomebodyConfirmsTheAccountEachTime)
{
	auto set = [](const char *key, const Value &value) { engine::localSettings().setItem(key, value); };
	set("System:GameDevelopService-bool", true);
	engine::device().platform = "android"; // a phone's build for players
	// The first field is true for isBeta alone, and the value beside it is false.
	engine::device().native = [](auto &, const std::string &method, auto &) {
		return engine::DeviceFacts::Native{method == "isBeta", false};
	};
	engine::jobs().launchReloadPex();
	client->frame(0);
	// Comes after the reload, so that the service hangs on the context that runs from then on.
	versions({newest});
	set("System:LoginView:UserName-string", "tom");
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	wait(0.5);
	// The saved name isn't used straight away: the box shows it, and the login goes on when it is
	// confirmed.
	EXPECT_EQ(text("CommonSysMsgBox/labDescribe"), "please confirm your account info:\n\ntom");
	tap("CommonSysMsgBox/btnDefine");
	ASSERT_TRUE(waitFor("MainCityView"));
	EXPECT_EQ(gGameFlowContext->gameLogin->getLoginInfo()["account"].toText(), "tom");
}
