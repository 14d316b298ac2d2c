/*
 * Checks how a client with small art fetches finer pictures, films and music from a host and puts
 * them to use while the game runs. The fixture stops the client, writes the host's files and the
 * lists that describe them, and leaves it to each test to tell the host how to behave and then
 * call reach(). Showing a sprite or preparing a battle sets off the downloads, and waitUntil()
 * runs until they have had their effect. Sprites held by a test are let go before the client ends.
 */
#include "app/game/commonView/boxes/CommonDownloadView.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/art/Recipes.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/layout/Layouts.h"
#include "engine/net/JobSystem.h"
#include "server/FileHost.h"
#include "support/Game.h"
#include "support/ZipFile.h"

using namespace game;
using engine::md5;

namespace {

// A small client, and a host of its own with the finer pictures.
struct FinerArtTest : test::Game {
	FinerArtTest()
	{
		// The client that the base class has started must end first, since the lists written below
		// are meant for the next start.
		end();
		add("bg_view_1", UpdateDef::HDResStrategy::HdTex);
		add("bg_view_2", UpdateDef::HDResStrategy::HdTex, true);
		add("bg_view_3", UpdateDef::HDResStrategy::PlaceHolder);
		add("bg_view_4", UpdateDef::HDResStrategy::PlaceHolder);
		add("icon_hero_1", UpdateDef::HDResStrategy::HdTex, true);
		addFile(film, "media/vfx_item_40011.usm", UpdateDef::HDResType::Media,
				"vfx_item_40011 200x100 90\nvfx_item_40011 0x0\n  Sprite light picture=fx_glow_1\n");
		addFile("BGM", "Sound/BGM/BGM0001.wav", UpdateDef::HDResType::Sound, "a recording");
		// The lists are written after the calls above, as those fill modules and index.
		write("updatePackage/hdpackage.json", Value::table({{"version", "7"}, {"md5", "7"}, {"modules", modules}}));
		write("updatePackage/res/data/plist_config.json", index);
		write("updatePackage/res/settings/server.json", Value::table({{"LOWD_PACKAGE", 1}, {"resProductAddr", host.address()}}));
	}
	void write(const std::string &path, const Value &content)
	{
		engine::files().write(folder.path + path, engine::Json::encode(content));
	}
	// Draws a picture, puts it on the host and enters it in both lists: modules says what can be
	// fetched, and index which frame the file holds. A packed picture lies on the host just inside
	// its archive. Its module then carries the archive's path and md5, with the picture's own
	// entry under "files", so both can be checked.
	void add(const std::string &name, int strategy, bool isPacked = false)
	{
		engine::Recipes::Picture picture;
		recipes.draw(name, 2, picture);
		std::string path = "hd/" + name + ".png", png = engine::writePng(picture.pixels);
		Value file = Value::table({{"module", name}, {"path", path}, {"md5", md5(png)}, {"resType", 1}, {"priority", 1}});
		Value frame = Value::table({{"name", name}, {"width", picture.size.width}, {"height", picture.size.height}});
		index.set("hd/" + name, Value::table({{"path", path}, {"frames", Value::list({frame})}}));
		// A copy, because the strategy is set on the module further down and file may itself be
		// listed inside an archive's module.
		Value module = file.clone();
		if (isPacked) {
			std::string archive = folder.path + "host/hd/" + name + ".zip";
			engine::files().makeFolder(folder.path + "host/hd");
			test::makeZip(archive, {{path, png}});
			module = Value::table({{"module", name}, {"path", "hd/" + name + ".zip"}, {"priority", 1}});
			module.set("resType", UpdateDef::HDResType::Zip);
			module.set("md5", *engine::md5File(archive));
			module.set("files", Value::list({file}));
		} else {
			engine::files().write(folder.path + "host/" + path, png);
		}
		module.set("resStrategy", strategy);
		modules.push_back(module);
	}
	void addFile(const std::string &module, const std::string &path, int type, const std::string &content)
	{
		engine::files().write(folder.path + "host/" + path, content);
		modules.push_back(Value::table(
			{{"module", module}, {"path", path}, {"md5", md5(content)}, {"resType", type}, {"priority", 1}, {"resStrategy", 2}}));
	}
	// The assertions end just this method and not the calling test, which goes on even if the
	// start has failed.
	void reach()
	{
		start();
		ASSERT_TRUE(waitFor("btnStart"));
		ASSERT_TRUE(gGameHDRes->initSuccess);
	}
	// Compares the pixels behind a frame with the size it is shown at: 200 pixels for a width of
	// 100 give 2, and this must match the scale that the recipe names for the picture.
	bool isSharp(const Ref<Sprite> &sprite) const // as many pixels as a client has that draws all by itself
	{
		const SpriteFrame &frame = *sprite->getSpriteFrame();
		return std::abs(frame.area.width / frame.size.width - recipes.scaleOf(frame.name, 1)) < 0.01;
	}

