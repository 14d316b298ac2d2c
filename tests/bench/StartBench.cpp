#include "app/common/ui/UIMgr.h"
#include "app/play/Actor.h"
#include "app/play/BattleActor.h"
#include "bench/Bench.h"
#include "bench/Rounds.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Texture.h"

#include <sys/resource.h>

#include <cstdio>
#include <iterator>
#include <sstream>

using namespace game;

// A first start as a player has it, and a battle as one has it later, each frame drawn, in processes of their own.
namespace {

// What one run prints, in this order; the least of several counts.
enum Figure {
	toLogin,     // seconds of CPU, without what other threads draw in place of a graphics chip
	toCity,      // the same
	cityFrame,   // milliseconds, while nobody touches it
	cityCalls,   // draw calls of one
	battleFrame, // the same of a battle that waits for the player
	battleCalls,
	battlePixels, // milliseconds of what draws its frame in place of a graphics chip
	memory,       // megabytes, at most
	figures
};

enum Phase { login, city, battle, phases };

void tell(const char *what, const std::vector<double> &line)
{
	std::printf("%s", what);
	for (double number : line)
		std::printf(" %.3f", number);
	std::printf("\n");
}

BENCH_CHILD("start")
{
	bench::Rounds game;
	auto worked = [&] { return bench::cpu(CLOCK_PROCESS_CPUTIME_ID) - game.chip() - game.found(); };
	game.begin("login");
	game.playUntil("btnStart");
	double begun = worked();
	game.play(30);
	double before = worked();
	tell("login", game.stretches());
	game.begin("city");
	game.tap("btnStart");
	game.playUntil("MainCityView");
	double entered = worked();
	game.play(200); // until all of it is painted
	tell("city", game.stretches());
	tell("figures", {begun, entered - before});
}

// Mira's, since a new lord is told a story first.
BENCH_CHILD("battle")
{
	std::vector<double> found;
	{
		bench::Rounds game("mira");
		auto addFrame = [&] {
			game.begin("frames");
			game.play(60);
			found.push_back(game.average());
			found.push_back(game.window().painter().drawCalls());
		};
		game.playUntil("btnStart");
		game.tap("btnStart");
		game.playUntil("MainCityView");
		game.play(200);
		addFrame();
		game.begin("battle's door");
		game.round([] { BattleActor::open(902010001); });
		game.playUntil([] { return BattleActor::isMyTurn(); });
		tell("battle", game.stretches());
		BattleActor(Actor(game.client())).waitForTurn(); // what is explained has been read
		game.play(60);                                   // and its world stands still
		double pixels = game.chip();
		addFrame();
		found.push_back(1000 * (game.chip() - pixels) / 60);
	}
	rusage used{};
	getrusage(RUSAGE_SELF, &used);
	found.push_back(static_cast<double>(used.ru_maxrss) / 1024);
	tell("figures", found);
}

// What a new lord is told first has a picture that covers the screen. How many times as much a frame costs, the graphics chip's
// work with it, as when there is nothing behind that picture.
BENCH_CHILD("story")
{
	bench::Rounds game;
	game.playUntil("btnStart");
	for (auto [button, next] : {std::pair("btnStart", "ImageSelectView/btnChoose"),
								{"ImageSelectView/btnChoose", "NamingView/btnTake"},
								{"NamingView/btnTake", "gamePlotView/labGoOn"}}) {
		game.tap(button);
		game.playUntil(next);
	}
	game.play(200);
	Node &behind = gUIMgr->getByName("MainCityView")->node;
	double least[2] = {1e9, 1e9};
	for (int turn = 0; turn < 8; turn++) {
		behind.setVisible(turn % 2 == 0);
		game.play(5);
		double before = game.chip() + bench::worked();
		game.play(30);
		least[turn % 2] = std::min(least[turn % 2], game.chip() + bench::worked() - before);
	}
	std::printf("%.3f\n", least[0] / least[1]);
}

// The best of a few: what else the machine does only adds to it.
struct Starts {
	std::vector<double> least = std::vector<double>(figures, 1e9);
	std::vector<std::vector<double>> rounds[phases]; // of each run, by stretches

	Starts()
	{
		auto longest = [this](Phase part) { return bench::Rounds::longestOf(rounds[part]); };
		for (int run = 0; bench::Rounds::needsRun(run, [&] { return std::max(longest(login), longest(city)); }); run++)
			read("start", {login, city}, toLogin);
		for (int run = 0; bench::Rounds::needsRun(run, [&] { return longest(battle); }); run++)
			read("battle", {battle}, cityFrame);
	}
	void read(const char *child, const std::vector<Phase> &parts, size_t figure)
	{
		std::istringstream output(bench::childOutput(child));
		auto next = [&output] {
			std::string line, name;
			std::getline(output, line);
			std::istringstream words(line);
			words >> name;
			return std::vector<double>(std::istream_iterator<double>(words), {});
		};
		for (Phase part : parts)
			if (auto line = next(); !line.empty())
				rounds[part].push_back(line);
		for (double number : next()) {
			least.at(figure) = std::min(least.at(figure), number);
			figure++;
		}
	}
};

const Starts &starts()
{
	static const Starts all;
	return all;
}

double start(Figure figure)
{
	return starts().least[figure];
}

} // namespace

BENCH("from the program's start to the login screen, seconds of CPU", 1)
{
	return start(toLogin);
}
BENCH("from there to the city, seconds of CPU", 1)
{
	return start(toCity);
}
BENCH("longest round of the login screen, milliseconds", bench::Rounds::frame)
{
	return bench::Rounds::longestOf(starts().rounds[login]);
}
BENCH("longest round from the tap to the painted city, milliseconds", bench::Rounds::frame)
{
	return bench::Rounds::longestOf(starts().rounds[city]);
}
BENCH("longest round from a battle's door to the first turn, milliseconds", bench::Rounds::frame)
{
	return bench::Rounds::longestOf(starts().rounds[battle]);
}
BENCH("a frame of the city, milliseconds", 4)
{
	return start(cityFrame);
}
BENCH("a frame of the city, draw calls", 45)
{
	return start(cityCalls);
}
BENCH("memory until a battle, megabytes", 400)
{
	return start(memory);
}
BENCH("a frame of a battle, milliseconds", 4)
{
	return start(battleFrame);
}
BENCH("a frame of a battle, draw calls", 60)
{
	return start(battleCalls);
}
BENCH("a frame of a battle, milliseconds of the graphics chip", 40)
{
	return start(battlePixels);
}
BENCH("the first story, in what its own picture costs", 1.1)
{
	std::string found = bench::childOutput("story");
	return found.empty() ? 1e9 : std::stod(found);
}
