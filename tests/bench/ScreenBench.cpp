/*
 * Opens the game's screens one after the other in child processes and judges what they print. The
 * children "screens" and "heaviest" write a line for each screen, its longest rounds and then its
 * name; "memory" writes one number for each pass through all of them. The benchmarks at the end
 * start the children and parse that output, so its format has to change on both sides at once. A
 * first opening happens once in a process, which is why each run needs a new one.
 */
#include "app/play/Actor.h"
#include "app/play/Samples.h"
#include "bench/Bench.h"
#include "bench/Rounds.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "server/Commands.h"

#include <malloc.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <iterator>
#include <map>
#include <sstream>

using namespace game;

// Screens in an established kingdom: how long their first opening takes, and what all of them leave in memory.
namespace {

// Passes the sample's lines for the server to the local one. If there were any, half a second is
// left for them to take effect before the screen opens.
void prepare(Client &client, const Sample &sample)
{
	for (const Value &line : sample.arguments["server"].items())
		server::obey(*client.localServer(), line.toText());
	if (sample.arguments["server"])
		Actor(client).wait(0.5);
}

void closeAll(Client &client, const std::string &but)
{
	// The top is asked for anew after each closing. The loop also ends at the last view, so the
	// stack isn't emptied if the named one isn't in it.
	for (auto top = gUIMgr->getStackTop(); top && gUIMgr->getStack().size() > 1 && top->_name != but; top = gUIMgr->getStackTop())
		gUIMgr->close(top, true);
	Actor(client).wait(0.1);
}

// The longest round of each one's first second, in the order in which they are opened; the last is a line's name.
void openAll(const std::function<std::vector<Sample>()> &samples)
{
	bench::Rounds game("mira");
	game.playUntil("btnStart");
	game.tap("btnStart");
	game.playUntil("MainCityView");
	// A second for the city to come to rest, so that its own opening isn't counted with the first
	// screen.
	game.play(60);
	for (auto &sample : samples()) {
		prepare(game.client(), sample);
		game.begin(sample.name);
		try {
			// Opening takes place within a round, so its cost is in the first number. With the 20
			// that follow there are 21 rounds, which make five stretches.
			game.round([&] { sample.open(); });
			game.play(20);
		} catch (const std::exception &error) {
			// Errors go to stderr, since stdout is parsed. The line is still printed, with the
			// rounds up to the error.
			std::fprintf(stderr, "%s: %s\n", sample.name.c_str(), error.what());
		}
		for (double longest : game.stretches())
			std::printf("%.3f ", longest);
		std::printf("%s\n", sample.name.c_str());
		std::fflush(stdout);
		closeAll(game.client(), "MainCityView");
	}
}

// Those that took longest when all were measured: kingdom-bench --child screens
constexpr const char *heaviest[] = {
	"ActivityChapterView",   "CouncilMainView",   "GuardAtlasView",           "AcademyMainView",
	"ActivityChallengeView", "CollectView",       "AdventureChapterMainView", "ActivityChapterTroopSelectView",
	"AllianceMainView",      "AcademyLibraryView"};

std::vector<Sample> named(const std::vector<std::string> &names)
{
	std::vector<Sample> samples;
	// Takes the first sample of that name, and throws if there is none.
	for (const std::string &name : names)
		samples.push_back(Sample::of(name).at(0));
	return samples;
}

// All of them, or those that BENCH_SCREENS names: "ChapterMapView ChatView"
BENCH_CHILD("screens")
{
	const char *some = std::getenv("BENCH_SCREENS");
	std::istringstream words(some ? some : "");
	std::vector<std::string> names((std::istream_iterator<std::string>(words)), {});
	openAll([&] { return some ? named(names) : Sample::all(); });
}
BENCH_CHILD("heaviest")
{
	openAll([] { return named({std::begin(heaviest), std::end(heaviest)}); });
}

// Megabytes in use after each round through all screens.
BENCH_CHILD("memory")
{
	engine::setLogSink([](auto) {});
	std::string folder = std::filesystem::temp_directory_path() / ("kingdom-bench-" + std::to_string(getpid())) / "";
	{
		// The block ends the client's life before its folder is removed.
		Client client({.writable = folder, .kingdom = "mira"});
		Actor player(client);
		player.waitFor("btnStart");
		player.tap("btnStart");
		player.waitFor("MainCityView", 90);
		auto samples = Sample::all();
		for (int round = 1; round <= 8; round++) {
			for (auto &sample : samples) {
				constexpr Point corner{1, 1};
				engine::director().touches().touch(0, engine::TouchPhase::began, corner); // or the game logs out
				engine::director().touches().touch(0, engine::TouchPhase::cancelled, corner);
				// What the server is told stays in force, so later rounds open the same screens
				// without adding to its state.
				if (round == 1)
					prepare(client, sample);
				try {
					sample.open();
					player.wait(0.1);
				} catch (const std::exception &) { // NOLINT(bugprone-empty-catch): ./dev shot tells of it
				}
				// Drawn once, so that memory which drawing takes is counted too.
				engine::Painter &painter = engine::director().painter();
				painter.begin(engine::director().screen().realSize, engine::director().screen().sizeInPixels);
				engine::director().draw(painter);
				painter.end();
				closeAll(client, "MainCityView");
			}
			auto used = mallinfo2();
			// Large blocks are mapped on their own and missing from uordblks, so hblkhd is added.
			std::printf("%.1f\n", static_cast<double>(used.uordblks + used.hblkhd) / 1e6);
			std::fflush(stdout);
		}
	}
	std::filesystem::remove_all(folder);
}

} // namespace

BENCH("longest round at the first opening of the ten heaviest screens, milliseconds", bench::Rounds::frame)
{
	std::map<std::string, std::vector<std::vector<double>>> runs; // by screen
	auto longestYet = [&runs] {
		// Stays at 1e9 until all ten screens have reported, so a screen that never prints can't
		// pass unnoticed.
		double most = runs.size() == std::size(heaviest) ? 0 : 1e9;
		for (auto &[name, stretches] : runs)
			most = std::max(most, bench::Rounds::longestOf(stretches));
		return most;
	};
	for (int run = 0; bench::Rounds::needsRun(run, longestYet); run++) {
		std::istringstream output(bench::childOutput("heaviest"));
		for (std::string line; std::getline(output, line);) {
			std::istringstream words(line);
			std::vector<double> stretches;
			// Reads numbers until the name stops it. "12.300 8.100 CollectView" gives 12.3 and
			// 8.1, filed under what follows the last space.
			for (double longest; words >> longest;)
				stretches.push_back(longest);
			runs[line.substr(line.rfind(' ') + 1)].push_back(stretches);
		}
	}
	return longestYet();
}

BENCH("memory after eight rounds through all screens, by that after four", 1.1)
{
	std::istringstream output(bench::childOutput("memory"));
	std::vector<double> rounds((std::istream_iterator<double>(output)), {});
	// Compares the eighth round with the fourth, when what is kept after a first opening is
	// already there: 50 MB that become 54 give 1.08. Any other count of numbers means that the
	// child didn't get through, and gives 1e9.
	return rounds.size() == 8 ? rounds[7] / rounds[3] : 1e9;
}
