/*
 * Times whole battles of five heroes played out by the assistant on one sample stage. It first
 * looks for the seed with the most rounds, then measures that battle and scales the time to 30
 * rounds.
 */
#include "bench/Bench.h"

#include "battle/BattleAssistant.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"
#include "engine/files/FileUtils.h"

using namespace battle;
using engine::Value;

BENCH("a battle of 30 rounds, in milliseconds", 5)
{
	engine::FileUtils files;
	Value tables = readBattleTables(), heroes;
	auto config = std::make_shared<const BattleConfig>(tables);
	BattleUnitUtils units(tables);
	for (int id : {200100001, 200100002, 200100005, 200100009, 200100021})
		heroes.push(Value::table({{"posID", heroes.size() + 1}, {"heroID", id}, {"level", 20}}));
	Value record = units.makeStage(902020001, units.makewarPartyPackaging(Value::table({{"heroInfos", heroes}})), 0);
	// Refers to record, so a seed set later applies to the next call.
	auto play = [&] {
		Battle battle(config, record);
		BattleAssistant::playOut(battle, *config);
		return battle.stats().totalRound;
	};
	int longest = 0, rounds = 0; // how long a battle lasts depends on the rows, so the longest of some counts, by its rounds
	for (int seed = 1; seed <= 20; seed++) {
		record.set("randSeed", seed);
		if (int played = play(); played > rounds)
			rounds = played, longest = seed;
	}
	record.set("randSeed", longest);
	// A battle of 15 rounds that takes 2 ms counts as 4 ms.
	return 1000 * bench::seconds(play) * 30 / rounds;
}
