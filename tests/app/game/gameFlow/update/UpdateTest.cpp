/*
 * Updates a real client from a web server inside the test, and checks what it then runs, refuses
 * or takes back. offer() packs the files and prepares the service's answer; start() makes the
 * client ask for it, fetch the package, unpack it and start afresh; box() serves both sides until
 * the login screen or a message stands there. The server reads check, version and package at each
 * request, so they must be set before the client asks. FailedUpdateTest moves the settings out of
 * the update's folder, so that a client which drops an update still knows where to ask for the
 * next one.
 */
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/update/GameFileMgr.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "engine/files/Codes.h"
#include "engine/files/InstalledUpdate.h"
#include "engine/files/Json.h"
#include "engine/files/Overlay.h"
#include "engine/files/Patch.h"
#include "engine/files/localSettingRead.h"
#include "support/Complaints.h"
#include "support/Game.h"
#include "support/WebServer.h"
#include "support/ZipFile.h"

#include <csignal>
#include <sys/resource.h>

using namespace game;
using UpdateDef::VersionUpdateType;

namespace {

// A desktop client that is updated like a phone's, by a web server of the test's own.
struct UpdateTest : test::Game {
	UpdateTest()
	{
		end();
		// The first address answers 404, so the client has to go on to the second, whose five
		// places it fills in. ipWhite is the same address that offer() gives as client_ip.
		std::string settings =
			engine::Json::encode(Value::table({{"gDF_UpdateOnMac", true},
											   {"updateAddr", Value::list({web.url("/gone"), web.url("/check?%s/%s/%s/%s/%s")})},
											   {"ipWhite", "10.0.0.9"}}));
		engine::files().write(folder.path + "updatePackage/res/settings/server.json", settings);
	}
	std::string box()
	{
		// An EXPECT, because an ASSERT can't leave a function that returns a value. Passing web
		// lets the server answer while the client is waited for.
		EXPECT_TRUE(waitUntil([&] { return isShown("CommonSysMsgBox") || isShown("UpdateView") || isShown("btnStart"); }, web));
		wait(0.5);
		// The login button decides: if it is there, a box or view that is shown as well isn't
		// read.
		return isShown("btnStart") ? "login"
								   : text(isShown("UpdateView") ? "UpdateView/labDescribe" : "CommonSysMsgBox/labDescribe");
	}
	// Size and digest are taken from the finished zip, so a test that changes package afterwards
	// makes it unfit for its own answer. The version goes into the answer here, so a new one must
	// be set before the call.
	void offer(const std::vector<std::pair<std::string, std::string>> &files)
	{
		test::makeZip(folder.path + "new.zip", files);
		package = engine::files().read(folder.path + "new.zip");
		check = R"({"client_ip": "10.0.0.9", "v": ")" + version + R"(", "data": {"url": ")" + web.url("/package") +
				R"(", "size": )" + std::to_string(package.size()) + R"(, "md5": ")" + engine::md5(package) + R"("}})";
	}

	// The login screen of the newer version, as what it has more than that one.
	static std::pair<std::string, std::string> patchOf(const std::string &former)
	{
		// A patch fits just the state it was made from, so former must be exactly what the client
		// has installed. The added label is how a test sees that the patch was applied.
		return {"res/" + screen + ".patch", engine::makePatch(former, former + "  Label txtNewer text=\"II\"\n")};
	}

	inline static const std::string unusable =
		"The update can't be used. You play on with what was installed, and the next update comes by itself.";
	inline static const std::string screen = "layouts/login/QXLoginView.layout";
	std::string check = "{}", package, asked, version = "1.11.002";
	int packagesSent = 0;
	// Declared after the strings that its handler reads, so that it is destroyed before them.
	test::WebServer web{[this](const std::string &request) {
		if (request.starts_with("GET /check")) {
			// "GET /check?" has 11 characters, so the query begins at 11 and ends before the next
			// space: "GET /check?ios/1 HTTP/1.1" gives "ios/1".
			asked = request.substr(11, request.find(' ', 5) - 11);
			// Once the client names the offered version as its own, nothing new is offered;
			// otherwise it would update again after each fresh start. The slashes keep a part of a
			// longer number from matching.
			return test::WebServer::ok(request.find("/" + version + "/") == request.npos ? check : "{}");
		}
		if (!request.starts_with("GET /package"))
			return test::WebServer::ok("no", "404 Not Found");
		// Lets a test tell a package that was fetched again from one that was kept.
		packagesSent++;
		return test::WebServer::ok(package);
	}};
};

