#include "bench/Bench.h"

#include <cstdio>
#include <cstring>

int (*bench::child)() = nullptr;

std::vector<bench::Measurement> &bench::all()
{
	static std::vector<Measurement> list;
	return list;
}

bool bench::add(const char *name, double bound, double (*measure)())
{
	all().push_back({name, bound, measure});
	return true;
}

int main(int argc, char **argv) // the words that the names of those to run contain
{
	if (argc > 1 && std::strcmp(argv[1], "--child") == 0)
		return bench::child();
	int missed = 0;
	for (auto &[name, bound, measure] : bench::all()) {
		if (argc > 1 && name.find(argv[1]) == name.npos)
			continue;
		double value = measure();
		bool isMissed = value > bound;
		missed += isMissed;
		std::printf("%-60s %10.2f  at most %g%s\n", name.c_str(), value, bound, isMissed ? "  MISSED" : "");
	}
	return missed ? 1 : 0;
}
