/*
 * Runs small trials of console colours, an ordered set, the packing of tables and a config table,
 * and logs what comes out. The trials share no state and check nothing themselves: the result is
 * to be read in the log.
 */
#include "app/common/ConfigManager.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/valueDump.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/TableText.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"

#include <set>

// Libraries and data, tried from the console.
namespace game::developer {

namespace {

void tryColours()
{
	const std::string red = "\033[31m", green = "\033[32m", onBlue = "\033[44m", reset = "\033[0m";
	log(red + "hello" + reset);
	log(green + onBlue + "hello" + reset);
	log(red + " hello " + reset);
}

// A hundred members with scores, put in by chance, and what one asks of a ranking.
void trySortedSet()
{
	std::set<std::pair<int, int>> ranking; // score, member
	std::vector<int> members;
	// Each member goes in at a random place, so the set below is filled out of order and has to do
	// the sorting itself.
	for (int i = 1; i <= 100; i++)
		members.insert(members.begin() + randomWhole(0, int(members.size())), i);
	for (int member : members)
		ranking.emplace(member * 10, member);
	log("count = " + std::to_string(ranking.size()));
	// Ranks count from 1: member 30 has the score 300, 29 pairs come before it, and the rank is
	// 30. The distance is walked step by step, as a set has no direct index.
	auto rankOf = [&](int member) { return std::distance(ranking.begin(), ranking.find({member * 10, member})) + 1; };
	log("rank of 30 = " + std::to_string(rankOf(30)) + ", of 100 = " + std::to_string(rankOf(100)));
	std::string range;
	// Both ends are included: {500, 0} sorts before {500, 50} and {550, 100} after {550, 55}, so
	// members 50 to 55 are listed.
	for (auto at = ranking.lower_bound({500, 0}); at != ranking.upper_bound({550, 100}); ++at)
		range += " " + std::to_string(at->second);
	log("scores 500 to 550:" + range);
}

void tryTexts()
{
	Value table = Value::table();
	// The key is a number and is looked up as one after unpacking, so its type has to survive the
	// round trip.
	table.set(10, Value::list({1, 2}));
	std::string packed = serialize(table);
	log(toHex(packed));
	for (auto [key, value] : unserialize(packed)[10].entries())
		log(key.toText() + " " + value.toText());
	for (const Value &one : {Value::list({1, 2, 3, 4, 5}), Value::table({{"a", 1}, {"b", 2}})}) {
		std::string text = serialize(one);
		log(std::to_string(text.size()) + " " + unserialize(text).dump());
	}
}

void tellTable()
{
	constexpr int depth = 10;
	log("child = " + dumpString(gConfig->getServerTable("child"), depth));
}

const CheatGroup group{CheatGroup::programmers, 32, "测试库", [] {
						   return std::vector<CheatButton>{{"测试pex控制台颜色", does(tryColours)},
														   {"测试zset", does(trySortedSet)},
														   {"测试战斗服", does(tryTexts)},
														   {"测试配置表覆盖", does(tellTable)}};
					   }};

} // namespace

} // namespace game::developer
