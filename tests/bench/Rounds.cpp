/*
 * Runs a client with an offscreen window round by round and keeps the milliseconds that this
 * thread worked in each. The constructor gets memory, window and client ready; begin() clears the
 * record, round() adds to it, and stretches() and average() read it. The ways to play, wait and
 * tap all go through round(), so they are recorded and paced alike, while hurry() goes past it.
 */
#include "bench/Rounds.h"

#include "app/play/Actor.h"
#include "bench/Bench.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

#include <unistd.h>

#include <fstream>
#include <numeric>
#include <thread>

using namespace game;

namespace bench {

double cpu(clockid_t clock)
{
	timespec time{};
	clock_gettime(clock, &time);
	return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

Rounds::Rounds(const std::string &kingdom)
{
	engine::setLogSink([](auto) {});
	memory_.finish();
	found_ = cpu(CLOCK_PROCESS_CPUTIME_ID);
	// Unset, the limit stays at 1e9 and no round is told. Text that isn't a number becomes 0, and
	// then all are.
	if (const char *least = std::getenv("BENCH_ROUNDS"))
		tells_ = std::atof(least);
	folder_ = std::filesystem::temp_directory_path() / ("kingdom-bench-" + std::to_string(getpid())) / "";
	window_ = std::make_unique<engine::Window>(engine::Window::Options{.title = "Kingdom", .offscreen = true});
	client_ = std::make_unique<Client>(Client::Options{.writable = folder_, .kingdom = kingdom, .window = window_.get()});
	window_->draw(); // until now nothing has moved that could stand still
	next_ = std::chrono::steady_clock::now();
}

Rounds::~Rounds()
{
	// The client holds a pointer to the window, so it goes first. The folder it writes to goes
	// last.
	client_.reset();
	window_.reset();
	std::filesystem::remove_all(folder_);
}

// Sums the first number of schedstat, the nanoseconds on a core, over the llvmpipe threads. It
// counts from the start of each thread, so a measurement needs the difference of two calls.
double Rounds::chip()
{
	double nanoseconds = 0;
	for (auto &thread : std::filesystem::directory_iterator("/proc/self/task")) {
		std::string name;
		double worked = 0;
		if (std::ifstream(thread.path() / "comm") >> name && name.starts_with("llvmpipe") &&
			std::ifstream(thread.path() / "schedstat") >> worked)
			nanoseconds += worked;
	}
	return nanoseconds * 1e-9;
}

void Rounds::begin(std::string what)
{
	what_ = std::move(what);
	rounds_.clear();
}

void Rounds::round(const std::function<void()> &touch)
{
	constexpr double seconds = 1 / 60.0;
	// A late round isn't made up for by a burst of short ones. If the deadline was 16.7 ms and the
	// work took until 40, the next deadline is 40 rather than 33.3, and the one after it about
	// 56.7.
	next_ = std::max(next_ + std::chrono::microseconds(16667), std::chrono::steady_clock::now());
	double clock = cpu(CLOCK_MONOTONIC), began = worked();
	// This and the poll count as part of the touch time.
	memory_.keep();
	window_->poll();
	if (touch)
		touch();
	double touched = worked();
	client_->frame(seconds);
	double played = worked();
	window_->draw();
	double drawn = worked();
	double took = 1000 * (drawn - began);
	if (took >= tells_)
		std::fprintf(stderr, "%6.1f ms = %5.1f touch + %5.1f game + %5.1f drawing  %s, round %d, %.4f to %.4f\n", took,
					 1000 * (touched - began), 1000 * (played - touched), 1000 * (drawn - played), what_.c_str(),
					 int(rounds_.size()), clock, cpu(CLOCK_MONOTONIC));
	rounds_.push_back(took);
	window_->painter().read(); // else what draws in place of a graphics chip falls behind, and this thread works for it
	std::this_thread::sleep_until(next_);
}

// Stretches are ten rounds long and begin at every fifth. For 21 rounds they begin at 0, 5, 10, 15
// and 20, the last with a single round in it.
std::vector<double> Rounds::stretches() const
{
	constexpr size_t half = 5;
	std::vector<double> longest;
	for (size_t first = 0; first < rounds_.size(); first += half)
		longest.push_back(
			*std::max_element(rounds_.begin() + long(first), rounds_.begin() + long(std::min(first + 2 * half, rounds_.size()))));
	return longest;
}

double Rounds::average() const
{
	// Needs at least one round since begin(), or it divides 0 by 0.
	return std::accumulate(rounds_.begin(), rounds_.end(), 0.0) / static_cast<double>(rounds_.size());
}

// For the runs {5, 20} and {18, 7} the quickest are 5 and 7, so the result is 7: neither 20 nor 18
// came twice. The first run sets how many stretches count, and a shorter run is passed over where
// it has none. No runs give 1e9.
double Rounds::longestOf(const std::vector<std::vector<double>> &runs)
{
	double longest = runs.empty() ? 1e9 : 0;
	for (size_t i = 0; !runs.empty() && i < runs[0].size(); i++) {
		double quickest = 1e9;
		for (auto &run : runs)
			if (i < run.size())
				quickest = std::min(quickest, run[i]);
		longest = std::max(longest, quickest);
	}
	return longest;
}

void Rounds::play(int rounds)
{
	for (int i = 0; i < rounds; i++)
		round();
}

bool Rounds::playUntil(const std::function<bool()> &isThere, double seconds)
{
	// Counts rounds, not the clock: 30 seconds are at most 1,800 rounds, however long they take.
	// The last question after the loop lets the final round count.
	for (int left = int(seconds * 60); left > 0 && !isThere(); left--)
		round();
	return isThere();
}

bool Rounds::playUntil(const char *node, double seconds)
{
	return playUntil([&] { return bool(Actor(*client_).find(node)); }, seconds);
}

void Rounds::tap(const char *name)
{
	// The centre is taken once, before the press, so the release comes at the same point even if
	// the node has moved. A missing node throws, where playUntil() returns false.
	Ref<Node> node = Actor(*client_).find(name);
	if (!node)
		throw std::runtime_error(std::string("nothing to tap: ") + name);
	Size size = node->getContentSize();
	Point at = node->toWorld({size.width / 2, size.height / 2});
	round([&] { engine::director().touches().touch(0, engine::TouchPhase::began, at); });
	play(2);
	round([&] { engine::director().touches().touch(0, engine::TouchPhase::ended, at); });
}

void Rounds::hurry(int rounds, double seconds)
{
	for (int i = 0; i < rounds; i++) {
		// No window, no sleep and no record here. The deadline falls behind meanwhile, and the
		// next round() sets it to the present.
		client_->settle();
		client_->frame(seconds);
	}
}

} // namespace bench
