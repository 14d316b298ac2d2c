/*
 * Checks how table rows, translated texts and cooldowns behave, using tables and texts that the
 * tests write into a temporary folder. The fixture puts its own services behind the global
 * pointers, and the tests then go through the config manager or the text functions. The cooldown
 * test needs no files: it moves a pretend server clock and a scheduler forward together and counts
 * the callbacks.
 */
#include "app/common/CDComponent.h"
#include "app/common/Cd/CdMgr.h"
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "support/Complaints.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

using namespace game;

namespace {

// Services over a folder of tables that the test writes itself.
struct ConfigTest : testing::Test {
	// The members are complete before this body runs, so files can already be written here. The
	// English texts hold more entries than the Chinese ones, which lets the tests see a fallback.
	ConfigTest()
	{
		gMessage = &bus;
		gTexts = &texts;
		gConfig = &config;
		write("tables/client/setting_language.json",
			  R"({"1": {"id": 1, "language": "en"}, "2": {"id": 2, "language": "zh-TW"}, "3": {"id": 3, "language": "pt"}})");
		write("texts/en/1.json",
			  R"({"1": "%{who} has %{count}", "named": "a name", "days": "%{num} %{num|day|days}", "new": "not translated"})");
		write("texts/zh_cn/1.json", R"({"1": "%{count} - %{who}"})");
	}
	// The global pointers and the log sink refer to members, so they are cleared before the
	// members are destroyed.
	~ConfigTest() override
	{
		gMessage = nullptr;
		gTexts = nullptr;
		gConfig = nullptr;
		engine::setLogSink({});
		std::filesystem::remove_all(folder);
	}
	void write(const std::string &name, const std::string &text) { files.write(folder + "/res/" + name, text); }
	// Gives the message of what the call throws, or an empty text when it throws nothing, so one
	// comparison covers both.
	template <class F> std::string errorOf(F call)
	{
		try {
			call();
		} catch (const std::exception &error) {
			return error.what();
		}
		return "";
	}

	// The process number keeps test runs at the same time out of each other's folder. The order of
	// these members matters: the folder comes before the files that use it, and the log before the
	// sink that writes to it.
	std::string folder = std::filesystem::temp_directory_path() / ("kingdom-config-" + std::to_string(getpid()));
	engine::FileUtils files{folder, {folder + "/res", engine::FileUtils::defaultPackagedPath()}};
	engine::localSettingRead settings;
	std::string log;
	engine::LogSink quiet = engine::setLogSink([this](std::string_view line) { log.append(line).append("\n"); });
	gameMessageManager bus;
	TextTable texts;
	ConfigManager config;
};

} // namespace

TEST_F(ConfigTest, RowsComeFromAFileOrFromAFolderWithAFileAFeature)
{
	write("tables/server/item.json", R"({"12": {"name": "sword", "kind": 5, "list": [1]}, "0": {"name": "none", "kind": 0}})");
	write("tables/server/item/hunt.json", R"({"13": {"name": "bow", "kind": 5}, "14": {"name": "?"}})");
	// A number, its text and a floating value all lead to row 12.
	for (Value id : {Value(12), Value("12"), Value(12.0)})
		EXPECT_EQ("sword", config.getServerConfig("item", id)["name"].text());
	for (Value id : {Value(), Value("")})
		EXPECT_EQ("none", config.getServerConfig("item", id)["name"].text());
	EXPECT_FALSE(config.getServerConfig("item", 99));
	EXPECT_EQ("sword", config.getServerConfigByKey("item", "kind", 5)["name"].text()) << "the first one that has it";
	// The search does not convert types: the text "5" does not match the number 5 of the rows, and
	// row 14 has no such column.
	EXPECT_EQ("ConfigManager.getConfigByKey -- [item] not has column name [kind]",
			  errorOf([&] { config.getServerConfigByKey("item", "kind", "5"); }));
	EXPECT_EQ("ConfigManager.getConfig -- index must be number or can trans to number. now is text, value: [abc] ",
			  errorOf([&] { config.getServerConfig("item", "abc"); }));

	// A caller may change the row it got without changing the table, as the next read shows.
	Value row = config.getServerConfig("item", 12);
	row.set("name", "mine");
	EXPECT_EQ("sword", config.getServerConfig("item", 12, true)["name"].text());

	write("tables/server/item/twice.json", R"({"12": {"name": "again"}})");
	std::string error = errorOf([&] { config.loadTable("item", "server", true); });
	EXPECT_EQ("tables/server/item/twice.json and tables/server/item.json both have row 12", error);
	EXPECT_EQ("sword", config.getServerConfig("item", 12)["name"].text()) << "what was loaded stays";
}