	static constexpr const char *film = "vfx_item_40011";
	engine::Recipes recipes;
	Value index = Value::table();
	engine::ValueList modules;
	server::FileHost host{folder.path + "host"};
};

} // namespace

TEST_F(FinerArtTest, PicturesSharpenWhereTheyAreShown)
{
	// With a busy host the first download has to fail, which is waited for, so that the sprite
	// made afterwards proves a failed picture can be asked for again.
	host.obey("busy");
	reach();
	auto empty = make<Sprite>("bg_view_3");
	EXPECT_TRUE(waitUntil([] { return !gGameHDRes->downloads().downFailedList.empty(); }, host));
	host.obey("well");
	make<Sprite>("bg_view_3"); // asks for it again
	auto view = make<Sprite>("bg_view_1"), packed = make<Sprite>("bg_view_2"), icon = make<Sprite>("icon_hero_1");
	Size size = icon->getContentSize();
	Color soft = icon->pixelAt({60, 63});
	for (auto &sprite : {view, packed, icon})
		EXPECT_FALSE(isSharp(sprite));
	EXPECT_EQ(empty->pixelAt({50, 50}).a, 0) << "the game can't draw it small";
	EXPECT_TRUE(waitUntil([&] { return isSharp(view) && isSharp(packed) && isSharp(icon) && isSharp(empty); }, host));
	// More pixels must not change the size of the sprite, or the layout around it would shift when
	// the finer picture comes.
	EXPECT_EQ(icon->getContentSize(), size);
	EXPECT_EQ(empty->pixelAt({50, 50}).a, 255);
	engine::Recipes::Picture whole;
	recipes.draw("icon_hero_1", 1, whole);
	// pixelAt() counts rows from the bottom and the drawn picture from the top, so row 63 becomes
	// height - 1 - 63, which is height - 64.
	Color sharp = icon->pixelAt({60, 63}), drawn = whole.pixels.colorAt(60, int(size.height) - 64);
	EXPECT_NEAR(sharp.r, drawn.r, 30) << int(soft.r);
	EXPECT_FALSE(engine::files().isFileExist("hd/bg_view_2.zip")) << "what it held is here";

	// files that somebody has changed are noticed when they are read, and come anew
	engine::files().write(folder.path + "hdPackage/hd/bg_view_1.png", "foreign");
	// The unpacked picture goes and a wrong archive takes its place, so the client can neither use
	// the one nor unpack the other.
	engine::files().remove(folder.path + "hdPackage/hd/bg_view_2.png");
	engine::files().write(folder.path + "hdPackage/hd/bg_view_2.zip", "foreign");
	int asked = host.asked();
	view = packed = icon = empty = nullptr;
	end();
	reach();
	view = make<Sprite>("bg_view_1");
	packed = make<Sprite>("bg_view_2");
	EXPECT_FALSE(isSharp(view));
	EXPECT_TRUE(waitUntil([&] { return isSharp(view) && isSharp(packed); }, host));
	// One request for the picture and one for the archive. The undamaged icon and placeholder
	// aren't fetched again.
	EXPECT_EQ(host.asked(), asked + 2);
	EXPECT_EQ(gPexToSDK->argsOf(MethodName_CrashFirebase_reportPexError).size(), 1u) << "the damaged picture";
	view = packed = nullptr;
}

