/*
 * Keeps the benches and the child runs by name, and runs those asked for. Without --child, main
 * measures each chosen bench and compares it with its bound. A bench that needs a fresh process
 * calls childOutput, which starts this same program again with --child.
 */
#include "bench/Bench.h"

#include <cstdio>
#include <cstring>
#include <filesystem>

std::map<std::string, void (*)()> &bench::children()
{
	// Built at the first call, so other files can add to it while their globals are set up, in
	// whatever order.
	static std::map<std::string, void (*)()> all;
	return all;
}

std::string bench::childOutput(const std::string &name)
{
	std::string self = std::filesystem::read_symlink("/proc/self/exe"), output;
	FILE *child = popen((self + " --child " + name).c_str(), "r");
	if (!child)
		return {};
	char part[4096];
	while (size_t count = std::fread(part, 1, sizeof part, child))
		output.append(part, count);
	// What a failed child has printed is dropped.
	return pclose(child) == 0 ? output : "";
}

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
	if (argc > 2 && std::strcmp(argv[1], "--child") == 0) {
		bench::children().at(argv[2])();
		return 0;
	}
	int missed = 0, measured = 0;
	for (auto &[name, bound, measure] : bench::all()) {
		if (argc > 1 && name.find(argv[1]) == name.npos)
			continue;
		measured++;
		double value = measure();
		bool isMissed = value > bound;
		missed += isMissed;
		std::printf("%-60s %10.2f  at most %g%s\n", name.c_str(), value, bound, isMissed ? "  MISSED" : "");
	}
	if (!measured)
		std::fprintf(stderr, "no bench has \"%s\" in its name\n", argc > 1 ? argv[1] : "");
	// A filter that matches nothing fails too.
	return missed || !measured ? 1 : 0;
}
