/*
 * Starts the whole client on a folder where an update has brought a list of large files, and looks
 * at what it keeps, deletes or refuses. The former list lies in hdPackage/last_hdpackage.json and
 * the new one in updatePackage/hdpackage.json. Both matter at the start, so a test writes them
 * first, calls start() and then asks gGameHDRes.
 */
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "support/Game.h"

using namespace game;

namespace {

// A client built without its large files, and a list of them that an update has brought.
struct HDResTest : test::Game {
	HDResTest()
	{
		// The base has already started a client. It is ended here, so that the next start() finds
		// these settings.
		end();
		write("updatePackage/res/settings/server.json", R"({"LOWD_PACKAGE": 1})");
	}
	void write(const std::string &path, const std::string &text) { engine::files().write(folder.path + path, text); }
	std::string read(const std::string &path) { return engine::files().read(folder.path + path); }
	// The digest is made from the content given here, so a file on the disk fits its entry only if
	// the test writes that same content.
	static Value file(const std::string &path, const std::string &content, const std::string &image = {})
	{
		return Value::table({{"module", path},
							 {"path", path},
							 {"md5", engine::md5(content)},
							 {"resType", 1},
							 {"priority", 2},
							 {"imgPath", image}});
	}
	void writeList(const std::string &path, const std::string &version, const engine::ValueList &modules)
	{
		// The version serves as the list's digest too, so lists of different versions differ in
		// both.
		write(path, engine::Json::encode(Value::table({{"version", version}, {"md5", version}, {"modules", modules}})));
	}
};

} // namespace

TEST_F(HDResTest, FilesOfAFormerListGoAndNoneOutside)
{
	// Cloned before the files are set, so that "empty" stays an archive without any.
	Value archive = file("pets.zip", "zip"), empty = archive.clone();
	archive.set("resType", UpdateDef::HDResType::Zip);
	archive.set("files", Value::list({file("pets/dog.png", "dog"), file("pets/cat.png", "cat")}));
	empty.set("resType", UpdateDef::HDResType::Zip);
	empty.set("module", "empty");
	Value same = file("ui/same.png", "same");
	// Against the new list, sheet.plist has another digest and gone.png is no longer named, while
	// the entry of same.png is equal in both.
	writeList("hdPackage/last_hdpackage.json", "1",
			  {same, file("ui/sheet.plist", "former", "ui/sheet.png"), file("ui/gone.png", "gone")});
	writeList("updatePackage/hdpackage.json", "2",
			  {same, file("ui/sheet.plist", "newer", "ui/sheet.png"), archive, empty, file("../../outside.png", "x"),
			   file("ui/b.plist", "b", "/etc/passwd")});
	// half.png.HD is named by neither list.
	for (const char *path : {"ui/same.png", "ui/sheet.plist", "ui/sheet.png", "ui/gone.png", "ui/half.png.HD"})
		write(std::string("hdPackage/") + path, "here");
	write("outside.png", "mine");

	start();
	ASSERT_TRUE(waitFor("btnStart"));
	EXPECT_TRUE(gGameHDRes->initSuccess);
	EXPECT_EQ(gGameHDRes->getVersion(), "2");
	EXPECT_EQ(read("hdPackage/ui/sheet.plist") + read("hdPackage/ui/sheet.png") + read("hdPackage/ui/gone.png") +
				  read("hdPackage/ui/half.png.HD"),
			  "");
	EXPECT_EQ(read("outside.png"), "mine");
	EXPECT_EQ(read("hdPackage/last_hdpackage.json"), read("updatePackage/hdpackage.json"));
	// its entry hadn't changed, but the file is not what the list says: the check of all files has found that
	EXPECT_EQ(read("hdPackage/ui/same.png"), "");
	EXPECT_EQ(gPexToSDK->argsOf(MethodName_CrashFirebase_reportLog).size(), 1u);
	EXPECT_FALSE(engine::localSettings().getItem("hdres_verify_flag-bool"));

	for (const char *refused : {"empty", "../../outside.png", "ui/b.plist"})
		EXPECT_EQ(gGameHDRes->getModuleInfo(refused), nullptr);
	// A name that isn't in the list counts as downloaded.
	EXPECT_TRUE(gGameHDRes->isModuleDownloaded("nobody knows it"));
	write("hdPackage/pets/dog.png", "dog");
	// One of the archive's two files is still missing.
	EXPECT_FALSE(gGameHDRes->isModuleDownloaded("pets.zip"));
	write("hdPackage/pets/cat.png.HD", "cat");
	// The call above may have looked for the cat before it was written, and a remembered miss
	// would hide it now.
	engine::files().purgeCachedEntries();
	EXPECT_TRUE(gGameHDRes->verifyModuleFiles("pets.zip"));
	// It is as long as "cat", so the length can't tell them apart and the digest has to.
	write("hdPackage/pets/cat.png.HD", "rat");
	EXPECT_FALSE(gGameHDRes->verifyModuleFiles("pets.zip"));
}

TEST_F(HDResTest, AListThatCantBeReadGivesWayToTheInstalledOne)
{
	// The first is cut off, the second lacks its modules, and the third is no table at all.
	for (const char *list : {"{\"version\": \"2\", \"modules\"", "{\"version\": \"2\"}", "[]"}) {
		write("updatePackage/hdpackage.json", list);
		start();
		ASSERT_TRUE(waitFor("btnStart"));
		EXPECT_TRUE(gGameHDRes->initSuccess);
		EXPECT_EQ(gGameHDRes->getVersion(), "1.0.001") << list;
		end();
	}
	// The loop has left the client ended.
	start();
}

TEST_F(HDResTest, FilesThatNobodyAskedForComeOnACostFreeConnectionAlone)
{
	start();
	ASSERT_TRUE(waitFor("btnStart"));
	struct {
		engine::DeviceFacts::Connection connection;
		bool isClosed, isPaused;
	} cases[] = {{engine::DeviceFacts::mobile, false, true},
				 {engine::DeviceFacts::wifi, true, true},
				 {engine::DeviceFacts::wifi, false, false},
				 {engine::DeviceFacts::none, false, true}};
	for (auto &[connection, isClosed, isPaused] : cases) {
		engine::device().connection = connection;
		engine::localSettings().setItem("gamehdres_autodownload_close-bool", isClosed);
		// Connection and setting change under a running client, which has to look at them anew for
		// each case.
		gGameHDRes->checkWifiAutoDown();
		EXPECT_EQ(gGameHDRes->isAutoDownPause(), isPaused) << connection << isClosed;
	}
}