TEST_F(FinerArtTest, FilmsAndMusicChangeWhileTheyPlay)
{
	reach();
	Ref<VideoSprite> shown = videoMgr->newVideo(*gGameHDRes, {.name = {film}, .isLoop = true});
	soundAux->switchSelector("BGM", "BGM_switch", "BGM0001");
	// The small film has 30 frames and the host's has 90, so the count tells which of them is
	// playing.
	EXPECT_EQ(shown->getFrameCount(), 30);
	EXPECT_TRUE(waitUntil([&] { return shown->getFrameCount() == 90; }, host));
	EXPECT_TRUE(shown->isPlaying());
	EXPECT_FALSE(engine::layouts().path(film).empty()) << "it has brought its pictures";
	EXPECT_TRUE(waitUntil([] { return engine::files().isFileExist("Sound/BGM/BGM0001.wav"); }, host));
	wait(0.5);
	// The tune is still there once its file has come: it neither fell silent nor plays twice over.
	EXPECT_EQ(engine::audio().getMusicPlayingCount("BGM", "BGM_switch"), 1);
	shown = nullptr;
}

TEST_F(FinerArtTest, AWeakDeviceKeepsTheSmallArt)
{
	reach();
	gHDResMgr()->setIsUsed(false);
	int asked = host.asked();
	std::string answer;
	gGameHDRes->prepareBattle({"bg_view_1", "bg_view_3"}, [&](bool isReady) { answer = isReady ? "ready" : "called off"; });
	// The answer comes within the call itself, even for bg_view_3, for which there is no small
	// picture: with finer art switched off there is nothing to wait for.
	EXPECT_EQ(answer, "ready");
	auto view = make<Sprite>("bg_view_1");
	// Gives a download that shouldn't happen ample time to begin, before the idle jobs and the
	// unchanged count of requests show that there was none.
	wait(20);
	EXPECT_TRUE(waitUntil([] { return engine::jobs().running() == 0; }, host));
	EXPECT_FALSE(isSharp(view));
	EXPECT_EQ(host.asked(), asked) << "what it wouldn't show isn't fetched";
	view = nullptr;
}

TEST_F(FinerArtTest, ABattleBeginsInTimeWhateverTheHostDoes)
{
	host.obey("slow 300");
	reach();
	std::string answers;
	auto prepare = [&](const std::vector<std::string> &needed) {
		// Answers are added up, so a battle that is told twice that it may begin would read
		// "readyready".
		answers.clear();
		gGameHDRes->prepareBattle(needed, [&](bool isReady) { answers += isReady ? "ready" : "called off"; });
	};
	// A name with "@" and more after it, and one that is in no list, must not hold up the battle.
	prepare({"bg_view_1@x", "bg_view_2", "nobody knows it"});
	EXPECT_EQ(answers, "ready") << "the game has smaller ones";
	// Placeholders have no small picture to fall back on, so here the player sees the download and
	// the battle waits, but no longer than the 30 seconds below.
	prepare({"bg_view_3@a", "bg_view_3@b"});
	EXPECT_TRUE(isShown("CommonDownloadView"));
	wait(30);
	EXPECT_EQ(answers, "ready") << "it doesn't wait for ever";
	wait(0.5);
	EXPECT_FALSE(isShown("CommonDownloadView"));

	gGameHDRes->downloadModules({"bg_view_4"}, {.showView = true, .isShowDownInfo = true});
	wait(0.5);
	gGameHDRes->stopDownloadWithView();
	wait(0.5);
	EXPECT_FALSE(isShown("CommonDownloadView"));
	EXPECT_EQ(text("CommonMsgTip/labTitle"), "下载统计") << "also of one that was stopped";
	tap("CommonMsgTip/btnDefine");
	wait(0.5);

	host.obey("cut 2000");
	host.obey("lie 2");
	prepare({"bg_view_4"}); // the one before may have come by now
	// The first button tries again, which fails anew and brings the box back with the battle still
	// unanswered. The second gives up, and that alone produces the answer.
	for (const char *button : {"btnDefine", "btnCancel"}) {
		EXPECT_TRUE(waitUntil([&] { return isShown("DownloadFailMsgBox"); }, host));
		wait(0.5); // the other box fades
		EXPECT_EQ(answers, "");
		tap(std::string("DownloadFailMsgBox/") + button);
		wait(0.5);
	}
	EXPECT_EQ(answers, "called off");

	// Ends the client while downloads may still be under way. The next start has to get along with
	// what they left and still fetch the picture.
	end(); // in the midst of it
	host.obey("well");
	reach();
	auto view = make<Sprite>("bg_view_1");
	EXPECT_TRUE(waitUntil([&] { return isSharp(view); }, host));
	view = nullptr;
}

