#include "app/game/gameFlow/ctrl/ctrlModule/hero/SummonCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/TimeTools.h"
#include "app/constdef/GlobalVal.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"

#include <algorithm>

namespace game {

const Controller<SummonCtrl> summonCtrlEntry{"SummonCtrl", Stage::EARLY};

namespace {

Value tavernRules()
{
	return gConfig->getServerConfig("recruit_variable", 1, true);
}
std::vector<int> poolIDs()
{
	std::vector<int> all;
	for (auto [id, row] : gConfig->getServerTable("recruit_pool").entries())
		all.push_back(id.toInt());
	return all;
}

} // namespace

// --- whom he can call

std::vector<HeroShards> SummonCtrl::getHeroes(int poolID) const
{
	std::vector<HeroShards> heroes;
	for (const Value &shard : gConfig->getServerConfig("recruit_pool", poolID, true)["shards"].items())
		heroes.push_back(shardsOf(shard.toWhole()));
	return heroes;
}

int SummonCtrl::getPoolWith(int64_t shardID) const
{
	std::vector<int> pools = poolIDs();
	auto found = std::ranges::find_if(
		pools, [&](int poolID) { return std::ranges::count(getHeroes(poolID), shardID, &HeroShards::shardID) > 0; });
	return found == pools.end() ? 0 : *found;
}

HeroShards SummonCtrl::getWished(int poolID) const
{
	std::vector<HeroShards> missing = getHeroes(poolID);
	std::erase_if(missing, [](const HeroShards &one) { return !one.isMissing(); });
	if (missing.empty())
		return {};
	auto pool = std::ranges::find(data_.pools, poolID, &Pool::poolID);
	return server::wishedOf(missing, pool == data_.pools.end() ? 0 : pool->wishID);
}

bool SummonCtrl::hasHeroesToFind() const
{
	return ctrl<SystemUnlockCtrl>().isShow(SystemDef::SystemID::RECRUIT) && getFirstPool();
}

int SummonCtrl::getFirstPool() const
{
	std::vector<int> pools = poolIDs();
	auto first = std::ranges::find_if(pools, [this](int poolID) { return getWished(poolID).heroID != 0; });
	return first == pools.end() ? 0 : *first;
}

HeroShards SummonCtrl::getComplete(int poolID) const
{
	std::vector<HeroShards> heroes = getHeroes(poolID);
	auto complete = std::ranges::find_if(heroes, &HeroShards::isComplete);
	return complete == heroes.end() ? HeroShards() : *complete;
}

int SummonCtrl::getPoolToOpen() const
{
	std::vector<int> pools = poolIDs();
	auto waits = std::ranges::find_if(pools, [this](int poolID) { return getComplete(poolID).heroID != 0; });
	return waits == pools.end() ? getFirstPool() : *waits;
}

// --- what it costs

int SummonCtrl::getFreePool() const
{
	return data_.freeDay == TimeTools::today() ? 0 : getFirstPool();
}

Cost SummonCtrl::getPrice() const
{
	return Cost::from(tavernRules()["price"].at(1));
}

int SummonCtrl::getAffordable() const
{
	Cost price = getPrice();
	return int(
		std::min(tavernRules()["mostTimes"].toWhole(), getResourceOrItemNum(price.id) / std::max<int64_t>(price.count, 1)));
}

SummonCtrl::Way SummonCtrl::getWayToGift() const
{
	int goal = tavernRules()["giftCalls"].toInt();
	return {std::min(data_.towardsGift, goal), goal};
}

// --- requests

void SummonCtrl::reqCall(int poolID, int times, bool isFree)
{
	requestAlone(
		"recruitCall", Value::table({{"poolID", poolID}, {"times", times}, {"isFree", isFree}}),
		[](const Value &content) {
			send("MESSAGE_SUMMON_CARD_RES_SYNC", {{"results", content["results"]}, {"gift", content["gift"]}});
		},
		[](int) { send("MESSAGE_SUMMON_FREE_TIMES_SYNC"); });
}

void SummonCtrl::reqWish(int poolID, int heroID)
{
	request("recruitWish", Value::table({{"poolID", poolID}, {"heroID", heroID}}),
			[](const Value &) { send("MESSAGE_SUMMON_WISH_HERO_CHANGE"); });
}

void SummonCtrl::onMessageRegister()
{
	push("recruitSync", [this](const Value &content) {
		data_ = fromRecord<Data>(content);
		send("MESSAGE_SUMMON_FREE_TIMES_SYNC");
	});
	listen("MESSAGE_MAINSCEN_NEWDAY", [](const Value &) { send("MESSAGE_SUMMON_FREE_TIMES_SYNC"); });
}

bool SummonCtrl::getTestRecruitSwitchHero() const
{
	return gGlobalVal->gCheatFlag["testRecruitSwitchHero"].toBool();
}
void SummonCtrl::setTestRecruitSwitchHero(bool isOn)
{
	gGlobalVal->gCheatFlag.set("testRecruitSwitchHero", isOn);
}

// --- red dots: today's free call, and who could be at court already. Tokens that merely lie there light none.

namespace {

bool isTavernOpen()
{
	return ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::RECRUIT);
}
int hasFreeCall(const Value &poolID) // at that table, or anywhere
{
	int pool = isTavernOpen() ? ctrl<SummonCtrl>().getFreePool() : 0;
	return pool && (!poolID || poolID == pool);
}
int hasCompleteHero(const Value &poolID)
{
	return isTavernOpen() && std::ranges::any_of(poolIDs(), [&](int pool) {
			   return (!poolID || poolID == pool) && ctrl<SummonCtrl>().getComplete(pool).heroID != 0;
		   });
}
const Hint freeCall{gHintType::RECRUIT_SINGLE, hasFreeCall, {"MESSAGE_SUMMON_FREE_TIMES_SYNC", "MESSAGE_SYSTEM_UNLOCK"}};
const Hint completeHero{gHintType::RECRUIT_BOX,
						hasCompleteHero,
						{"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_NEW_HERO_SYNC", "MESSAGE_SYSTEM_UNLOCK"}};
const Hint tavernTable{
	gHintType::RECRUIT_POOL,
	[](const Value &poolID) { return hasFreeCall(poolID) + hasCompleteHero(poolID); },
	{"MESSAGE_SUMMON_FREE_TIMES_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_NEW_HERO_SYNC", "MESSAGE_SYSTEM_UNLOCK"}};
const HintSum tavern{gHintType::RECRUIT, [] { return std::vector<int>{gHintType::RECRUIT_SINGLE, gHintType::RECRUIT_BOX}; }};

} // namespace

} // namespace game
