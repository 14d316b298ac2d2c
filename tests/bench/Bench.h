#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <vector>

// Measures the release build: ./dev bench prints each figure beside its bound and fails when one is missed.
//
//	BENCH("a step, in plain calls", 15) { return bench::seconds([] { ... }) / bench::seconds([] { ... }); }
//
// Ratios of two measurements of one run hold on any machine; prefer them.
namespace bench {

struct Measurement {
	std::string name;
	double bound; // at most this
	double (*measure)();
};
std::vector<Measurement> &all();

// The quickest of several runs, each repeated until it is long enough for the clock.
template <class F> double seconds(F &&run)
{
	using Clock = std::chrono::steady_clock;
	double best = 1e9;
	for (int round = 0; round < 7; round++) {
		int count = 0;
		auto begin = Clock::now();
		std::chrono::duration<double> passed{};
		do {
			run();
			count++;
		} while ((passed = Clock::now() - begin).count() < 0.01);
		best = std::min(best, passed.count() / count);
	}
	return best;
}

// The compiler has to work the value out.
template <class T> void keep(const T &value) { asm volatile("" : : "r"(&value) : "memory"); }

} // namespace bench

#define BENCH_JOIN2(a, b) a##b
#define BENCH_JOIN(a, b) BENCH_JOIN2(a, b)
#define BENCH(name, bound) \
	static double BENCH_JOIN(benchOf, __LINE__)(); \
	static const bool BENCH_JOIN(benchAdded, __LINE__) = (bench::all().push_back({name, bound, BENCH_JOIN(benchOf, __LINE__)}), true); \
	static double BENCH_JOIN(benchOf, __LINE__)()
