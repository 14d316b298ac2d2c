#include "server/Commands.h"

#include "engine/base/Log.h"
#include "server/ServerFixture.h"

using namespace engine;
using test::ServerTest;

TEST_F(ServerTest, OnlyNamedAccountsMayCheat)
{
	auto run = start();
	server::obeyDevelopers(*run, "ghost,,mira, tom ");
	auto cheat = [&](const char *name, const char *cmd, const char *args) {
		Client client(*run);
		client.names();
		client.ask("loginauth", account(name));
		return client.ask("cheat", Value::table({{"cmd", cmd}, {"args", args}})).userData.toInt();
	};
	constexpr const char *gold = R"([{"type": 1, "id": 10001, "count": 50}])";
	int64_t before = run->player("mira")->count({1});
	EXPECT_EQ(cheat("mira", "addResource", gold), 0);
	EXPECT_EQ(cheat("omir", "addResource", gold), 3030);
	EXPECT_EQ(run->player(""), nullptr) << "nobody is called like the gap between two commas";
	EXPECT_EQ(cheat("tom", "no such", "{}"), 3031);
	EXPECT_EQ(cheat("tom", "addResource", "{"), 3);
	EXPECT_EQ(run->player("mira")->count({1}), before + 50);
	auto letters = [&](const char *name) { return run->player(name)->entries("mails").size(); };
	size_t his = letters("tom"), hers = letters("mira");
	EXPECT_EQ(cheat("mira", "testCreateSysMail", R"({"mailtype": 3})"), 0);
	EXPECT_EQ(letters("mira"), hers + 1);
	EXPECT_EQ(letters("tom"), his) << "what names nobody is for the one who asks";
	EXPECT_EQ(run->player("omir")->count({1}), run->player("tom")->count({1}));
	EXPECT_EQ(run->world().people().size(), 3u); // nobody who has only been named got an account
}

// Lines are about everybody, and take their arguments as words or as a table.
TEST_F(ServerTest, LinesKnowTheSameCommands)
{
	auto run = start();
	EXPECT_NE(server::obey(*run, "did BATTLE_WON 3"), "") << "there is nobody yet";
	run->player("mira");
	run->player("tom");
	auto gold = [&](const char *name) { return run->player(name)->count({1}); };
	int64_t mira = gold("mira"), tom = gold("tom");
	EXPECT_EQ(server::obey(*run, "addResource {{type = 1, id = 10001, count = 5}}"), "");
	EXPECT_EQ(server::obey(*run, R"(addResource [{"type": 1, "id": 10001, "count": 6}])"), "");
	EXPECT_EQ(gold("mira") - mira, 11);
	EXPECT_EQ(gold("tom") - tom, 11);
	for (const char *line : {"", "well", "late \"\" 3", "refuse tradeBuy NOT_ENOUGH 2", "pass 1d 8h", "drop", "did BATTLE_WON 3"})
		EXPECT_EQ(server::obey(*run, line), "") << line;

	auto letters = [&](const char *name) { return run->player(name)->entries("mails").size(); };
	size_t his = letters("tom"), hers = letters("mira");
	for (const char *named : {"{4}", "4"})
		EXPECT_EQ(server::obey(*run, std::string("testCreateGMPlayerMail {uids = ") + named + ", title = \"Tom\"}"), "");
	EXPECT_EQ(letters("tom"), his + 2) << "one line, one letter, however many accounts there are";
	EXPECT_EQ(letters("mira"), hers);
	EXPECT_EQ(server::obey(*run, "testCreateGMGroupMail {title = \"All\"}"), "");
	EXPECT_EQ(letters("mira"), hers + 1);
	constexpr int duel = 920100601;
	EXPECT_EQ(server::obey(*run, "startActivity " + std::to_string(duel)), "");
	EXPECT_EQ(server::obey(*run, "skipActivityStage " + std::to_string(duel)), "");
	EXPECT_EQ(run->world().calendar().activity(duel)->stageCurrent, 2) << "events are everybody's";

	for (const char *line : {"nonsense", "late heartbeat", "push nobody", "refuse academyBuyPoss NOT_ENOUGH", "event begin 5",
							 "did SOMETHING", "addResource {type"})
		EXPECT_NE(server::obey(*run, line), "") << line;
}
