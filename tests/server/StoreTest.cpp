#include "server/ServerFixture.h"

#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "server/Feature.h"
#include "support/Complaints.h"

#include <atomic>
#include <csignal>
#include <fstream>

#include <sys/wait.h>
#include <unistd.h>

using namespace engine;
using server::Server;

namespace {

constexpr int64_t crystals = 100000; // of a new kingdom

struct StoreTest : test::ServerTest {
	StoreTest()
	{
		former = setLogSink([this](std::string_view line) { log += line; });
	}
	~StoreTest() override { setLogSink(former); }

	// Mira gives seven crystals to Lena, and the world counts it.
	static server::Answer giveAway(server::Player &player, const Value &)
	{
		if (!player.pay({{1, 0, 7}}))
			return server::Answer::refused("NOT_ENOUGH");
		player.world().player(1000004)->give({{1, 0, 7}});
		Value gifts = player.world().state("gifts");
		gifts.set("count", gifts["count"].toInt() + 1);
		return Value::table({{"reward", Value::list()}});
	}
	int logIn(Client &client, const char *name) { return client.ask("loginauth", account(name)).userData.toInt(); }
	std::string accountFile() // of the only one there is
	{
		std::string own = folder.files.writablePath() + "server/";
		for (auto &entry : folder.files.list(own))
			if (entry.name.size() == 37)
				return own + entry.name;
		return {};
	}

	LogSink former;
	std::string log;
};

} // namespace

// Each round a process of its own lives through the same, and is killed one step later than the one before. What its
// client was shown comes through a pipe.
TEST_F(StoreTest, AServerThatDiesAtAnyOfItsWritesLosesNothingThatWasShown)
{
	for (int last = 1, status = 1; status != 0; last++) {
		ASSERT_LT(last, 400);
		test::TempFolder own;
		Value small = Json::decode(own.files.read("server/world.json")).value; // a world that is quickly made
		small.set("lords", 5);
		own.files.write("updatePackage/res/server/world.json", Json::encode(small));
		own.files.purgeCachedEntries();
		int ends[2];
		ASSERT_EQ(pipe(ends), 0);
		pid_t child = fork();
		if (child == 0) {
			std::atomic<int> steps = 0; // some are taken beside
			own.files.obstacle = [&](const std::string &) {
				if (++steps == last)
					kill(getpid(), SIGKILL);
				return std::string();
			};
			auto run = start();
			run->answerWith("tradeBuy", giveAway);
			run->player("mira"), run->player("lena");
			Client client(*run);
			client.names();
			logIn(client, "mira");
			for (int i = 0; i < 2; i++)
				if (client.ask("tradeBuy").userData.toInt() == 0 && write(ends[1], "x", 1) != 1)
					_exit(1);
			run.reset();
			_exit(0);
		}
		close(ends[1]);
		int shown = 0;
		for (char gift; read(ends[0], &gift, 1) == 1;)
			shown++;
		close(ends[0]);
		waitpid(child, &status, 0);
		ASSERT_TRUE(status == 0 || WIFSIGNALED(status)) << log;
		auto run = start();
		int given = run->world().state("gifts")["count"].toInt();
		EXPECT_GE(given, shown) << "killed at step " << last;
		EXPECT_EQ(run->player("mira")->count({1}), crystals - 7 * given) << "killed at step " << last;
		EXPECT_EQ(run->player("lena")->count({1}), crystals + 7 * given) << "killed at step " << last;
		EXPECT_TRUE(status != 0 || shown == 2);
	}
	EXPECT_EQ(log, "");
}

TEST_F(StoreTest, OnlyAMissingFileBeginsANewKingdom)
{
	auto run = start();
	run->player("mira")->give({{1, 0, 5}});
	run.reset();
	std::string file = accountFile(), away = file + ".away";

	std::filesystem::rename(file, away); // something that can't be read stands in its place
	std::filesystem::create_directory(file);
	run = start();
	{
		Client client(*run);
		client.names();
		EXPECT_EQ(logIn(client, "mira"), server::errorCode("KINGDOM_UNREADABLE"));
		std::filesystem::remove(file);
		std::filesystem::rename(away, file);
		EXPECT_EQ(logIn(client, "mira"), 0); // tried again
		EXPECT_EQ(run->player("mira")->count({1}), crystals + 5);
	}
	run.reset();

	std::ofstream(file, std::ios::trunc).close(); // broken: told once, and kept
	run = start();
	Client client(*run);
	client.names();
	EXPECT_EQ(logIn(client, "mira"), server::errorCode("KINGDOM_BROKEN"));
	EXPECT_TRUE(folder.files.isFileExist(file + ".broken"));
	EXPECT_EQ(logIn(client, "mira"), 0);
	EXPECT_EQ(run->player("mira")->count({1}), crystals);
	EXPECT_EQ(run->player("mira")->uid(), 1000003);
}

