#include "server/subscription.h"

#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/attributes.h"
#include "server/leftRewards.h"

// The subscription: bought in the store or won as an item. It opens quick ways and brings a present each day.
namespace server {

bool isSubscribed(Player &player)
{
	int64_t end = player.state("subscribeSync")["endTimestamp"].toWhole();
	return end < 0 || end > player.now();
}

// A subscription opens the quick ways, as long as it lasts: all heroes and all children learn at one touch, and visits and
// collections are made at once.
static void openQuickWays(Player &player)
{
	std::map<int, int64_t> ways;
	if (isSubscribed(player))
		ways = {{AttributeTypeEnum::QUICK_LEARN, 1},
				{AttributeTypeEnum::QUICK_TRAIN, 1},
				{AttributeTypeEnum::QUICK_VISIT, 1},
				{AttributeTypeEnum::QUICK_COLLECT, 1}};
	setAttributes(player, subscriptionSource, ways);
}

void subscribe(Player &player, int64_t days)
{
	Value state = player.state("subscribeSync");
	constexpr int month = 1, forever = 2;
	int64_t end = state["endTimestamp"].toWhole();
	if (days < 0 || end < 0)
		state.set("endTimestamp", -1);
	else
		state.set("endTimestamp", std::max(end, player.now()) + days * World::secondsOfDay);
	Value types = Value::list({month});
	if (state["endTimestamp"].toWhole() < 0)
		types.push(forever);
	state.set("types", types);
	player.push("subscribeSync", state.clone());
	openQuickWays(player);
}

namespace {

constexpr int64_t ware = 780001; // of the table gift_pay

std::vector<Item> dailyReward(Player &player)
{
	return costs(player.world().table("gift_pay")[Value(ware)]["daily"]);
}

Answer subscribeReward(Player &player, const Value &)
{
	Value state = player.state("subscribeSync");
	if (!isSubscribed(player) || state["dailyRewardTimestamp"].toWhole())
		return Answer::refused("WRONG_PARAMETER");
	state.set("dailyRewardTimestamp", player.now());
	player.push("subscribeSync", state.clone());
	std::vector<Item> reward = dailyReward(player);
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

bool deliver(Player &player, const Value &order)
{
	const Value &row = player.world().table("gift_pay")[order["goodsId"]];
	if (row)
		subscribe(player, row["days"].toWhole());
	return bool(row);
}

void newDay(Player &player)
{
	Value state = player.state("subscribeSync"), own = player.state("subscription");
	const int64_t yesterday = player.world().today() - 1, end = state["endTimestamp"].toWhole();
	const int64_t first =
		own["nextDay"].toWhole(yesterday); // after a long absence the clock skips days, and he has paid for each
	const int64_t last = end < 0 ? yesterday : std::min(yesterday, (end - 1) / World::secondsOfDay);
	const int64_t days = last - first + (state["dailyRewardTimestamp"].toWhole() ? 0 : 1);
	std::vector<Item> reward = dailyReward(player);
	for (Item &item : reward)
		item.count *= days;
	if (days > 0)
		keepForLater(player, reward);
	own.set("nextDay", yesterday + 1);
	state.set("dailyRewardTimestamp", 0);
	player.push("subscribeSync", state.clone());
	openQuickWays(player); // it may have ended while he plays on
}

void load(Player &player)
{
	if (!std::as_const(player).state("subscription")["nextDay"])
		player.state("subscription").set("nextDay", player.world().today());
	openQuickWays(player);
}

const Register subscription{{.name = "subscription",
							 .requests = {{"subscribeReward", subscribeReward}},
							 .load = load,
							 .paid = deliver,
							 .playerNewDay = newDay}};

} // namespace

} // namespace server
