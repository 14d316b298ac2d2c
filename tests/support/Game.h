#pragma once

#include "app/game/Client.h"
#include "app/play/Actor.h"
#include "engine/base/Log.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "server/Server.h"
#include "support/TempFolder.h"
#include "support/until.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace test {

// The real client and its local server, played by touches, on a clock that only wait() moves.
//
//	struct AcademyTest : test::Game {};
//	TEST_F(AcademyTest, ...) { logIn(); tap("btnAcademy"); EXPECT_EQ(text("resCRYSTAL"), "5000"); }
//
// What was put on the log stands in lines(). At the end the client goes and must leave nothing behind.
struct Game : testing::Test {
	Game()
	{
		engine::setLogSink([this](std::string_view line) { log_.emplace_back(line); });
		start();
	}
	~Game() override
	{
		size_t played = log_.size();
		end();
		if (HasFailure())
			showLog(played);
		engine::setLogSink({});
	}

	void start() // always at the same time, as the gems of battles depend on it
	{
		std::string settings = folder.path + "localSetting.json";
		bool isFirst = !std::filesystem::exists(settings);
		if (isFirst) // else a name is drawn by chance
			std::ofstream(settings) << R"({"System:LoginView:UserName-string": "player"})";
		constexpr double wednesdayNoon = 1798027200;
		client = std::make_unique<game::Client>(
			game::Client::Options{.writable = folder.path, .kingdom = kingdom, .born = wednesdayNoon});
		if (isFirst)
			server().player("player"); // or the login would ask where the player's kingdom has gone
	}
	void end() // the kingdom stays on disk
	{
		client.reset();
		EXPECT_EQ(engine::Object::living(), 0);
	}
	void logIn()
	{
		ASSERT_TRUE(waitFor("btnStart"));
		tap("btnStart");
		ASSERT_TRUE(waitFor("MainCityView", 90));
		wait(0.5);
	}

	void wait(double seconds) { actor().wait(seconds); }
	bool waitFor(std::string_view node, double seconds = 10) { return actor().waitFor(node, seconds); }
	// Waits for what comes from a job, the disk or the web, and polls the hosts meanwhile. The game's clock goes no faster than
	// real time, or the game's own time-outs would come first.
	template <class... Host> [[nodiscard]] bool waitUntil(const std::function<bool()> &holds, Host &...hosts)
	{
		using Clock = std::chrono::steady_clock;
		constexpr double longestFrame = 1 / 30.0;
		auto last = Clock::now();
		return until(holds, [&] {
			(hosts.poll(), ...);
			std::chrono::duration<double> passed = Clock::now() - std::exchange(last, Clock::now());
			wait(std::min(passed.count(), longestFrame));
		});
	}
	void tap(std::string_view node) { EXPECT_TRUE(actor().tap(node)) << node << " is not on screen"; }
	void tapSystem(int systemID) // its button at the city's side, which may stand behind "More"
	{
		std::string button = "btnSystem" + std::to_string(systemID);
		for (const char *fold : {"nodeRight/btnFold", "nodeLeft/btnFold"})
			if (!isShown(button) && isShown(fold))
				tap(fold), wait(0.5);
		tap(button);
	}
	void tapBeside() // what closes a box
	{
		actor().tap({320, 20});
		wait(0.5);
	}
	std::string text(std::string_view node) { return actor().text(node); }
	bool isShown(std::string_view node) { return bool(actor().find(node)); }
	game::Actor actor() { return game::Actor(*client); }
	server::Server &server() { return *client->localServer(); }
	const std::vector<std::string> &lines() const { return log_; }

	TempFolder folder;
	std::string kingdom = "mira"; // a prepared one, of level 30; empty: a new lord's
	std::unique_ptr<game::Client> client;

private:
	void showLog(size_t played) const // the last lines before the client went; the whole lies in a file
	{
		constexpr size_t shown = 20;
		auto *test = testing::UnitTest::GetInstance()->current_test_info();
		std::string name = std::string("build/") + test->test_suite_name() + "." + test->name() + ".log";
		std::replace(name.begin() + 6, name.end(), '/', '.'); // of tests with parameters
		std::ofstream file(name);
		for (size_t i = 0; i < log_.size(); i++) {
			file << log_[i] << "\n";
			if (i < played && i + shown >= played)
				std::fprintf(stderr, "  log: %s\n", log_[i].c_str());
		}
		std::fprintf(stderr, "  The whole log: %s\n", file.flush() ? name.c_str() : "it can't be written");
	}

	std::vector<std::string> log_;
};

} // namespace test
