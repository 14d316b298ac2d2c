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

// A first start as a player has it, each frame drawn, in a process of its own.
namespace {

// What one run prints, in this order; the least of several counts.
enum Figure {
	toLogin,     // seconds of CPU, without what other threads draw in place of a graphics chip
	toCity,      // the same
	memory,      // megabytes, at most
	cityFrame,   // milliseconds, while nobody touches it
	cityCalls,   // draw calls of one
	battleFrame, // the same of a battle that waits for the player
	battleCalls,
	battlePixels, // milliseconds of what draws its frame in place of a graphics chip
	figures
};

void tell(const std::vector<double> &line)
{
	for (double number : line)
		std::printf("%.3f ", number);
	std::printf("\n");
}

BENCH_CHILD("start")
{
	double found[figures] = {};
	{
		bench::Rounds game;
		auto worked = [&] { return bench::cpu(CLOCK_PROCESS_CPUTIME_ID) - game.chip(); };
		auto frameOf = [&](int calls) {
			game.begin("frames");
			game.play(60);
			found[calls] = game.window().painter().drawCalls();
			return game.average();
		};
		game.begin("login");
		game.playUntil("btnStart");
		found[toLogin] = worked();
		game.play(30);
		double before = worked();
		tell(game.stretches());
		game.begin("city");
		game.tap("btnStart");
		game.playUntil("MainCityView");
		found[toCity] = worked() - before;
		game.play(200); // until all of it is painted
		tell(game.stretches());
		found[cityFrame] = frameOf(cityCalls);

		game.begin("battle's door");
		game.round([] { BattleActor::open(902010001); });
		game.playUntil([] { return BattleActor::isMyTurn(); });
		tell(game.stretches());
		BattleActor(Actor(game.client())).waitForTurn(); // what is explained has been read
		game.play(60);                                   // and its world stands still
		double pixels = game.chip();
		found[battleFrame] = frameOf(battleCalls);
		found[battlePixels] = 1000 * (game.chip() - pixels) / 60;
	}
	rusage used{};
	getrusage(RUSAGE_SELF, &used);
	found[memory] = static_cast<double>(used.ru_maxrss) / 1024;
	tell({std::begin(found), std::end(found)});
}

// The best of a few: what else the machine does only adds to it.
struct Starts {
	std::vector<double> least = std::vector<double>(figures, 1e9);
	enum Phase { login, city, battle, phases };
	std::vector<std::vector<double>> rounds[phases]; // of each run, by stretches

	Starts()
	{
		for (int run = 0; run < 5; run++) {
			std::istringstream output(bench::childOutput("start"));
			std::vector<std::vector<double>> lines;
			for (std::string line; std::getline(output, line);) {
				std::istringstream numbers(line);
				lines.emplace_back(std::istream_iterator<double>(numbers), std::istream_iterator<double>());
			}
			if (lines.size() != phases + 1 || lines[phases].size() != figures)
				continue;
			for (size_t phase = 0; phase < phases; phase++)
				rounds[phase].push_back(lines[phase]);
			for (size_t i = 0; i < figures; i++)
				least[i] = std::min(least[i], lines[phases][i]);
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
BENCH("longest round of the login screen, milliseconds", 16)
{
	return bench::Rounds::longestOf(starts().rounds[Starts::login]);
}
BENCH("longest round from the tap to the painted city, milliseconds", 16)
{
	return bench::Rounds::longestOf(starts().rounds[Starts::city]);
}
BENCH("longest round from a battle's door to the first turn, milliseconds", 16)
{
	return bench::Rounds::longestOf(starts().rounds[Starts::battle]);
}
BENCH("a frame of the city, milliseconds", 4)
{
	return start(cityFrame);
}
BENCH("a frame of the city, draw calls", 45)
{
	return start(cityCalls);
}
BENCH("memory until the first battle, megabytes", 400)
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