// The same, with settings that came with the game, so that they stay when an update goes.
struct FailedUpdateTest : UpdateTest {
	FailedUpdateTest()
	{
		std::string name = folder.path + "installed/settings/server.json";
		// The base has written its settings into the update's folder. Moved here, they belong to
		// the installed game and outlive the update.
		std::filesystem::rename(folder.path + "updatePackage/res", folder.path + "installed");
		Value settings = engine::Json::decode(folder.files.read(name)).value;
		settings.set("ip", ""); // a kingdom of its own, to enter it
		folder.files.write(name, engine::Json::encode(settings));
		engine::overlayPackagedFiles(folder.path + "installed");
	}
	~FailedUpdateTest() override
	{
		// The client may still read from the overlay, so it ends first. The overlay isn't part of
		// the fixture and would otherwise reach into the next test.
		end();
		engine::overlayPackagedFiles("");
	}
	std::string installed(const std::string &name)
	{
		// A file in the overlay hides the game's own one, so it is looked for first.
		std::string own = folder.path + "installed/" + name;
		return folder.files.read(folder.files.isFileExist(own) ? own : name);
	}
	std::string half(const std::string &name)
	{
		std::string text = installed(name);
		// A JSON object that is cut in the middle is never closed, so it can't be read.
		return text.substr(0, text.size() / 2);
	}
	void answerBox()
	{
		tap("btnDefine");
		wait(0.5);
	}
	inline static const std::vector<std::string> files{"texts/en/common.json",         "settings/server.json",
													   "layouts/city/mainCity.layout", "tables/client/avatar/heroes.json",
													   "server/start/player.json",     "tables/server/item_base/shards.json"};
};

} // namespace

TEST_F(UpdateTest, ANewVersionIsFetchedUnpackedAndRunsAfterAFreshStart)
{
	offer({{"res/news.txt", "towers"}, patchOf(engine::files().read(screen))});
	// One start() covers both runs: the client updates, starts afresh and asks again before the
	// login screen comes.
	start();
	EXPECT_EQ(box(), "login");
	EXPECT_EQ(text("txtNewer"), "II");
	// This is the second question, asked after the update: the running version has become
	// 1.11.002, while 1.0.001 still stands in the fourth place.
	EXPECT_EQ(asked, "ios/1.11.002/qx/1.0.001/en");
	EXPECT_EQ(gGameUpdate->GAME_VERSION, "1.11.002");
	EXPECT_EQ(engine::files().read("news.txt"), "towers");
	EXPECT_EQ(packagesSent, 1);
	auto history = engine::files().readLines(folder.path + "updateHistory.log");
	ASSERT_EQ(history.size(), 1u);
	EXPECT_TRUE(history[0].starts_with("1.0.001->1.11.002(white): date: ")) << history[0];

	// a newer client out of the store: what the update has brought would hide its files
	engine::files().write("updatePackage/version.manifest", R"({"version": "0.9.001"})");
	end();
	start();
	// Read at once after the start, before the update has been removed.
	EXPECT_EQ(gGameUpdate->getVersion(), "0.9.001");
	wait(0.5);
	EXPECT_EQ(gGameUpdate->getVersion(), "999.99.001"); // the settings of this test are gone, too
	EXPECT_EQ(engine::files().read("news.txt"), "");
}

TEST_F(UpdateTest, APackageOfADevelopersOwnStandsInForTheOneThatIsOffered)
{
	offer({{"res/news.txt", "towers"}});
	std::string settings = folder.path + "updatePackage/res/settings/server.json";
	// Decoded and written back, so that the update's address and the other settings of the fixture
	// stay.
	Value changed = engine::Json::decode(engine::files().read(settings)).value;
	changed.set("gDF_DownZipFile", folder.path + "new.zip");
	engine::files().write(settings, engine::Json::encode(changed));
	start();
	EXPECT_EQ(box(), "login") << "it isn't offered for ever";
	EXPECT_EQ(gGameUpdate->GAME_VERSION, "1.11.002");
	EXPECT_EQ(engine::files().read("news.txt"), "towers");
	EXPECT_EQ(packagesSent, 0);
}

