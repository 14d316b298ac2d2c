/*
 * Starts the game as if on an Android phone and checks which expansion file is handed to the
 * platform. The constructor writes the package's description and the file that the host serves;
 * startPhone() then replaces the native calls and restarts the client. The path that the game
 * hands over ends up in used, which is what both tests wait for.
 */
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"
#include "server/FileHost.h"
#include "support/Game.h"

using namespace game;

namespace {

// An Android phone's build whose store has a large file for it.
struct ExpansionTest : test::Game {
	// The base has already started a game. It is ended first, so that the next start reads the
	// files written here.
	ExpansionTest()
	{
		end();
		std::string content(300000, 'o');
		engine::files().write(folder.path + "host/obb/main.obb", content);
		// The path is relative to the host's folder, and sum and size are taken from the very
		// content written there.
		Value file = Value::table({{"path", "obb/main.obb"}, {"md5", engine::md5(content)}, {"fileSize", content.size()}});
		write("hdpackage.json", Value::table({{"version", "7"}, {"modules", Value::list()}, {"expansion", file}}));
		write("res/settings/server.json", Value::table({{"resProductAddr", host.address()}}));
	}
	void write(const std::string &path, const Value &content)
	{
		engine::files().write(folder.path + "updatePackage/" + path, engine::Json::encode(content));
	}
	void startPhone()
	{
		start();
		engine::device().platform = "android";
		// Answers in place of the phone: only the two questions get a value, and other calls get
		// an empty result.
		engine::device().native = [this](auto &, auto &method, const Value &arguments) -> engine::DeviceFacts::Native {
			if (method == "initApkExpansionPackage")
				used = arguments.at(1).toText();
			return method == "isUseObb" ? engine::DeviceFacts::Native{true, true}
				   : method == "isBeta" ? engine::DeviceFacts::Native{true, false}
										: engine::DeviceFacts::Native{};
		};
		client->restart(); // the game begins on the phone
		client->frame(0.02);
	}
	bool comes(const char *screen)
	{
		// The host is handed over because it has to serve its file while the game waits for the
		// screen.
		return waitUntil([&] { return isShown(screen); }, host);
	}
	std::string used;
	server::FileHost host{folder.path + "host"};
};

} // namespace

TEST_F(ExpansionTest, TheStoresFileComesBeforeTheLogin)
{
	// The host gives nothing at first, so the first try ends in the second message. Once it obeys,
	// the same button fetches the file.
	host.obey("busy");
	startPhone();
	ASSERT_TRUE(comes("CommonSysMsgBox"));
	wait(0.5);
	EXPECT_EQ(text("CommonSysMsgBox/labTitle"), "Files are missing");
	tap("CommonSysMsgBox/btnDefine");
	// Gives the tapped box time to go, or the wait below could be met by the old one.
	wait(0.5);
	ASSERT_TRUE(comes("CommonSysMsgBox"));
	wait(0.5);
	EXPECT_EQ(text("CommonSysMsgBox/labTitle"), "Nothing has arrived");
	host.obey("well");
	tap("CommonSysMsgBox/btnDefine");
	wait(0.5);
	ASSERT_TRUE(comes("CommonSysMsgBox"));
	wait(0.5);
	tap("CommonSysMsgBox/btnDefine");
	EXPECT_TRUE(waitUntil([&] { return !used.empty(); }, host));
	EXPECT_EQ(used, folder.path + "obb/main.obb");
}

TEST_F(ExpansionTest, ItMayComeWithinTheGame)
{
	// Replaces the constructor's settings, so no host is named any more and the file has to come
	// from the game's own resources.
	write("res/settings/server.json", Value::table({{"gDF_USE_AAB", true}}));
	startPhone();
	EXPECT_TRUE(waitUntil([&] { return !used.empty(); }));
	EXPECT_EQ(used, "res/obbres.mp3");
}