TEST_F(FinerArtTest, AFullDiskEndsItWithAWord)
{
	reach();
	// Takes the place of the real download job and must stand before the sprite is made, because
	// that sets off the download.
	engine::jobs().add("HDDownFile", engine::JobSystem::hd, [](engine::Job &job) {
		job.result.set("downErrorCode", UpdateDef::DownLoaderErrorType::INSUFFICIENT_MEMORY);
		return false;
	});
	auto view = make<Sprite>("bg_view_1");
	EXPECT_TRUE(waitUntil([&] { return gGameHDRes->downloads().isFull(); }, host));
	wait(0.2);
	EXPECT_NE(text("PromptStationTip").find("full"), std::string::npos);
	view = nullptr;
}

TEST_F(FinerArtTest, TheOlderWayFetchesOneAfterAnother)
{
	std::string address = host.address(), content = "a picture";
	// The address is a pattern, and the older way needs just the part before its first "%". One
	// without that sign would make resize() throw.
	address.resize(address.find('%'));
	write("updatePackage/res/settings/bgAssets.json", Value::table({{"test", address}}));
	engine::ValueList assets;
	for (const char *name : {"one", "two"}) {
		engine::files().write(folder.path + "host/res/desktop/singleTextures/" + name + ".png", content);
		assets.push_back(
			Value::table({{"key", name}, {"name", name + std::string(".png")}, {"isSingle", true}, {"md5", md5(content)}}));
	}
	write("updatePackage/res/bgResource_desktop_TAL.data", Value::table({{"assets", assets}}));
	reach();
	VellHDResDownloadByWIFIManager();
	// The first of the pair is the name and the second says whether the file is there. The call
	// above has fetched nothing, since the manager isn't set up yet.
	EXPECT_EQ(ZadaDIsFileExistByFileName("one.png", true), std::pair(std::string("one.png"), false)) << "nobody has begun it";
	ZadaDInitHDResManager();
	for (const char *name : {"one", "two"}) {
		EXPECT_FALSE(ZadaDHasActivieyBg(name));
		// The manager doesn't move on by itself, so it is called with every look. The first
		// picture has to be there before the loop asks for the second.
		auto hasCome = [&] { // it begins once the one before has told of its end
			VellHDResDownloadByWIFIManager();
			return ZadaDHasActivieyBg(name);
		};
		EXPECT_TRUE(waitUntil(hasCome, host));
		wait(0.1); // it is told
	}
	EXPECT_TRUE(ZadaDIsFileExistByKey("two"));
	ZadaDCleanHDResManager();
	// Cleaning up makes the manager forget its list, so even a picture that has come is no longer
	// found by its key.
	EXPECT_FALSE(ZadaDIsFileExistByKey("two"));
}
