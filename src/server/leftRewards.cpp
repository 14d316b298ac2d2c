/*
 * Stores rewards until the client asks for them. keepForLater adds to the waiting list and pushes
 * it; leftRewardTake empties the list, gives the things and notes them under "untold", from which
 * load shows them again.
 */
#include "server/leftRewards.h"

#include "server/Feature.h"

namespace server {

namespace {

constexpr const char *waiting = "leftRewardSync";

Answer leftRewardTake(Player &player, const Value &)
{
	auto reward = engine::fromRecord<std::vector<Item>>(std::as_const(player).state(waiting)["reward"]);
	player.state(waiting).set("reward", Value::list());
	player.give(reward);
	Value untold = player.state("untold");
	// Joined only after give(), so older things are shown again but not given twice: with 3
	// waiting and 2 untold, he gets 3 and the answer lists 5.
	addTo(reward, engine::fromRecord<std::vector<Item>>(untold["leftRewards"]));
	untold.set("leftRewards", reward.empty() ? Value() : engine::toRecord(reward));
	return Value::table({{"reward", engine::toRecord(reward)}});
}

void load(Player &player) // what he has got and not seen: he asks for it once more
{
	if (const Value &untold = std::as_const(player).state("untold")["leftRewards"])
		player.push(waiting, Value::table({{"reward", untold}}));
}

const Register leftRewards{{.name = "leftRewards", .requests = {{"leftRewardTake", leftRewardTake}}, .load = load}};

} // namespace

void keepForLater(Player &player, const std::vector<Item> &reward)
{
	if (reward.empty())
		return;
	// Starts from what already waits, or a second reward would replace the first.
	auto all = engine::fromRecord<std::vector<Item>>(std::as_const(player).state(waiting)["reward"]);
	addTo(all, reward);
	player.state(waiting).set("reward", engine::toRecord(all));
	player.push(waiting, player.state(waiting).clone());
}

} // namespace server