TEST_F(UpdateTest, DamagedPackagesAreNeverUsed)
{
	// The answer keeps the size and digest of the whole package, and half of it fits neither.
	offer({{"res/news.txt", "towers"}});
	package.resize(package.size() / 2);
	start();
	EXPECT_EQ(box(), "The download has failed.");
	EXPECT_EQ(gGameUpdate->GAME_VERSION, "1.0.001");

	// This package arrives whole, but one of its names leads out of the folder. It is refused
	// altogether, so news.txt isn't there either.
	offer({{"res/news.txt", "towers"}, {"../../outside.txt", "x"}});
	tap("btnDefine");
	// Gives the old box time to go, or box() would read it again.
	wait(0.5);
	EXPECT_EQ(box(), unusable);
	EXPECT_EQ(engine::files().read("news.txt"), "");
	EXPECT_FALSE(std::filesystem::exists(folder.path + "../outside.txt"));

	std::string foreign = folder.path + "foreign.txt"; // a patch would make a file of the game out of it
	engine::files().write(foreign, "private");
	offer({{"res/news.txt", "towers"}, {"res/" + foreign + ".patch", engine::makePatch("private", "private!")}});
	end();
	start();
	EXPECT_EQ(box(), unusable);
	EXPECT_EQ(engine::files().read("news.txt"), "");
	// Without its leading slash the path is a relative one, under which a patched copy would lie
	// among the game's files.
	EXPECT_EQ(engine::files().read(foreign.substr(1)), "");
}

TEST_F(FailedUpdateTest, WhatIsDamagedOnTheDiskIsToldAndUnpackedAgain)
{
	std::vector<std::pair<std::string, std::string>> whole{{"res/news.txt", "towers"}};
	// The package carries the installed files byte for byte, so half of the installed size is also
	// half of the unpacked one.
	for (auto &name : files)
		whole.emplace_back("res/" + name, installed(name));
	offer(whole);
	start();
	EXPECT_EQ(box(), "login");
	for (auto &name : files) {
		SCOPED_TRACE(name);
		end();
		// Cut while no client runs, so the damage is met at the next start.
		std::filesystem::resize_file(folder.path + "updatePackage/res/" + name, half(name).size());
		start();
		EXPECT_EQ(box(), unusable);
		// The whole update has stepped back, not just the damaged file.
		EXPECT_EQ(engine::files().read("news.txt"), "");
		answerBox();
		EXPECT_EQ(box(), "login");
		EXPECT_EQ(engine::files().read("news.txt"), "towers");
	}
	// After each damage the update came back from the package that was kept, without another
	// download.
	EXPECT_EQ(packagesSent, 1);
	logIn();
	end();
	start();
	EXPECT_EQ(box(), "login");
}

TEST_F(FailedUpdateTest, DamagedSettingsAndTextsOfTheGameItselfKeepNobodyOut)
{
	test::expectComplaint("missing text");
	for (std::string name : {"settings/server.json", "texts/en/common.json"})
		folder.files.write(folder.path + "installed/" + name, half(name));
	start();
	// The texts are damaged too, so the box shows the number of its text instead of words.
	EXPECT_EQ(box(), "140244") << "it tells of the settings, as well as it can";
	answerBox();
	logIn();
}

TEST_F(FailedUpdateTest, ACityThatCantOpenIsTold)
{
	// Read before the damage, because installed() would give the cut file afterwards.
	std::string table = "tables/client/main_ui.json", whole = installed(table);
	test::expectComplaint(table);
	folder.files.write(folder.path + "installed/" + table, half(table));
	start();
	EXPECT_EQ(box(), "login");
	tap("btnStart");
	ASSERT_TRUE(waitFor("CommonSysMsgBox", 20));
	EXPECT_TRUE(text("CommonSysMsgBox/labDescribe").starts_with("The game's rules can't be read"));
	// Put back before the box is answered, so that the next attempt finds the table whole.
	folder.files.write(folder.path + "installed/" + table, whole);
	answerBox();
	EXPECT_EQ(box(), "login");
	logIn();
}

