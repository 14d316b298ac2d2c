/*
 * Runs the tavern, where calls bring shards of heroes the player hasn't completed. recruitCall()
 * checks the request, then for each call takes the price, settles the wish, lets call() draw hero
 * and count, and adds a gift after enough calls. Two copies are worked on meanwhile: the Tavern,
 * written back by keep(), and the list of missing heroes, which bring() updates so that later
 * calls in the same request see what earlier ones brought. The shards themselves are given once,
 * at the end.
 */
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/campaign.h"
#include "server/heroShards.h"
#include "server/luck.h"

#include <algorithm>

// The tavern: each call brings shards of a hero who is still missing. Luck hangs on the number of the call alone.
namespace server {

namespace {

constexpr int tavernSystem = 9;

struct Result {
	int heroID = 0;
	Item reward;
	FIELDS(heroID, reward)
};
struct Pool {
	int poolID = 0, wishID = 0;
	FIELDS(poolID, wishID)
};

// What "recruitSync" tells, opened for one answer. keep() writes it back and tells it.
struct Tavern {
	int64_t calls = 0, freeDay = 0;
	int towardsGift = 0;
	std::vector<Pool> pools;
	FIELDS(calls, freeDay, towardsGift, pools)

	explicit Tavern(Player &of) : player(&of) { engine::readRecord(std::as_const(of).state("recruitSync"), *this); }
	void keep() const
	{
		engine::writeRecord(player->state("recruitSync"), *this);
		player->push("recruitSync", player->state("recruitSync").clone());
	}
	// Adds the pool with no wish if it is new. The reference points into the vector and holds only
	// until another pool is added.
	int &wishAt(int poolID)
	{
		auto found = std::ranges::find(pools, poolID, &Pool::poolID);
		return found == pools.end() ? pools.emplace_back(Pool{.poolID = poolID}).wishID : found->wishID;
	}

