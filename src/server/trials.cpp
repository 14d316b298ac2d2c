#include "server/Commands.h"
#include "server/Feature.h"
#include "server/rank.h"

// What only developers' tools ask for: a number to count, a place in the world's ranking, a notice.
namespace server {

namespace {

Answer addTestValue(Player &player, const Value &)
{
	Value state = player.state("testValueSync");
	state.set("value", state["value"].toWhole() + 1);
	player.push("testValueSync", state.clone());
	return {};
}

// --- anybody's place in the ranking by power

Answer getUniversalRank(Player &player, const Value &args)
{
	std::vector<Rank> all;
	for (const Lord *lord : player.world().lords())
		all.push_back({lord->uid, powerOf(player.world(), *lord)});
	int64_t uid = argument(args, 1, "uid").toWhole();
	for (const Rank &one : ranked(std::move(all)))
		if (one.uid == uid)
			return Value::table({{"result", std::to_string(one.rank)}, {"value", one.value}});
	return Answer::refused("WRONG_PARAMETER");
}

Answer pushTest(Player &player, const Value &args)
{
	player.push("remoteNotice", Value::table({{"text", argument(args, 1, "text").toText("测试远程推送")}}));
	return {};
}

const Command all[] = {
	{"addTestValue", "", addTestValue},
	{"getUniversalRank", "{uid = N}", getUniversalRank},
	{"pushTest", "{text = TEXT}", pushTest},
};

} // namespace

} // namespace server
