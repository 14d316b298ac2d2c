/*
 * Runs the application over a temporary folder with one text and one table, then rewrites both
 * files and asks for a reload. The test's own services stand behind the global pointers from
 * before the application is made until the end, so text and table lookups go through them. Exact
 * log lines and two callback counters show which step did what.
 */
#include "app/MyApp/MyApp.h"

#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/text/FontModelMgr.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

using namespace game;

TEST(MyApp, ChangedDataIsReadAgainWithoutARestart)
{
	std::string folder = std::filesystem::temp_directory_path() / ("kingdom-app-" + std::to_string(getpid())), log;
	engine::FileUtils files(folder, {folder + "/res", engine::FileUtils::defaultPackagedPath()});
	engine::LogSink quiet = engine::setLogSink([&](std::string_view line) { log.append(line).append("\n"); });
	engine::localSettingRead settings;
	engine::Director director;
	engine::Layouts layouts;
	gameMessageManager bus;
	TextTable texts;
	ConfigManager config;
	gMessage = &bus;
	gTexts = &texts;
	gConfig = &config;
	files.write(folder + "/res/texts/en/1.json", R"({"1": "old"})");
	files.write(folder + "/res/tables/server/item.json", R"({"1": {"n": 1}})");

	int entered = 0, rebuilt = 0;
	MyApp app({[&] { entered++; }, [&] { rebuilt++; }});
	app.run(true);
	EXPECT_TRUE(engine::FontModelMgr::getInstance().find("06_CHANGGUI"));
	config.setLanguage("en");
	EXPECT_EQ("old", i18n(1));
	EXPECT_EQ(1, config.getServerConfig("item", 1)["n"].toInt());

	log.clear();
	EXPECT_FALSE(app.callReloadPex4Dev());
	EXPECT_EQ("[开发调试]未修改过任何pex文件!!!\n", log);
	// Both new contents are also longer than the old ones, so the change does not rest on the time
	// of writing alone.
	files.write(folder + "/res/texts/en/1.json", R"({"1": "newer"})");
	files.write(folder + "/res/tables/server/item.json", R"({"1": {"n": 12}})");
	log.clear();
	EXPECT_TRUE(app.callReloadPex4Dev());
	EXPECT_EQ("[开发调试]更新文件: tables/server/item.json\n[开发调试]更新文件: texts/en/1.json\n[开发调试]mainCity已重载\n",
			  log);
	EXPECT_EQ("newer 12", i18n(1) + " " + config.getServerConfig("item", 1)["n"].toText());
	// The reload has run the second callback once. Returning to the main scene then raises only
	// the first count, from 1 to 2.
	EXPECT_EQ("1 1", std::to_string(entered) + " " + std::to_string(rebuilt));
	app.returnToMainScene4Dev();
	EXPECT_EQ("2 1", std::to_string(entered) + " " + std::to_string(rebuilt));

	gMessage = nullptr;
	gTexts = nullptr;
	gConfig = nullptr;
	// The sink writes into the local log, so it must go before this function returns.
	engine::setLogSink({});
	std::filesystem::remove_all(folder);
}