	Player *player;
};

const Value &rules(const Player &player)
{
	return player.world().table("recruit_variable")[1];
}

// Empty when the pool has nobody left to complete, which callers take as a closed pool.
std::vector<HeroShards> missingAt(const Player &player, int poolID)
{
	std::vector<HeroShards> all = missingHeroes(player), missing;
	for (const Value &shard : player.world().table("recruit_pool")[poolID]["shards"].items())
		std::ranges::copy_if(all, std::back_inserter(missing), [&](const HeroShards &one) { return shard == one.shardID; });
	return missing;
}

// Some shards of his, never more than he lacks. Who is complete isn't missing any more.
Result bring(std::vector<HeroShards> &missing, HeroShards &hero, int64_t count)
{
	// A count of 0 means everything he still lacks. Someone who lacks 30 gets 30 from a count of
	// 50.
	int64_t lacks = hero.lacks();
	Result result{hero.heroID, {ResourceTypeEnum::ITEM, hero.shardID, count ? std::min(count, lacks) : lacks}};
	hero.owned += result.reward.count;
	// This moves the heroes in the vector, so `hero` may refer to another one afterwards; the
	// result is made before it.
	std::erase_if(missing, [](const HeroShards &one) { return !one.isMissing(); });
	return result;
}

Result call(const Player &player, int64_t number, std::vector<HeroShards> &missing, int wishID)
{
	battle::NRand luck = luckOf(player, "tavern", number);
	std::vector<int> weights;
	for (const Value &count : rules(player)["counts"].items())
		weights.push_back(count.at(1).toInt());
	// The draw counts from 0 and the table from 1. Each row holds its weight first and the number
	// of shards second.
	int64_t count = rules(player)["counts"].at(int64_t(drawByWeight(luck, weights)) + 1).at(2).toWhole();
	HeroShards *hero = &wishedOf(missing, wishID);
	// With a wishShare of 60, the rolls 61 to 100 go to another hero. A hero who is alone needs no
	// roll.
	if (missing.size() > 1 && luck.RandomInt(1, 100) > rules(player)["wishShare"].toInt()) { // one of the others
		auto other = size_t(luck.RandomInt(0, int(missing.size()) - 2));
		// Steps over the wished hero. Of A, B, C with B wished, 0 is A and 1 would be B, so it
		// moves on to C.
		hero = &missing[other + (&missing[other] >= hero)];
	}
	return bring(missing, *hero, count);
}

// At the first table where somebody is missing.
int freePool(const Player &player)
{
	// Only this pool takes the free call; 0 when no pool has anybody missing.
	for (auto [id, row] : player.world().table("recruit_pool").entries())
		if (!missingAt(player, id.toInt()).empty())
			return id.toInt();
	return 0;
}

Answer recruitCall(Player &player, const Value &asked)
{
	Tavern tavern(player);
	int poolID = asked["poolID"].toInt(), times = asked["times"].toInt();
	bool isFree = asked["isFree"].toBool();
	// A free request is for exactly one call.
	if (!isUnlocked(player, tavernSystem) || times < 1 || times > (isFree ? 1 : rules(player)["mostTimes"].toInt()))
		return Answer::refused("WRONG_PARAMETER");
	std::vector<HeroShards> missing = missingAt(player, poolID);
	if (missing.empty())
		return Answer::refused("TAVERN_NOBODY");
	if (isFree && (tavern.freeDay == player.world().today() || poolID != freePool(player)))
		return Answer::refused("TAVERN_NOT_FREE");

	std::vector<Item> price = costs(rules(player)["price"]), reward;
	Value results = Value::list(), gift;
	// Ends early once the last hero is complete, so there may be fewer results than `times`, and
	// only calls that take place are paid for.
	for (int i = 0; i < times && !missing.empty(); i++) {
		if (!isFree && !player.pay(price))
			return Answer::refused("NOT_ENOUGH");
		int &wishID = tavern.wishAt(poolID);
		wishID = wishedOf(missing, wishID).heroID; // from now on it holds until it has come true
		Result result = call(player, ++tavern.calls, missing, wishID);
		results.push(engine::toRecord(result));
		reward.push_back(result.reward);
		// With giftCalls at 10, a tenth call that completes the last hero leaves the counter at
		// 10, and the next call makes it 11 and still earns the gift.
		if (++tavern.towardsGift >= rules(player)["giftCalls"].toInt() && !missing.empty()) { // else it waits for the next call
			tavern.towardsGift = 0;
			// The wish is looked up again, because the call just made may have completed the
			// wished hero.
			Result extra = bring(missing, wishedOf(missing, wishID), rules(player)["giftShards"].toWhole());
			gift = engine::toRecord(extra);
			reward.push_back(extra.reward);
		}
	}
	if (isFree)
		tavern.freeDay = player.world().today();
	tavern.keep();
	player.give(reward);
	// Counts the calls that took place, not those asked for.
	player.happened({.what = DeedEnum::RECRUITED, .count = int64_t(results.size())});
	return Value::table({{"results", results}, {"gift", gift}});
}

Answer recruitWish(Player &player, const Value &asked)
{
	int poolID = asked["poolID"].toInt(), heroID = asked["heroID"].toInt();
	std::vector<HeroShards> missing = missingAt(player, poolID);
	// A wish can only go to a hero who is in this pool and still incomplete.
	if (std::ranges::find(missing, heroID, &HeroShards::heroID) == missing.end())
		return Answer::refused("TAVERN_NOBODY");
	Tavern tavern(player);
	tavern.wishAt(poolID) = heroID;
	tavern.keep();
	return {};
}

Answer openRecruitPool(Player &player, const Value &)
{
	std::vector<Item> tokens = costs(rules(player)["price"]);
	// Ten times the first item of the price; other items in it are given once.
	tokens.front().count *= 10;
	player.give(tokens);
	return {};
}
const Command command{"openRecruitPool", "{}  ten tokens for the tavern", openRecruitPool};

const Register recruit{{.name = "recruit", .requests = {{"recruitCall", recruitCall}, {"recruitWish", recruitWish}}}};

} // namespace

} // namespace server