TEST_F(StoreTest, WhatAnOlderVersionHasLeftHalfSavedGetsIntoItsPlace)
{
	auto run = start();
	run->player("mira")->give({{1, 0, 5}});
	run.reset();
	std::string file = accountFile(), name = file.substr(file.rfind('/') + 1);
	Value journal = Value::table({{name, folder.files.read(file)}}); // it kept the files themselves
	folder.files.write(file.substr(0, file.size() - name.size()) + "saving.json", Json::encode(journal));
	folder.files.remove(file);
	EXPECT_EQ(start()->player("mira")->count({1}), crystals + 5);
}

TEST_F(StoreTest, AfterAPowerCutAllIsAsItWasAtOneMoment)
{
	auto run = start();
	run->player("mira"), run->player("lena");
	run.reset();
	std::string mira = accountFile(), before = folder.files.read(mira), name = mira.substr(mira.rfind('/') + 1),
				own = mira.substr(0, mira.size() - name.size());
	run = start();
	run->player("mira")->give({{1, 0, 5}});
	run.reset();
	std::string after = folder.files.read(mira);
	ASSERT_NE(before, after);
	folder.files.write(mira, before);
	folder.files.write(own + "saving3.json", "{\"" + name + "\":" + after + "}");
	folder.files.write(own + "saving4.json", "{\"" + name + "\":{\"lord\""); // the disk had no more of it
	folder.files.write(own + "saving5.json", "{\"" + name + "\":" + before + "}");
	run = start();
	EXPECT_EQ(run->player("mira")->count({1}) + run->player("lena")->count({1}), 2 * crystals + 5);
	EXPECT_NE(log.find("the last moments are lost"), log.npos);
	run.reset();
	for (int number : {3, 4, 5})
		EXPECT_FALSE(folder.files.isFileExist(own + "saving" + std::to_string(number) + ".json"));
}

TEST_F(StoreTest, NobodyIsLetInWhileTheWorldCantBeReadOrBelongsToAnotherServer)
{
	test::expectComplaint("nobody can be let in");
	auto run = start();
	run->player("mira")->give({{1, 0, 5}});
	auto second = start();
	{
		Client client(*second);
		client.names();
		EXPECT_EQ(logIn(client, "mira"), server::errorCode("KINGDOM_IN_USE"));
		run.reset();
		EXPECT_EQ(logIn(client, "mira"), 0);
		EXPECT_EQ(second->player("mira")->count({1}), crystals + 5);
	}
	second.reset();
	folder.files.remove("server/world.json"); // which tells who is who
	run = start();
	EXPECT_EQ(run->player("lena")->uid(), 1000004);
	EXPECT_EQ(run->player("mira")->uid(), 1000003);
}

TEST_F(StoreTest, AFullDiskIsToldAndWhatWasntSavedIsSavedLater)
{
	test::expectComplaint("not saved");
	auto run = start();
	run->answerWith("tradeBuy", [](server::Player &player, const Value &) -> server::Answer {
		player.give({{1, 0, 5}});
		return Value::table();
	});
	Client client(*run);
	client.names();
	logIn(client, "mira");
	folder.files.obstacle = [](const std::string &) { return "No space left on device"; };
	client.send("tradeBuy");
	EXPECT_EQ(client.names(), (std::vector<std::string>{"push kingdomSaveSync", "push resourceChange", "push bountyChestUpdate",
														"push growthFundUpdate", "tradeBuy"}));
	client.send("loadData");
	auto names = client.names();
	EXPECT_EQ(std::count(names.begin(), names.end(), "push kingdomSaveSync"), 1);
	folder.files.obstacle = {};
	now += 10;
	EXPECT_EQ(client.names(), std::vector<std::string>{"push kingdomSaveSync"});
	EXPECT_TRUE(client.last.content["isSaved"].toBool());
	folder.files.obstacle = [](const std::string &) { return "No space left on device"; };
	run.reset();
	folder.files.obstacle = {};
	EXPECT_EQ(start()->player("mira")->count({1}), crystals + 5);
}

TEST_F(StoreTest, NeitherStrangersNorGreedyClientsHoldTheOthersUp)
{
	auto run = start();
	std::vector<std::unique_ptr<Client>> idle;
	for (int i = 0; i < 120; i++) { // as many may knock in the same moment
		idle.push_back(std::make_unique<Client>(*run));
		idle.back()->poll();
	}
	Client greedy(*run), client(*run);
	greedy.names(), client.names();
	logIn(greedy, "greedy"), logIn(client, "mira");
	for (auto &one : idle)
		one->poll();
	EXPECT_FALSE(idle.front()->isCut);
	now += 31;
	run->poll();
	idle.back()->poll();
	EXPECT_TRUE(idle.back()->isCut);

	for (int i = 0; i < 2000; i++)
		greedy.send("loadData"); // and never reads what comes
	client.send("heartbeat");
	auto begun = std::chrono::steady_clock::now();
	for (int i = 0; i < 20 && client.heard.empty(); i++) {
		run->poll();
		client.poll();
	}
	EXPECT_FALSE(client.heard.empty());
	EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(3));
	EXPECT_FALSE(client.isCut);
}