TEST_F(FailedUpdateTest, APackageWithASlipIsTriedOnceAndTheNextOneIsTaken)
{
	offer({{"res/news.txt", "towers"}});
	start();
	EXPECT_EQ(box(), "login");
	logIn(); // it has proved itself
	wait(5);
	int sent = 1;
	// Runs the client twice on the same offer. The first run fetches the package, refuses it and
	// adds 1 to sent; the second has to reach the login without a box or a download. So sent goes
	// from 1 to 2 and stays there until the next package.
	auto isTriedOnce = [&] {
		for (bool isNew : {true, false}) {
			end();
			start();
			EXPECT_EQ(box(), isNew ? unusable : "login");
			EXPECT_EQ(engine::files().read("news.txt"), "towers") << "the update before is still there";
			sent += isNew;
			EXPECT_EQ(packagesSent, sent);
			if (isNew)
				answerBox();
			EXPECT_EQ(box(), "login");
		}
	};
	// Newer than the 1.11.002 that runs, so the server offers it. The packages below share this
	// number and yet each is fetched once: what is refused is the package, not the version.
	version = "1.11.003";
	for (std::string name : {"texts/en/common.json", "layouts/city/mainCity.layout", "server/start/player.json"}) {
		SCOPED_TRACE(name);
		offer({{"res/news.txt", "dragons"}, {"res/" + name, half(name)}});
		isTriedOnce();
	}
	// This file can be read, so it has to be refused for what it says.
	offer({{"res/news.txt", "dragons"}, {"res/texts/en/new.json", R"({"140247": "twice"})"}});
	isTriedOnce();

	offer({{"res/news.txt", "dragons"}, {"res/tables/client/city_build.json", R"({"mainCity": 5})"}}); // whole, and wrong
	end();
	start();
	EXPECT_EQ(box(), "login");
	engine::InstalledUpdate().setEntering(true);
	// One entry into the city that was begun and not ended isn't held against the update; the
	// second one, marked below, is.
	EXPECT_FALSE(engine::InstalledUpdate().test()) << "the power may have been cut";
	engine::InstalledUpdate().setEntering(true);
	// An orderly end would not leave the folder as a crash does, so it is copied while the mark of
	// entering is set and put back after the end.
	std::filesystem::copy(folder.path + "updatePackage", folder.path + "dead", std::filesystem::copy_options::recursive);
	end();
	// The folder has to go first, as a directory can't be renamed onto one that isn't empty.
	std::filesystem::remove_all(folder.path + "updatePackage"); // as a program leaves it that dies there
	std::filesystem::rename(folder.path + "dead", folder.path + "updatePackage");
	start();
	EXPECT_EQ(box(), unusable);
	answerBox();
	EXPECT_EQ(engine::files().read("news.txt"), "towers");

	// The refusal of the package before doesn't stand in the way of a later one with the same
	// version.
	offer({{"res/news.txt", "knights"}});
	end();
	start();
	EXPECT_EQ(box(), "login");
	EXPECT_EQ(engine::files().read("news.txt"), "knights");
}

TEST_F(FailedUpdateTest, OneThatLetsNobodyInGivesWayAndIsRefusedTheSecondTime)
{
	// These settings hide the installed ones while the update is in use, so the client doesn't ask
	// for updates. When it gives way, the update's address is back.
	std::string settings = R"({"ip": "127.0.0.1", "port": 1})"; // where nobody listens, and no word of updates
	offer({{"res/news.txt", "towers"}, {"res/settings/server.json", settings}});
	start();
	for (int attempt = 1; attempt <= 2; attempt++) {
		// Each run reaches the login but no city. After the third, the next start drops the
		// update. Answering the box brings it back for the second attempt, and after three more
		// runs it stays away.
		for (int run = 1; run <= 3; run++) {
			EXPECT_EQ(box(), "login");
			EXPECT_EQ(engine::files().read("news.txt"), "towers");
			tap("btnStart");
			// Time for the connection to fail before the client is ended.
			wait(31);
			end();
			start();
		}
		EXPECT_EQ(box(), unusable);
		EXPECT_EQ(engine::files().read("news.txt"), "");
		answerBox();
	}
	EXPECT_EQ(box(), "login");
	EXPECT_EQ(engine::files().read("news.txt"), "");
	logIn();
}

// Its layouts may end without a line end, and a desktop has looked into its folders.
TEST_F(FailedUpdateTest, WhatWorkedStays)
{
	// Without its last character, the line end, the layout still has to count as whole.
	std::string layout = "updatePackage/res/" + screen, text = installed(screen);
	engine::files().write(layout, text.substr(0, text.size() - 1)); // an older client has unpacked it
	EXPECT_EQ(engine::InstalledUpdate().test().what, "");

	offer({{"res/news.txt", "towers"}, {"res/old.png", "drawn"}});
	start();
	EXPECT_EQ(box(), "login");
	logIn();
	wait(5);
	// Files that the update didn't bring are no damage.
	engine::files().write("updatePackage/res/.directory", "[Dolphin]");
	engine::files().write("updatePackage/res/layouts/.DS_Store", "");
	engine::files().remove("updatePackage/res/old.png");
	// A file of the update that is missing would count as damage, so whoever removes one on
	// purpose has to strike it from the record before the next start.
	engine::InstalledUpdate().forget({"old.png"});
	end();
	start();
	EXPECT_EQ(box(), "login");
	EXPECT_EQ(engine::files().read("news.txt"), "towers");
}

