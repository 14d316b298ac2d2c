#include "app/game/Client.h"
#include "app/play/BattleActor.h"
#include "bench/Bench.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Texture.h"
#include "engine/window/Window.h"

#include <sys/resource.h>

#include <cstdio>
#include <ctime>
#include <filesystem>

using namespace game;

// A first start as a player has it, each frame drawn, in a process of its own.
namespace {

struct Start {
	double toLogin = 1e9, toCity = 1e9; // seconds of CPU, without what other threads draw in place of a graphics chip
	double longestStep = 1e9;           // milliseconds that the logic thread worked without a pause, from the first picture on
	double memory = 1e9;                // megabytes, at most
	double cityFrame = 1e9, cityCalls = 1e9;     // milliseconds and draw calls of the city while nobody touches it
	double battleFrame = 1e9, battleCalls = 1e9; // the same of a battle that waits for the player
	double battlePixels = 1e9;                   // milliseconds of what draws its frame in place of a graphics chip
};

double cpu(clockid_t clock)
{
	timespec time{};
	clock_gettime(clock, &time);
	return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

template <class F> double milliseconds(F &&step)
{
	double begin = bench::worked();
	step();
	return 1000 * (bench::worked() - begin);
}

int startOnce()
{
	engine::setLogSink([](auto) {});
	std::string folder = std::filesystem::temp_directory_path() / ("kingdom-start-" + std::to_string(getpid())) / "";
	double longest = 0, toLogin = 0, chip = 0, toCity = 0, cityFrame = 0, battleFrame = 0, battlePixels = 0;
	int cityCalls = 0, battleCalls = 0;
	{
		std::unique_ptr<engine::Window> window;
		std::unique_ptr<Client> client;
		auto take = [&](auto &&step) { longest = std::max(longest, milliseconds(step)); };
		auto play = [&](const char *until) {
			for (int frame = 0; frame < 30 || !Actor(*client).find(until); frame++) {
				take([&] { client->settle(); });
				take([&] { client->frame(1 / 30.0); });
				double all = cpu(CLOCK_PROCESS_CPUTIME_ID), own = cpu(CLOCK_THREAD_CPUTIME_ID);
				take([&] { window->draw(); });
				chip += cpu(CLOCK_PROCESS_CPUTIME_ID) - all - (cpu(CLOCK_THREAD_CPUTIME_ID) - own);
			}
		};
		window = std::make_unique<engine::Window>(engine::Window::Options{.title = "Kingdom", .offscreen = true});
		client = std::make_unique<Client>(Client::Options{.writable = folder, .window = window.get()});
		window->draw(); // until now nothing has moved that could stand still
		play("btnStart");
		toLogin = cpu(CLOCK_PROCESS_CPUTIME_ID) - chip;
		Actor(*client).tap("btnStart");
		play("MainCityView");
		toCity = cpu(CLOCK_PROCESS_CPUTIME_ID) - chip - toLogin;
		for (int frame = 0; frame < 200; frame++) { // until all of it is painted
			client->frame(1 / 30.0), window->draw();
			if (frame % 10 == 0) // else what draws in place of a graphics chip falls behind, and its memory grows
				window->picture();
		}
		constexpr int frames = 60, pictures = 15;
		auto frameOf = [&] {
			double sum = 0;
			for (int frame = 0; frame < frames; frame++) {
				sum += milliseconds([&] { client->frame(1 / 60.0), window->draw(); });
				if (frame % (frames / pictures) == 0)
					window->picture(); // or this thread waits for what draws in place of a graphics chip
			}
			return sum / frames;
		};
		cityFrame = frameOf();
		cityCalls = window->painter().drawCalls();
		BattleActor player{Actor(*client)};
		player.begin(902010001);
		player.waitForTurn();
		for (int frame = 0; frame < 10; frame++) { // all that is new gets painted, and its world stands still
			client->frame(1 / 60.0), window->draw();
			window->picture();
		}
		double all = cpu(CLOCK_PROCESS_CPUTIME_ID);
		battleFrame = frameOf();
		battlePixels = 1000 * (cpu(CLOCK_PROCESS_CPUTIME_ID) - all) / (frames + pictures) - battleFrame;
		battleCalls = window->painter().drawCalls();
	}
	std::filesystem::remove_all(folder);
	rusage used{};
	getrusage(RUSAGE_SELF, &used);
	std::printf("%f %f %f %f %f %d %f %d %f\n", toLogin, toCity, longest, static_cast<double>(used.ru_maxrss) / 1024, cityFrame,
				cityCalls, battleFrame, battleCalls, battlePixels);
	return 0;
}

const bool isChild = (bench::child = startOnce) != nullptr;

// The best of a few: what else the machine does only adds to it.
const Start &start()
{
	static const Start best = [] {
		Start least;
		std::string self = std::filesystem::read_symlink("/proc/self/exe");
		for (int run = 0; run < 4; run++) {
			FILE *child = popen((self + " --child").c_str(), "r");
			Start one;
			if (child && std::fscanf(child, "%lf %lf %lf %lf %lf %lf %lf %lf %lf", &one.toLogin, &one.toCity, &one.longestStep,
									 &one.memory, &one.cityFrame, &one.cityCalls, &one.battleFrame, &one.battleCalls,
									 &one.battlePixels) == 9)
				least = {std::min(least.toLogin, one.toLogin),          std::min(least.toCity, one.toCity),
						 std::min(least.longestStep, one.longestStep),  std::min(least.memory, one.memory),
						 std::min(least.cityFrame, one.cityFrame),      std::min(least.cityCalls, one.cityCalls),
						 std::min(least.battleFrame, one.battleFrame),  std::min(least.battleCalls, one.battleCalls),
						 std::min(least.battlePixels, one.battlePixels)};
			if (child)
				pclose(child);
		}
		return least;
	}();
	return best;
}

} // namespace

BENCH("from the program's start to the login screen, seconds of CPU", 1)
{
	return start().toLogin;
}
BENCH("from there to the city, seconds of CPU", 1)
{
	return start().toCity;
}
BENCH("longest step from the first picture to the city, milliseconds", 50)
{
	return start().longestStep;
}
BENCH("a frame of the city, milliseconds", 4)
{
	return start().cityFrame;
}
BENCH("a frame of the city, draw calls", 40)
{
	return start().cityCalls;
}
BENCH("memory until the city, megabytes", 400)
{
	return start().memory;
}
BENCH("a frame of a battle, milliseconds", 4)
{
	return start().battleFrame;
}
BENCH("a frame of a battle, draw calls", 60)
{
	return start().battleCalls;
}
BENCH("a frame of a battle, milliseconds of the graphics chip", 40)
{
	return start().battlePixels;
}
