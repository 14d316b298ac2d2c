/*
 * Funds measure a player's deeds against goals and pay out what the goals he has reached bring.
 * load() and count() go the same way: read the saved funds, let follow() bring their progress up
 * to date and write them back. growthFundReward() goes by that saved progress and doesn't count
 * anew. deliver() unlocks a fund once it has been paid for. They work on a copy of the list, so a
 * change lasts only once keep() has run.
 */
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/pay.h"

#include <algorithm>

// Growth funds: goals for the whole way, each with a reward for everybody and one for who has bought the fund.
namespace server {

namespace {

struct Fund {
	int mainId = 0;
	int64_t progress = 0;
	bool isUnlock = false;            // it has been bought
	std::vector<int> freeIDs, payIDs; // whose rewards have been taken
	FIELDS(mainId, progress, isUnlock, freeIDs, payIDs)
};
using Funds = std::vector<Fund>;

Funds fundsOf(Player &player)
{
	return engine::fromRecord<Funds>(std::as_const(player).state("growthFundSync")["funds"]);
}
void keep(Player &player, const Funds &funds)
{
	player.state("growthFundSync").set("funds", engine::toRecord(funds));
}
// The pointer leads into the list that was passed, and holds only until that list grows or goes.
Fund *find(Funds &funds, const Value &mainId)
{
	auto found = std::find_if(funds.begin(), funds.end(), [&](const Fund &one) { return mainId == one.mainId; });
	return found == funds.end() ? nullptr : &*found;
}

// How far he has come by what he has ever done; which funds have moved on.
Funds follow(Player &player, Funds &funds)
{
	Funds changed;
	for (auto [id, row] : player.world().table("growth_fund_class").entries()) {
		if (!find(funds, id))
			funds.push_back({.mainId = id.toInt()});
		// Looked up again after push_back(), which may move the list's elements.
		Fund &fund = *find(funds, id);
		auto deed = engine::membersOf<DeedEnum>().value(row["type"].text());
		int64_t progress = deed ? player.hasDone(DeedEnum::Number(*deed)) : 0;
		// exchange() stores the new progress and hands back the old: a fund that goes from 40 to
		// 45 is copied into changed with 45, one that stays at 45 isn't. A fund just added starts
		// at 0, so it is reported only if its count differs from that.
		if (std::exchange(fund.progress, progress) != progress)
			changed.push_back(fund);
	}
	return changed;
}

void tell(Player &player, const Funds &changed, bool isDeliver = false)
{
	player.push("growthFundUpdate", Value::table({{"funds", engine::toRecord(changed)}, {"isDeliver", isDeliver}}));
}

void load(Player &player)
{
	Funds funds = fundsOf(player);
	follow(player, funds);
	keep(player, funds);
}

void count(Player &player, const Happening &)
{
	Funds funds = fundsOf(player), changed = follow(player, funds);
	if (changed.empty())
		return;
	keep(player, funds);
	tell(player, changed);
}

Answer growthFundReward(Player &player, const Value &asked)
{
	Funds funds = fundsOf(player);
	Fund *fund = find(funds, asked["mainId"]);
	if (!fund)
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> reward;
	int chosen = asked["chooseIndex"].toInt();
	// Free and paid rewards are ticked off in separate lists, so they can be taken at different
	// times. With goals 1 and 2 in freeIDs and payIDs empty, a claim after the purchase brings
	// just the two paid rewards.
	auto take = [&](std::vector<int> &taken, int id, const Value &things) {
		if (!things || std::find(taken.begin(), taken.end(), id) != taken.end())
			return;
		taken.push_back(id);
		for (const Item &one : costs(things))
			reward.push_back(one);
	};
	// An id of 0, or none, claims for whatever goals of this fund have been reached.
	for (auto [id, row] : player.world().table("growth_fund").entries()) {
		if (row["mainClass"] != fund->mainId || row["aim"].toWhole() > fund->progress ||
			(asked["id"].toInt() && asked["id"] != id))
			continue;
		take(fund->freeIDs, id.toInt(), row["reward1"]);
		if (!fund->isUnlock)
			continue;
		const Value &dress = row["chooseSexLookIDs"].at(chosen);
		if (!row["chooseSexLookIDs"])
			take(fund->payIDs, id.toInt(), row["reward2"]);
		else if (dress) // else it waits until one has been chosen
			take(fund->payIDs, id.toInt(), Value::list({Value::list({int(ResourceTypeEnum::SKIN), dress, 1})}));
	}
	if (reward.empty())
		return Answer::refused("TASK_NOT_READY");
	// Saved before the items are given: whatever giving sets off finds the claim recorded, and no
	// later keep() here writes an older list over its changes.
	Value now = engine::toRecord(*fund);
	keep(player, funds);
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}, {"fund", now}});
}

// False means that the goods belong to no fund, or to one that isn't in the player's list yet.
bool deliver(Player &player, const Value &order)
{
	Funds funds = fundsOf(player);
	for (auto [id, row] : player.world().table("growth_fund_class").entries()) {
		Fund *fund = find(funds, id);
		if (row["giftConfigNewID"] != order["goodsId"] || !fund)
			continue;
		fund->isUnlock = true;
		Fund bought = *fund;
		keep(player, funds);
		giveBought(player, order["goodsId"].toWhole());
		tell(player, {bought}, true);
		return true;
	}
	return false;
}

const Register growthFund{{.name = "growthFund",
						   .requests = {{"growthFundReward", growthFundReward}, {"reqBuyGrowthFundGift", createOrder}},
						   .load = load,
						   .heard = count,
						   .paid = deliver}};

} // namespace

} // namespace server