TEST_F(UpdateTest, APatchForAnotherFileLeavesItAndOffersOneRepair)
{
	std::string installed = engine::files().read(screen);
	engine::files().write(folder.path + "own.txt", "private"); // the player's, and no file of the game
	// The patch for the layout was made from a text with one more line end, so it doesn't fit. The
	// one for own.txt would fit the content, but that file isn't the game's, and it is reported in
	// the same way.
	offer(
		{{"res/news.txt", "towers"}, patchOf(installed + "\n"), {"res/own.txt.patch", engine::makePatch("private", "private!")}});
	start();
	engine::localSettings().setItem("System:LoginView:UserName-string", "mira");
	std::string settings = "settings/server.json";
	// The repair clears the update's folder, where the fixture's settings lie. Without this copy
	// the client would no longer know where to ask for updates.
	engine::files().write(folder.path + "installed/" + settings, engine::files().read(settings)); // a repair leaves these
	engine::files().addSearchPath(folder.path + "installed", true);
	EXPECT_EQ(box(), "Some files of the game are damaged. Repair them now? The game starts again afterwards.");
	EXPECT_EQ(engine::files().readLines("dspatchErrorRecord.log"),
			  (std::vector<std::string>{"res/" + screen + ".patch is for another state of the file",
										"res/own.txt.patch is for another state of the file"}));
	EXPECT_EQ(engine::files().read("news.txt"), "towers");
	// Compared as a bool, so that a failure doesn't print the whole layout.
	EXPECT_TRUE(engine::files().read(screen) == installed);
	tap("btnDefine");
	wait(0.5);
	EXPECT_EQ(box(), "login") << "the same update doesn't keep him out";
	EXPECT_EQ(engine::localSettings().getItem("System:LoginView:UserName-string"), "mira") << "his kingdom stays his";
	// The update is applied again after the repair, and its unfit patches don't bring up the
	// question a second time.
	EXPECT_EQ(engine::files().read("news.txt"), "towers");
}

TEST_F(UpdateTest, AFullDiskIsToldAndTheRunningVersionStays)
{
	// 20000 digests of 32 characters make 640000 bytes. Hex digits can be packed to about half at
	// best, so even the zip stays far above the limit of 100000.
	std::string noise;
	for (int i = 0; i < 20000; i++)
		noise += engine::md5(std::to_string(i));
	// Has to come before the limit, which holds for this whole process and would stop the test
	// from writing its own zip.
	offer({{"res/news.txt", noise}});
	rlimit former, small;
	getrlimit(RLIMIT_FSIZE, &former);
	// The hard limit stays as it was, so that the soft one can be raised again below.
	small = {100000, former.rlim_max}; // no file may grow beyond it
	// By default this signal ends the process. Ignored, it leaves a write that fails with an
	// error, which the client can tell of.
	auto signalled = std::signal(SIGXFSZ, SIG_IGN);
	setrlimit(RLIMIT_FSIZE, &small);
	start();
	EXPECT_EQ(box(), "There is not enough room on your device.");
	setrlimit(RLIMIT_FSIZE, &former);
	std::signal(SIGXFSZ, signalled);
	EXPECT_EQ(gGameUpdate->getVersion(), "1.0.001");
	EXPECT_EQ(engine::files().read("news.txt"), "");

	end(); // room has been made
	start();
	EXPECT_EQ(box(), "login");
	EXPECT_TRUE(engine::files().read("news.txt") == noise);
}

