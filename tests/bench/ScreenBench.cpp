#include "app/play/Samples.h"
#include "bench/Bench.h"
#include "bench/Rounds.h"
#include "engine/base/Log.h"
#include "server/Commands.h"

#include <malloc.h>

#include <cstdio>

using namespace game;

// Each screen's first opening in an established kingdom, and what is left in memory of all of them.
namespace {

void enterCity(bench::Rounds &game)
{
	game.playUntil("btnStart");
	game.tap("btnStart");
	game.playUntil("MainCityView");
	game.play(60);
}

void prepare(bench::Rounds &game, const Sample &sample)
{
	for (const Value &line : sample.arguments["server"].items())
		server::obey(*game.client().localServer(), line.toText());
	if (sample.arguments["server"])
		game.hurry(10, 0.05);
}

void closeAll(bench::Rounds &game)
{
	for (auto top = gUIMgr->getStackTop(); top && gUIMgr->getStack().size() > 1 && top->_name != "MainCityView";
		 top = gUIMgr->getStackTop())
		gUIMgr->close(top, true);
	game.hurry(10, 0.05);
}

BENCH_CHILD("screens") // for developers: the longest round of each, to find the heaviest
{
	bench::Rounds game("mira");
	enterCity(game);
	for (auto &sample : Sample::all()) {
		prepare(game, sample);
		game.begin(sample.name);
		try {
			game.round([&] { sample.open(); });
			game.play(20);
		} catch (const std::exception &error) {
			std::fprintf(stderr, "%s: %s\n", sample.name.c_str(), error.what());
		}
		std::printf("%6.1f %s\n", bench::Rounds::longestOf({game.stretches()}), sample.name.c_str());
		std::fflush(stdout);
		closeAll(game);
	}
}

} // namespace
