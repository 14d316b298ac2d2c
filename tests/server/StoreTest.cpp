#include "server/ServerFixture.h"

#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "server/Feature.h"
#include "support/Complaints.h"
#include "support/until.h"

#include <atomic>
#include <csignal>
#include <fstream>

#include <sqlite3.h>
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
	// In the place of a server's folder, which nobody has open.
	std::string change(const char *command) // gives what it selects
	{
		sqlite3 *database = nullptr;
		std::string found;
		EXPECT_EQ(sqlite3_open((own + "kingdoms.db").c_str(), &database), SQLITE_OK);
		auto take = [](void *into, int, char **columns, char **) {
			*static_cast<std::string *>(into) += std::string(columns[0]) + " ";
			return 0;
		};
		EXPECT_EQ(sqlite3_exec(database, command, take, &found, nullptr), SQLITE_OK) << sqlite3_errmsg(database);
		sqlite3_close(database);
		return found;
	}
	static void fill(Server &run, const std::string &name)
	{
		for (int i = 0; i < 12; i++)
			run.player(name)->state("part" + std::to_string(i)).set("text", name + std::string(i % 4 ? 300 : 9000, 'l'));
	}
	void fillKingdoms(const std::vector<std::string> &names)
	{
		auto run = start();
		for (auto &name : names) {
			run->player(name)->give({{1, 0, crystals + 5 - run->player(name)->count({1})}});
			fill(*run, name);
		}
	}
	size_t missing(const std::vector<std::string> &names) // records, of which their owners must have been told
	{
		auto run = start();
		size_t all = 0;
		for (auto &name : names) {
			auto player = run->player(name);
			bool isTold = !player;
			if (isTold)
				player = run->player(name);
			size_t lost = 0;
			for (int i = 0; i < 12; i++)
				lost += std::as_const(*player).state("part" + std::to_string(i))["text"].text().size() < 300;
			if (player->count({1}) != crystals + 5)
				lost = 1; // without his lord all of it is put aside
			EXPECT_TRUE(isTold || !lost) << name;
			all += std::max<size_t>(lost, isTold);
		}
		return all;
	}
	static void makeSmall(test::TempFolder &folder) // a world that is quickly made
	{
		Value world = Json::decode(folder.files.read("server/world.json")).value;
		world.set("lords", 5);
		folder.files.write("updatePackage/res/server/world.json", Json::encode(world));
		folder.files.purgeCachedEntries();
	}
	// As the version before kept an account.
	static std::string formerAccount(int64_t uid, int64_t has)
	{
		Value things = Value::table({{"resources", Value::table({{10001, has}})}, {"states", Value::table()}});
		return Json::encode(Json::toStored(Value::table(
			{{"lord", Value::table({{"uid", uid}, {"nickname", "Lord " + std::to_string(uid)}})}, {"kept", things}})));
	}
	static std::string formerName(const std::string &account) { return md5("account " + account) + ".json"; }

	const std::string own = folder.files.writablePath() + "server/";
	LogSink former;
	std::string log;
};

} // namespace

