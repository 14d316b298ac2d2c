/*
 * Leads the present through three states: none yet, ready, and taken. load() and heard() look for
 * a payment and make it ready; firstChargeReward() hands over one of up to two choices and closes
 * it.
 */
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"

// The present for the first purchase: somebody who shares the royal life, as woman or as man.
namespace server {

namespace {

// True only at the moment when the state changes, so heard() pushes once and later payments do
// nothing.
bool isPaidFor(Player &player)
{
	Value state = player.state("firstChargeSync");
	if (state["status"].toInt() != FirstChargeStatusEnum::HAVE_NO_REWARD || !player.hasDone(DeedEnum::MONEY_PAID))
		return false;
	state.set("status", int(FirstChargeStatusEnum::HAVE_REWARD));
	return true;
}

void load(Player &player)
{
	if (Value state = player.state("firstChargeSync"); !state["status"])
		state.set("status", int(FirstChargeStatusEnum::HAVE_NO_REWARD));
	// Finds a payment that was made before this state was first set.
	isPaidFor(player);
}

void heard(Player &player, const Happening &deed)
{
	if (deed.what == DeedEnum::MONEY_PAID && isPaidFor(player))
		player.push("firstChargeSync", player.state("firstChargeSync").clone());
}

Answer firstChargeReward(Player &player, const Value &asked)
{
	Value state = player.state("firstChargeSync");
	const Value &offer = player.world().table("first_charge")[1];
	int index = asked["index"].toInt();
	if (state["status"] != int(FirstChargeStatusEnum::HAVE_REWARD))
		return Answer::refused("TASK_NOT_READY");
	if (index != 1 && !(index == 2 && offer["reward2"]))
		return Answer::refused("WRONG_PARAMETER");
	// From here on a second claim is refused.
	state.set("status", int(FirstChargeStatusEnum::HAVE_GET_REWARD));
	const Value &things = offer[index == 2 ? "reward2" : "reward1"];
	std::vector<Item> reward = costs(things);
	// Relies on costs() keeping the order of the entries: at() counts from 1, so reward[0] takes
	// its look from the fourth field of entry 1.
	for (size_t i = 0; i < reward.size(); i++)
		if (reward[i].type == ResourceTypeEnum::PARTNER)
			reward[i].extra = things.at(static_cast<int64_t>(i) + 1).at(4).toInt(); // the chosen look
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}, {"status", state["status"]}});
}

const Register firstCharge{
	{.name = "firstCharge", .requests = {{"firstChargeReward", firstChargeReward}}, .load = load, .heard = heard}};

} // namespace

} // namespace server