TEST_F(UpdateTest, WhatTheServiceSays)
{
	start();
	EXPECT_EQ(box(), "login");
	// The size is given as a string here and has to be taken all the same.
	std::string digest(32, 'a'), good = R"("data": {"url": "http://a/b", "size": "77", "md5": ")" + digest + R"("})";
	// The client runs 1.0.001. A package with a newer version is a small update with tipsV and a
	// forced one with miniV. One without a digest, with a path in its place or with a file address
	// is an error, not just "no update".
	struct {
		std::string answer;
		int type;
	} cases[] = {{"{}", VersionUpdateType::NOT_UPDATE},
				 {"{" + good + R"(, "v": "1.2.001", "tipsV": 1})", VersionUpdateType::SMALL_VERSION_UPDATE},
				 {"{" + good + R"(, "v": "1.2.001", "miniV": 1})", VersionUpdateType::BIG_VERSION_FORCE_UPDATE},
				 {R"({"tipsV": "2", "content": "Dragons!"})", VersionUpdateType::BIG_VERSION_RECOMMAND_UPDATE},
				 {"{" + good + "}", VersionUpdateType::UPDATE_ERROR},                  // would be applied for ever
				 {"{" + good + R"(, "v": "1.0.001"})", VersionUpdateType::NOT_UPDATE}, // this one runs
				 {"{" + good + R"(, "v": "1.12"})", VersionUpdateType::NOT_UPDATE},    // can't be told to be newer
				 {"{" + good + R"(, "v": "0.9.001"})", VersionUpdateType::NOT_UPDATE},
				 {R"({"v": "1.2.001", "data": {"url": "http://a/b"}})", VersionUpdateType::UPDATE_ERROR},
				 {R"({"v": "1.2.001", "data": {"url": "http://a/b", "md5": "../../../../../../../../../../etc/"}})",
				  VersionUpdateType::UPDATE_ERROR},
				 {R"({"v": "1.2.001", "data": {"url": "file:///etc/passwd", "md5": ")" + digest + R"("}})",
				  VersionUpdateType::UPDATE_ERROR},
				 {"[1, 2]", VersionUpdateType::UPDATE_ERROR},
				 {"<html>", VersionUpdateType::UPDATE_ERROR}};
	for (auto &tested : cases) {
		// The handler reads check at each request, and the client's 1.0.001 isn't the version it
		// looks for, so the answer goes out as it stands.
		check = tested.answer;
		std::optional<VersionAnswer> answer;
		// The flow runs inside the client and fills answer from there, so the loop has to go on
		// being served until it has a value.
		gGameUpdate->call("test",
						  flow([&](Context &c) -> Flow<> { answer = co_await c.call("check", gGameUpdate->tabCheckUpdate()); }));
		EXPECT_TRUE(waitUntil([&] { return answer.has_value(); }, web));
		EXPECT_EQ(answer->versionUpdateType, tested.type) << tested.answer;
	}
}

TEST_F(UpdateTest, FilesAreWrittenInTheirOrder)
{
	start();
	EXPECT_EQ(box(), "login");
	std::string told;
	std::optional<bool> waited;
	// All of them write the same file, so its last content shows which write came last.
	for (int i = 1; i <= 20; i++)
		gGameFileMgr->reqWriteFileAsync(*gGameFileMgr, {folder.path + "log.txt", std::to_string(i)},
										[&told, i](bool isSuccess) { told += isSuccess ? std::to_string(i) + " " : "failed "; });
	// The path leads out of the folder, so the callback gets false, but still in its turn after
	// the twenty.
	gGameFileMgr->reqWriteFileAsync(*gGameFileMgr, {"../outside.txt", "x"},
									[&](bool isSuccess) { told += isSuccess ? "written" : "refused"; });
	gGameFileMgr->call(
		"test", flow([&](Context &c) -> Flow<> { waited = co_await c.call("all", gGameFileMgr->tabWaitForWriteJobsEnd()); }));
	EXPECT_TRUE(waitUntil([&] { return waited.has_value(); }, web));
	EXPECT_EQ(told, "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 refused");
	EXPECT_EQ(engine::files().read(folder.path + "log.txt"), "20");

	// who waits is told, too, when the last callback fails
	test::expectComplaint("uncaught exception: a callback that fails");
	// Emptied, or the wait below would be content with the former result.
	waited.reset();
	gGameFileMgr->reqWriteFileAsync(*gGameFileMgr, {folder.path + "log.txt", "21"},
									[](bool) { throw std::runtime_error("a callback that fails"); });
	gGameFileMgr->call(
		"test", flow([&](Context &c) -> Flow<> { waited = co_await c.call("all", gGameFileMgr->tabWaitForWriteJobsEnd()); }));
	EXPECT_TRUE(waitUntil([&] { return waited.has_value(); }, web));
}
