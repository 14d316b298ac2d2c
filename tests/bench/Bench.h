#pragma once

#include <algorithm>
#include <chrono>
#include <ctime>
#include <functional>
#include <map>
#include <string>
#include <vector>

// Measures the release build: ./dev bench prints each figure beside its bound and fails when one is missed.
//
//	BENCH("a step, in plain calls", 15) { return bench::ratio([] { ... }, [] { ... }); }
//
// Ratios of two measurements of one run hold on any machine; prefer them.
namespace bench {

struct Measurement {
	std::string name;
	double bound; // at most this
	double (*measure)();
};
std::vector<Measurement> &all();
bool add(const char *name, double bound, double (*measure)());
// What is measured in a process of its own: run by childOutput("name"), or by hand: kingdom-bench --child name
std::map<std::string, void (*)()> &children();
std::string childOutput(const std::string &name); // what it has printed; empty: it failed

// Seconds that this thread has worked, without what it waited for a core.
inline double worked()
{
	timespec time{};
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
	return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Repeats a run until it is long enough for the clock; the seconds of one. Asking how long one has worked takes long itself.
template <class F> double once(F &&run)
{
	using Clock = std::chrono::steady_clock;
	int count = 0;
	auto until = Clock::now() + std::chrono::milliseconds(4);
	double begin = worked();
	do {
		run();
		count++;
	} while (Clock::now() < until);
	return (worked() - begin) / count;
}

// The quickest of many, since a machine that does other things only makes it slower.
template <class F> double seconds(F &&run)
{
	double best = 1e9;
	for (int round = 0; round < 20; round++)
		best = std::min(best, once(run));
	return best;
}

// How many times as long one run takes as another, in turns. Who shares a core with a busy neighbour suffers more in one kind of
// work than in another, often for a second, so it goes on for two. The quickest two don't count: the clock of work errs at times.
template <class F, class G> double ratio(F &&run, G &&other)
{
	constexpr size_t rounds = 250, third = 2;
	std::vector<double> all(rounds), allOther(rounds);
	for (size_t round = 0; round < rounds; round++) {
		all[round] = once(run);
		allOther[round] = once(other);
	}
	std::ranges::sort(all);
	std::ranges::sort(allOther);
	return all[third] / allOther[third];
}

// The compiler has to work the value out.
template <class T> void keep(const T &value)
{
	asm volatile("" : : "r"(&value) : "memory");
}

} // namespace bench

#define BENCH_CHILD(name)                                                                                                        \
	static void BENCH_JOIN(childOf, __LINE__)();                                                                                 \
	static const bool BENCH_JOIN(childAdded, __LINE__) = (bench::children()[name] = BENCH_JOIN(childOf, __LINE__)) != nullptr;   \
	static void BENCH_JOIN(childOf, __LINE__)()
#define BENCH_JOIN2(a, b) a##b
#define BENCH_JOIN(a, b) BENCH_JOIN2(a, b)
#define BENCH(name, bound)                                                                                                       \
	static double BENCH_JOIN(benchOf, __LINE__)();                                                                               \
	static const bool BENCH_JOIN(benchAdded, __LINE__) = bench::add(name, bound, BENCH_JOIN(benchOf, __LINE__));                 \
	static double BENCH_JOIN(benchOf, __LINE__)()