TEST_F(ConfigTest, TextsFollowTheLanguage)
{
	test::expectComplaint("missing text 77");
	// The record keeps ids and arguments instead of finished text, even for the nested name, so
	// one record can be read in each language below.
	Value record = i18nt(1, {{"who", i18nt("named")}, {"count", 3}});
	int told = 0;
	struct : Owner {
	} owner;
	listen(owner, "MESSAGE_LOCALIZATION_CHANGED", [&](const Value &) { told++; });
	config.setLanguagePre();
	EXPECT_EQ("a name has 3", i18nt_parse(record).toText());
	EXPECT_EQ(0, told);

	// The rows build on each other: the second names no language and stays with zh-TW from the
	// first. A listed language without texts, pt, keeps its name but reads English, while the
	// unlisted xx becomes en.
	struct Case {
		const char *wanted, *chosen, *text;
	} cases[] = {{"zh-TW", "zh-TW", "3 - a name"},
				 {"", "zh-TW", "3 - a name"},
				 {"pt", "pt", "a name has 3"},
				 {"xx", "en", "a name has 3"}};
	for (auto &[wanted, chosen, text] : cases) {
		config.setLanguage(wanted);
		EXPECT_EQ(chosen, config.getLanguage());
		EXPECT_EQ(text, i18nt_parse(record).toText()) << wanted;
	}
	// One message for each call in the loop, even the one that kept the language; setLanguagePre
	// sent none.
	EXPECT_EQ(4, told);
	EXPECT_EQ("just a text, 77", i18n("just a text, ") + i18n(77));
	// Only placeholders that have an argument are replaced, the others stay in the text as they
	// are.
	EXPECT_EQ("<b>%{style}x%{/style}</b>", i18n("%{a}%{style}x%{/style}%{b}", Value::table({{"a", "<b>"}, {"b", "</b>"}})));
	EXPECT_EQ("[args] type error", errorOf([] { i18nt_parse("text"); }));
	// The singular is chosen by the number inside the markup, and 11 is not taken for a 1.
	for (auto [num, text] : {std::pair("0", "0 days"), {"1", "1 day"}, {"<b>1</b>", "<b>1</b> day"}, {"11", "11 days"}})
		EXPECT_EQ(text, i18n("days", Value::table({{"num", num}})));
	config.setLanguage("zh-TW");
	EXPECT_EQ("not translated", i18n("new"));
}

TEST_F(ConfigTest, ACooldownRestoresStaminaUntilItIsFull)
{
	auto scheduler = engine::make<engine::Scheduler>();
	double serverTime = 1000;
	timeTrigger triggers(scheduler, [&] { return serverTime; });
	CdMgr cooldowns(triggers);
	struct : Owner {
	} owner;
	int stamina = 0, fired = 0, told = 0;
	cooldowns.setStaminaRule(
		owner, 4, {[&] { stamina++; }, [&] { return stamina >= 3; }, [] { return 10.0; }, "MESSAGE_PVE_STAMTAIN_SYNC"});
	listen(owner, "MESSAGE_PVE_STAMTAIN_SYNC", [&](const Value &) { told++; });
	// The server time moves first, so callbacks run by the scheduler already see the new time.
	auto pass = [&](double seconds) {
		serverTime += seconds;
		scheduler->step(seconds);
	};
	EXPECT_EQ(10, cooldowns.getSTACdTime(4));
	cooldowns.startCd(4, 1005);
	pass(4);
	EXPECT_EQ("0 1", std::to_string(stamina) + " " + Value(cooldowns.getCdTime(4)).toText());
	pass(1);
	EXPECT_EQ("1 10", std::to_string(stamina) + " " + Value(cooldowns.getSTACdTime(4)).toText());
	pass(10);
	pass(10);
	pass(10);
	// Points came after 5, 15 and 25 seconds. The third one filled the stamina, so the last ten
	// seconds add nothing and no time remains.
	EXPECT_EQ("3 3 0", std::to_string(stamina) + " " + std::to_string(told) + " " + Value(cooldowns.getSTACdTime(4)).toText());

	stamina = 0;
	cooldowns.startCd(4, serverTime + 5);
	pass(16); // the device has slept
	// One long step catches up: a point at 5 seconds, another at 15, and 1 of the next 10 has
	// passed, which leaves 9.
	EXPECT_EQ("2 9", std::to_string(stamina) + " " + Value(cooldowns.getCdTime(4)).toText());
	cooldowns.stopCd(4);

	cooldowns.startCdTimeout(owner, "seat", 5, [&] { fired++; });
	// The second start under the same key replaces the first with a warning, so only the 10 is
	// added later.
	cooldowns.startCdTimeout(owner, "seat", 6, [&] { fired += 10; });
	EXPECT_EQ("\033[35;40mWarning: CdMgr冲突, cd类型 seat, 时间 6, 原有cd所剩时间 5\033[0m\n", log);
	pass(6);
	EXPECT_EQ(10, fired);
	cooldowns.startCdTimeout(owner, "seat", 5, [&] { fired++; });
	// An end time of 0 has long passed, and the waiting callback of this key is dropped without a
	// call.
	cooldowns.startCd("seat", 0);
	cooldowns.startCdTimeout(owner, "other", 5, [&] { fired++; });
	triggers.unregisterAllAuto();
	pass(6);
	EXPECT_EQ(10, fired);

	CDComponent own([&] { return serverTime; });
	own.setCD("key", serverTime, 2);
	EXPECT_TRUE(own.inCD("key"));
	pass(2);
	// The stored length stays readable after its time until inCD finds it over; only then does
	// getCD give 0.
	EXPECT_EQ(2, own.getCD("key"));
	EXPECT_FALSE(own.inCD("key"));
	EXPECT_EQ(0, own.getCD("key"));
}
