#pragma once

#include "app/game/Client.h"
#include "engine/window/MemoryAhead.h"
#include "engine/window/Window.h"

#include <filesystem>

namespace bench {

// Plays the game as its loop runs it: 60 rounds a second of input, server, game and drawing, all on this thread, while
// others paint. Keeps how long this thread worked in each round.
//
// A machine that does other things makes some rounds of every run longer, but not the same ones. So runs are compared stretch
// by stretch: longestOf() takes the quickest of several runs for each, and of these the longest.
//
// Memory that a program uses for the first time costs a virtual machine up to a hundred times what it costs a player's. So the
// rounds begin when MemoryAhead, which he has too, is ready.
//
// With BENCH_ROUNDS=4 in the environment, each round of 4 milliseconds and more is told, with its time for a profiler (perf
// record -k CLOCK_MONOTONIC).
class Rounds {
public:
	explicit Rounds(const std::string &kingdom = {}); // up to the first picture
	~Rounds();

	void begin(std::string what);                        // from here on it counts anew
	void round(const std::function<void()> &touch = {}); // what the player does in it
	void play(int rounds);
	bool playUntil(const std::function<bool()> &isThere, double seconds = 30);
	bool playUntil(const char *node, double seconds = 30);
	void tap(const char *node);             // pressed in one round, released three later
	void hurry(int rounds, double seconds); // without a pause, for what isn't measured

	// Of the rounds since begin(), milliseconds of the longest in each stretch of them. Stretches overlap by half, since the same
	// thing happens a round or two earlier or later.
	std::vector<double> stretches() const;
	double average() const; // of all since begin()
	static double longestOf(const std::vector<std::vector<double>> &runs);
	static constexpr double frame = 16; // milliseconds, the bound of a round
	// Five runs, and up to ten while a round is too long: what disturbs one is elsewhere in the next, what is slow stays there.
	static bool needsRun(int hasRun, const std::function<double()> &longest)
	{
		return hasRun < 5 || (hasRun < 10 && longest() > frame);
	}
	double found() const { return found_; } // seconds of CPU that finding memory ahead has taken
	static double chip();                   // seconds of CPU that the driver's threads have worked in place of a graphics chip
	game::Client &client() { return *client_; }
	engine::Window &window() { return *window_; }

private:
	engine::MemoryAhead memory_;
	double found_ = 0;
	std::string folder_, what_;
	std::unique_ptr<engine::Window> window_;
	std::unique_ptr<game::Client> client_;
	std::vector<double> rounds_; // milliseconds, since begin()
	double tells_ = 1e9;
	std::chrono::steady_clock::time_point next_;
};

double cpu(clockid_t clock); // seconds

} // namespace bench