// Each round a process of its own lives through the same, and is killed some steps later than the one before, in the middle of a
// write. What its client was shown comes through a pipe.
TEST_F(StoreTest, AServerThatDiesAtAnyOfItsWritesLosesNothingThatWasShown)
{
	for (int last = 1, status = 1; status != 0; last += 1 + last / 12) {
		ASSERT_LT(last, 1000);
		test::TempFolder small;
		makeSmall(small);
		int ends[2];
		ASSERT_EQ(pipe(ends), 0);
		pid_t child = fork();
		if (child == 0) {
			std::atomic<int> steps = 0; // some are taken beside
			small.files.obstacle = [&](const std::string &) {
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

TEST_F(StoreTest, OnlyWhatIsMissingBeginsANewKingdom)
{
	auto run = start();
	run->player("mira")->give({{1, 0, 5}});
	run->player("lena")->give({{1, 0, 5}});
	run.reset();
	std::string file = own + "kingdoms.db", away = file + ".away";

	namespace fs = std::filesystem;
	std::string disk = folder.path + "disk/";
	auto beLinked = [&](const std::string &name, const char *as) { // to a disk that is away
		fs::create_directory(disk);
		fs::rename(name, disk + as);
		fs::create_symlink(disk + as, name);
		fs::rename(disk, folder.path + "away");
	};
	auto comeBack = [&] { fs::rename(folder.path + "away", disk); };
	struct Away {
		const char *name;
		std::function<void()> goes, comes;
	};
	test::expectComplaint("nobody can be let in");
	for (auto &[name, goes, comes] :
		 std::vector<Away>{{"a folder in its place", [&] { fs::rename(file, away), fs::create_directory(file); },
							[&] { fs::remove(file), fs::rename(away, file); }},
						   {"saved from a broken one, and can't be renamed",
							[&] {
								fs::rename(file, file + ".next");
								folder.files.obstacle = [](const std::string &) { return "Operation not permitted"; };
							},
							[&] { folder.files.obstacle = {}; }},
						   {"a link", [&] { beLinked(file, "database"); }, comeBack},
						   {"in a linked folder", [&] { beLinked(own.substr(0, own.size() - 1), "folder"); }, comeBack}}) {
		SCOPED_TRACE(name);
		goes();
		run = start();
		{
			Client client(*run);
			client.names();
			EXPECT_EQ(logIn(client, "mira"), server::errorCode("KINGDOM_UNREADABLE"));
			comes();
			EXPECT_EQ(logIn(client, "mira"), 0); // tried again
			EXPECT_EQ(run->player("mira")->count({1}), crystals + 5);
		}
		run.reset();
	}

	for (auto [harm, left] : std::vector<std::pair<std::string, int64_t>>{
			 {"UPDATE record SET content = '\"x' || substr(content, 3) WHERE owner = 1000003 AND state = 'account'", 5},
			 {"UPDATE record SET content = '{' WHERE owner = 1000003 AND state = 'things'", 0}}) {
		SCOPED_TRACE(harm);
		change(harm.c_str());
		run = start();
		auto client = std::make_unique<Client>(*run);
		client->names();
		EXPECT_EQ(logIn(*client, "mira"), server::errorCode("KINGDOM_DAMAGED")); // told once, and kept
		EXPECT_EQ(logIn(*client, "mira"), 0);
		EXPECT_EQ(run->player("mira")->count({1}), crystals + left);
		EXPECT_EQ(run->player("mira")->uid(), 1000003);
		EXPECT_EQ(run->player("lena")->count({1}), crystals + 5);
		run->player("mira")->give({{1, 0, 5 - left}});
		client.reset();
		run.reset();
	}

	change("DELETE FROM record WHERE state = 'lordCopy'");
	start(); // she is away, and yet there is a copy again
	change("UPDATE record SET content = '{' WHERE owner = 1000003 AND state = 'lord'");
	run = start();
	ASSERT_NE(run->player("mira"), nullptr);
	EXPECT_EQ(run->player("mira")->lord().nickname, "Mira");
	run.reset();

	// Mira has paid for the season. What is known of it is harmed, and the season begins again at worst.
	int gifts = 0;
	for (auto [harm, isTold] : std::vector<std::pair<const char *, bool>>{
			 {"UPDATE record SET content = replace(content, '\"stageCurrent\":2', '\"stageCurrent\":9') WHERE state = 'calendar'",
			  false},
			 {"UPDATE record SET content = replace(content, '\"id\":920100100', '\"id\":920100500') WHERE state = 'calendar'",
			  false},
			 {"UPDATE record SET content = replace(content, '\"lived\":1', '\"lived\":2') WHERE state = 'life'", false},
			 {"UPDATE record SET content = '{' WHERE owner = 0 AND state NOT LIKE '%Copy%'", false},
			 {"UPDATE record SET content = '{' WHERE state LIKE '%Copy%'", false},
			 {"UPDATE record SET content = content || ' 0123456789abcdef'", false}, // as one older version has left them
			 {"UPDATE record SET content = '{' WHERE state LIKE '%calendar'", true}}) {
		SCOPED_TRACE(harm);
		auto season = [&] { return std::as_const(run->world()).calendar().activity(920100100)->endTimestamp; };
		run = start();
		run->world().state("gifts").set("count", ++gifts);
		run->enter("mira")->state("prosperSync").set("isPay", true); // who comes takes nothing away that waits to be saved
		int64_t end = season();
		run.reset();
		change(harm);
		run = start();
		EXPECT_EQ(run->player("lena") == nullptr, isTold);
		EXPECT_EQ(run->player("mira") == nullptr, isTold);
		EXPECT_TRUE(run->enter("mira")->state("prosperSync")["isPay"].toBool());
		EXPECT_EQ(run->world().state("gifts")["count"], gifts);
		EXPECT_EQ(season(), end);
		run.reset();
		EXPECT_EQ(change("SELECT count(*) FROM record WHERE content LIKE '% 0123456789abcdef'"), "0 ");
	}

	change("UPDATE record SET content = replace(content, '\"aid\":', '\"aid\":1') WHERE state = 'alliance'"); // its key counts
	run = start();
	for (const server::Alliance *alliance : run->world().alliances())
		EXPECT_EQ(run->world().alliance(alliance->aid), alliance);
	run.reset();

	change("DELETE FROM record WHERE state = 'alliance'");
	EXPECT_EQ(start()->player("mira"), nullptr); // told that hers is gone

	change("UPDATE record SET content = '{' WHERE state = 'lord' AND owner = 1000003 OR state = 'lordCopy' AND key = 1000003");
	run = start();
	{
		Client client(*run);
		client.names();
		EXPECT_EQ(run->guest("mira").account, "mira") << "nobody else's kingdom is offered to her";
		EXPECT_EQ(logIn(client, "mira"), server::errorCode("KINGDOM_BROKEN"));
		EXPECT_EQ(logIn(client, "mira"), 0);
		EXPECT_EQ(run->player("mira")->uid(), 1000003);
	}
	run.reset();

	folder.files.write(own + "notes.json", "{}"); // none of the kingdoms' files
	for (int size : {5000, 0}) {
		std::ofstream(file, std::ios::trunc) << std::string(static_cast<size_t>(size), 'x');
		run = start();
		EXPECT_EQ(run->player("lena"), nullptr); // told that a kingdom may be lost
		EXPECT_EQ(run->player("lena")->count({1}), crystals);
		EXPECT_GT(run->player("lena")->uid(), 1000004); // others may still know the former one
		run.reset();
		EXPECT_EQ(folder.files.size(file + (size ? ".broken" : ".broken2")), size);
	}
	EXPECT_NE(log.find("is broken and kept as"), log.npos);
}

TEST_F(StoreTest, WhoRemovesTheDatabaseOfAServerThatDiedBeginsAnew)
{
	makeSmall(folder);
	std::string file = own + "kingdoms.db";
	auto run = start();
	run->player("mira")->give({{1, 0, 5}});
	run->poll(); // saves
	std::string journal;
	auto holdsMira = [&] { return (journal = folder.files.read(file + "-wal")).find("Mira") != journal.npos; };
	ASSERT_TRUE(test::until(holdsMira, [] {}));
	run.reset();
	std::filesystem::remove(file);
	folder.files.write(file + "-wal", journal);
	run = start();
	ASSERT_NE(run->player("mira"), nullptr);
	EXPECT_EQ(run->player("mira")->count({1}), crystals);
	EXPECT_EQ(log, "");
}

TEST_F(StoreTest, WhoLosesAConversationIsToldThoughTheWorldHasKeptIt)
{
	auto run = start();
	run->player("mira"), run->player("lena"), run->player("anna");
	{
		Client client(*run);
		client.names();
		logIn(client, "mira");
		client.ask("chatSend", Value::table({{"conversationType", 1}, {"targetId", "1000004"}, {"content", "Good morning"}}));
	}
	run.reset();
	change("UPDATE record SET content = '{' WHERE state LIKE '%chat pair-1000003-1000004'");
	run = start();
	EXPECT_EQ(run->player("mira"), nullptr);
	EXPECT_EQ(run->player("lena"), nullptr);
	EXPECT_NE(run->player("anna"), nullptr);
}

// One page after the other is harmed.
TEST_F(StoreTest, ABrokenPageCostsNothingButWhatStoodInItAndNobodyLosesItUnknowingly)
{
	makeSmall(folder);
	std::vector<std::string> names{"mira", "lena", "anna", "bert"};
	fillKingdoms(names);
	std::string file = own + "kingdoms.db", whole = folder.files.read(file);
	constexpr size_t size = 4096;
	size_t pages = whole.size() / size;
	EXPECT_GT(pages, 30u);
	auto number = [](size_t one) { return std::string{0, 0, static_cast<char>(one >> 8), static_cast<char>(one)}; };
	struct Damage {
		const char *name;
		std::function<void(std::string &file, size_t page)> harm;
		size_t most; // records lost, for each page
	};
	for (auto &[name, harm, most] : std::vector<Damage>{
			 {"overwritten", [](auto &in, size_t page) { in.replace(page * size, size, size, page % 2 ? '\0' : 'x'); }, 2},
			 {"another's copy", [&](auto &in, size_t page) { in.replace(page * size, size, whole, page / 2 * size, size); }, 2},
			 {"a copy of one below it",
			  [](auto &in, size_t page) {
				  if (in[page * size] == 2) // an inner one; its head names the last below it
					  in.replace(page * size, size, in, (in[page * size + 10] * 256 + uint8_t(in[page * size + 11]) - 1) * size,
								 size);
			  },
			  2},
			 {"called free", [&](auto &in, size_t page) { in.replace(32, 8, number(page + 1) + number(1)); }, 0},
			 {"of another size", [](auto &in, size_t page) { in[16] = static_cast<char>(page % 7 << 4); }, 0}}) {
		size_t lost = 0;
		for (size_t page = 0; page < pages; page += most ? 1 : 5) {
			SCOPED_TRACE(name + (" " + std::to_string(page)));
			std::string broken = whole;
			harm(broken, page);
			folder.files.write(file, broken);
			lost += missing(names);
		}
		EXPECT_LE(lost, most * pages) << name;
	}
}

TEST_F(StoreTest, WhatBreaksWhileTheServerRunsCostsNothing)
{
	makeSmall(folder);
	std::vector<std::string> names{"mira", "lena", "anna", "bert"};
	std::string file = own + "kingdoms.db";
	std::string beside = folder.path + "copy.db";
	auto copyTo = [&](const std::string &to) {
		std::filesystem::copy_file(beside, to, std::filesystem::copy_options::overwrite_existing);
	};
	struct Damage {
		const char *name;
		std::function<void()> harm;
	};
	for (auto &[name, harm] : std::vector<Damage>{
			 {"overwritten",
			  [&] { std::fstream(file, std::ios::in | std::ios::out).seekp(4096) << std::string(40 * 4096, 'x'); }},
			 {"removed", [&] { std::filesystem::remove(file); }},
			 {"emptied", [&] { std::ofstream(file, std::ios::trunc).flush(); }},
			 {"an older copy in its place", [&] { copyTo(file + "2"), std::filesystem::rename(file + "2", file); }},
			 {"an older copy over it", [&] { copyTo(file); }},
			 {"a folder in its place", [&] { std::filesystem::remove(file), std::filesystem::create_directory(file); }},
			 {"without its journal", [&] { std::filesystem::remove(file + "-wal"); }}}) {
		SCOPED_TRACE(name);
		fillKingdoms({"mira", "lena"});
		std::filesystem::copy_file(file, beside, std::filesystem::copy_options::overwrite_existing);
		fillKingdoms(names);
		start()->player("bert")->state("view").set("text", std::string(3 << 20, 'l')); // the library keeps less in memory
		auto run = start();
		harm();
		fill(*run, "mira");
		run->poll(); // saves
		run.reset();
		EXPECT_EQ(missing(names), 0u) << log;
	}
}

// Yesterday's copy is put back after the server has died. The journal is whatever the day has left, of one save or of many.
TEST_F(StoreTest, ACopyThatComesBackDoesntGetTheJournalOfWhatItReplaces)
{
	makeSmall(folder);
	fillKingdoms({"mira"});
	std::string file = own + "kingdoms.db", journal = file + "-wal", yesterday = folder.files.read(file);
	for (int saves = 1; saves < 40; saves *= 3) {
		auto run = start();
		for (int i = 0; i < saves; i++) {
			fill(*run, "lena" + std::to_string(i));
			run->poll();
			run->deliver(true);
		}
		std::string today = folder.files.read(journal);
		run.reset();
		folder.files.write(file, yesterday);
		folder.files.write(journal, today);
		EXPECT_EQ(missing({"mira"}), 0u) << saves;
		EXPECT_EQ(folder.files.read(journal + ".other"), today);
		folder.files.remove(journal + ".other");
	}
	EXPECT_EQ(log.find("broken"), log.npos) << log;
}

// While the server ran without one, which it had begun in the meantime.
TEST_F(StoreTest, ACopyOverADatabaseThatHasJustBegunIsTakenUp)
{
	makeSmall(folder);
	fillKingdoms({"mira"});
	std::string file = own + "kingdoms.db", copy = folder.path + "copy.db";
	std::filesystem::rename(file, copy);
	test::expectComplaint("has come from elsewhere");
	auto run = start();
	run->player("lena");
	run->poll();
	run->deliver(true);
	std::filesystem::copy_file(copy, file, std::filesystem::copy_options::overwrite_existing);
	run->player("anna");
	run->poll();
	run.reset();
	EXPECT_EQ(missing({"mira"}), 0u) << log;
}

// A disk that was away at the start comes back.
TEST_F(StoreTest, ADatabaseThatComesLaterStaysAsItIs)
{
	makeSmall(folder);
	fillKingdoms({"mira"});
	std::filesystem::rename(own, folder.path + "disk");
	test::expectComplaint("has come from elsewhere");
	auto run = start();
	run->player("lena");
	run->poll();
	run->deliver(true);
	std::filesystem::rename(own, folder.path + "empty");
	std::filesystem::rename(folder.path + "disk", own);
	run->player("anna");
	run->poll();
	run->deliver(true);
	run.reset();
	EXPECT_EQ(missing({"mira"}), 0u) << log;
}

TEST_F(StoreTest, AServerThatDiesWhileItSavesWhatIsLeftOfABrokenDatabaseCanDoSoAgain)
{
	makeSmall(folder);
	start()->player("mira")->give({{1, 0, 5}});
	std::string file = own + "kingdoms.db", broken = folder.files.read(file).replace(0, 4096, std::string(4096, 'x'));
	for (int last = 1, status = 1; status != 0; last += 1 + last / 12) {
		ASSERT_LT(last, 1000);
		folder.files.write(file, broken);
		pid_t child = fork();
		if (child == 0) {
			std::atomic<int> steps = 0;
			folder.files.obstacle = [&](const std::string &) {
				if (++steps == last)
					kill(getpid(), SIGKILL);
				return std::string();
			};
			start();
			_exit(0);
		}
		waitpid(child, &status, 0);
		auto run = start();
		EXPECT_EQ(run->player("mira")->count({1}), crystals + 5) << "killed at step " << last;
	}
}

TEST_F(StoreTest, ALoginWritesOnlyWhatItChanges)
{
	auto enter = [&] {
		auto run = start();
		Client client(*run);
		enterKingdom(client);
	};
	enter();
	change("CREATE TABLE written (state TEXT); CREATE TRIGGER note AFTER UPDATE ON record WHEN new.owner"
		   " BEGIN INSERT INTO written VALUES (new.state); END");
	now += 60;
	enter();
	EXPECT_EQ(change("SELECT DISTINCT state FROM written ORDER BY state"), "academyDataAllNtc lord sentryTower things visit ");
}

TEST_F(StoreTest, AKingdomStaysAsItBeganHoweverTheServerStartsLater)
{
	start("mira")->player("mira");
	start("")->player("anna");
	for (const char *kingdom : {"", "mira", "old", "mira", ""}) {
		if (kingdom == std::string("old")) { // versions before this one kept only what had changed
			change("DELETE FROM record WHERE state IN ('beginning', 'guardSync', 'councilSync', 'guideSync')");
			kingdom = "";
		}
		auto run = start(kingdom);
		auto count = [&](const char *name, const char *state, const char *list) {
			return std::as_const(*run->player(name)).state(state)[list].size();
		};
		EXPECT_EQ(count("mira", "guardSync", "troops"), 5u);
		EXPECT_EQ(count("mira", "councilSync", "ministers"), 6u);
		EXPECT_EQ(count("mira", "guideSync", "guideIDs"), 23u);
		EXPECT_EQ(count("anna", "guardSync", "troops") + count("anna", "guideSync", "guideIDs"), 0u);
	}
}

TEST_F(StoreTest, KingdomsOfTheVersionBeforeAreTakenOverOnce)
{
	std::string mira = formerName("mira"), lena = formerName("lena"), anna = formerName("anna");
	folder.files.write(own + "world.json",
					   Json::encode(Value::table({{"born", now - 86400}, {"names", Value::list({mira, anna, lena})}})));
	folder.files.write(
		own + "kingdom.json",
		R"({"lived": 1799999000, "alliances": [{"aid": 7, "members": [1000005]}], "states": {"gifts": {"count": 3}}})");
	folder.files.write(own + mira, formerAccount(1000003, 1));
	folder.files.write(own + lena, formerAccount(1000005, 1));
	folder.files.write(own + anna, "{\"lord\"");
	folder.files.write(own + "saving3.json", "{\"" + mira + "\":" + formerAccount(1000003, 3) + "}");
	folder.files.write(own + "saving4.json", "{\"" + mira + "\":{\"lord\""); // the disk had no more of it
	folder.files.write(own + "saving5.json", "{\"" + mira + "\":" + formerAccount(1000003, 5) + "}");
	folder.files.write(own + "kingdoms.db", std::string(4096, '\0')); // the machine has stopped while it was made
	for (int round = 0; round < 2; round++) {
		auto run = start();
		EXPECT_EQ(run->player("mira")->count({1}), 3);
		EXPECT_EQ(run->player("lena")->count({1}), 1);
		EXPECT_EQ(run->player("lena")->uid(), 1000005);
		EXPECT_EQ(run->world().state("gifts")["count"], 3);
		EXPECT_EQ(run->world().alliances().size(), 1u);
		EXPECT_EQ(run->player("anna"), nullptr);            // broken, which harms nobody else
		EXPECT_FALSE(folder.files.isFileExist(own + mira)); // the disk has all in the database
	}
	folder.files.write(own + "kingdoms.db", std::string(5000, 'x'));
	folder.files.copy(own + "former/" + lena, own + lena); // somebody has put it back
	auto run = start();
	EXPECT_EQ(run->player("mira"), nullptr); // told, and not put back to where she was then
	EXPECT_EQ(run->player("lena"), nullptr);
	EXPECT_EQ(run->player("lena")->count({1}), 1);
	EXPECT_NE(log.find("the last moments are lost"), log.npos);
	EXPECT_TRUE(folder.files.isFileExist(own + "former/" + mira));
}

TEST_F(StoreTest, WhatAnOlderVersionHasLeftHalfSavedGetsIntoItsPlace)
{
	std::string mira = formerName("mira"), lena = formerName("lena"); // it kept the files themselves, or their names
	folder.files.write(own + "saving.json", Json::encode(Value::table({{mira, formerAccount(1000003, 5)}, {lena, true}})));
	folder.files.write(own + lena, formerAccount(1000004, 1));
	folder.files.write(own + lena + ".next", formerAccount(1000004, 7));
	folder.files.write(own + "former", "in the way of those that are taken over");
	auto run = start();
	EXPECT_EQ(run->player("mira")->count({1}), 5);
	EXPECT_EQ(run->player("lena")->count({1}), 7);
	EXPECT_EQ(run->player("lena")->uid(), 1000004);
	run.reset();
	folder.files.write(own + "kingdoms.db", std::string(5000, 'x'));
	EXPECT_EQ(start()->player("mira"), nullptr); // told that she is where she was then
}

// The journal of the database is cut at one place after the other.
TEST_F(StoreTest, AfterAPowerCutAllIsAsItWasAtOneMoment)
{
	auto run = start();
	run->answerWith("tradeBuy", giveAway);
	run->player("mira"), run->player("lena");
	run.reset();
	run = start();
	run->answerWith("tradeBuy", giveAway);
	{
		Client client(*run);
		client.names();
		logIn(client, "mira");
		for (int i = 0; i < 3; i++)
			client.ask("tradeBuy");
	}
	std::string file = own + "kingdoms.db", before = folder.files.read(file), journal = folder.files.read(file + "-wal");
	run.reset();
	std::set<int> seen;
	for (size_t part = 0; part <= 12; part++) {
		folder.files.write(file, before);
		folder.files.write(file + "-wal", std::string_view(journal).substr(0, journal.size() * part / 12));
		run = start();
		int given = run->world().state("gifts")["count"].toInt();
		EXPECT_EQ(run->player("mira")->count({1}), crystals - 7 * given);
		EXPECT_EQ(run->player("lena")->count({1}), crystals + 7 * given);
		seen.insert(given);
		run.reset();
	}
	EXPECT_EQ(seen, (std::set{0, 1, 2, 3}));
	EXPECT_EQ(log, "");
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
}

// A week passes meanwhile, which brings rewards, places and new tasks.
TEST_F(StoreTest, RulesThatCantBeReadLetNobodyInAndCostNothing)
{
	namespace fs = std::filesystem;
	test::expectComplaint("nobody can be let in");
	makeSmall(folder);
	{
		auto run = start();
		Client client(*run);
		enterKingdom(client);
		for (int i = 0; i < 10; i++)
			client.ask("visitBuilding", Value::table({{"areaID", 1}, {"visitType", 2}}));
		run->player("mira")->give({{1, 0, 5}});
	}
	const fs::path before = folder.path + "before", server = own;
	fs::copy(server, before);
	now += 8 * 86400;
	auto live = [&](int expected) {
		auto run = start();
		run->poll();
		Client client(*run);
		client.names();
		EXPECT_EQ(logIn(client, "mira"), expected);
		client.names();
		run.reset();
		return change("SELECT owner || ' ' || state || ' ' || key || ' ' || content FROM record");
	};
	const std::string whole = live(0);
	for (const char *rules :
		 {"tables/server/limited_time_task", "tables/server/daily_task", "tables/server/competition_rank",
		  "tables/server/prosper_level", "tables/server/hero_template", "tables/client/alliance_rank", "server/world"}) {
		SCOPED_TRACE(rules);
		fs::remove_all(server);
		fs::copy(before, server);
		std::string name = rules + std::string(".json"), text = folder.files.read(name), broken = "updatePackage/res/" + name;
		ASSERT_FALSE(text.empty());
		folder.files.write(broken, text.substr(0, text.size() / 2));
		folder.files.purgeCachedEntries();
		live(server::errorCode("RULES_UNREADABLE"));
		folder.files.write(broken, text);
		EXPECT_TRUE(live(0) == whole);
	}
	for (const char *rules : {"tables/server/task/months.json", "server/start/visit.json"}) { // one of several files is missing
		SCOPED_TRACE(rules);
		fs::remove_all(server);
		fs::copy(before, server);
		std::string hidden = folder.files.writablePath() + "updatePackage/res/" + rules;
		fs::create_directories(hidden);
		folder.files.purgeCachedEntries();
		live(server::errorCode("RULES_UNREADABLE"));
		folder.files.removeFolder(hidden);
		EXPECT_TRUE(live(0) == whole);
	}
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
	for (auto &name : {std::string(5000, 'x'), std::string("J\xf6rg")}) // it would be kept; it couldn't be kept as it is
		EXPECT_EQ(logIn(greedy, name.c_str()), server::errorCode("WRONG_PARAMETER"));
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
	int before = run->packages();
	EXPECT_TRUE(test::until([&] { return !client.heard.empty(); }, [&] { run->poll(), client.poll(); }));
	EXPECT_LT(run->packages() - before, 2000) << "the greedy one has been answered first";
	EXPECT_FALSE(client.isCut);
}
