#include "server/Commands.h"
#include "server/Feature.h"

// Small things that are asked and given once: whether the player has rated the game, and the present of a server merge.
namespace server {

namespace {

Answer comment(Player &player, const Value &asked)
{
	Value state = player.state("commentSync");
	state.set("isAsked", true);
	state.set("rated", asked["rated"].toBool());
	return {};
}

// Only for who has come from the other game, whose account the merge has marked.
Answer kelReward(Player &player, const Value &)
{
	Value state = player.state("mergeSync");
	if (!state["isMerged"] || state["isTaken"])
		return Answer::refused("MERGE_NO_REWARD");
	state.set("isTaken", true);
	std::vector<Item> reward = costs(player.world().table("merge_reward")[1]["rewardShow"]);
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

const Command merged{"mergeAccount", "", [](Player &player, const Value &) {
						 Value state = player.state("mergeSync");
						 state.set("isMerged", true);
						 state.set("isTaken", false);
						 player.push("mergeSync", state);
						 return Answer();
					 }};

const Register service{{.name = "service", .requests = {{"comment", comment}, {"kelReward", kelReward}}}};

} // namespace

} // namespace server
