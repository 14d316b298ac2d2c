#include "server/Feature.h"
#include "server/ServerEnum.h"
#include "server/campaign.h"

#include <algorithm>

// Battles: the server lets one begin and gives it its chance numbers; when it is reported won, it books the reward, once.
namespace server {

namespace {

// One of the player's, or one whom the stage's rules lend for that place.
bool mayFight(Player &player, int sectionID, const Value &place)
{
	const Value &stage = player.world().table("battle_section")[sectionID],
				&limit = player.world().table("array_limit")[stage["arrayLimitID"]];
	return player.lord().hero(place["heroID"].toInt()) ||
		   (limit && limit["heroSlots"].at(place["posID"].toInt()) == place["heroID"]);
}

Answer battleBegin(Player &player, const Value &asked)
{
	int sectionID = asked["sectionID"].toInt();
	if (!player.world().table("battle_section")[sectionID] || !isSectionOpen(player, sectionID))
		return Answer::refused("WRONG_PARAMETER");
	if (asked["party"]["heroInfos"].empty())
		return Answer::refused("BATTLE_NO_HERO");
	for (const Value &place : asked["party"]["heroInfos"].items())
		if (!mayFight(player, sectionID, place))
			return Answer::refused("WRONG_PARAMETER");
	Value battle = player.state("battle");
	bool isSame = battle["sectionID"] == sectionID && battle["battleType"] == asked["battleType"] && !battle["rebirthTimes"].toInt();
	if (isSame && battle["randSeed"]) // never fought to its end, because the link or the game broke off: the same one again
		return Value::table({{"randSeed", battle["randSeed"]}});
	if (!paySection(player, sectionID))
		return Answer::refused("NOT_ENOUGH");
	int64_t count = battle["count"].toWhole() + 1;
	int64_t randSeed = (player.now() * 31 + player.lord().uid * 7 + count) % 1'000'000'007;
	battle.set("count", count);
	battle.set("randSeed", randSeed);
	battle.set("sectionID", sectionID);
	battle.set("battleType", asked["battleType"]);
	battle.set("rebirthTimes", 0);
	return Value::table({{"randSeed", randSeed}});
}

// The fallen heroes rise again for a price that grows with each time.
Answer battleRebirth(Player &player, const Value &asked)
{
	Value battle = player.state("battle");
	const Value &row = player.world().table("battle_config")[battle["battleType"]];
	int times = battle["rebirthTimes"].toInt();
	if (battle["sectionID"] && times && asked["times"] == times) // paid already, but the answer was lost
		return {};
	if (!battle["sectionID"] || times >= row["reviveCount"].toInt())
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> prices = costs(row["reviveCost"]);
	if (!prices.empty() && !player.pay({prices[std::min(size_t(times), prices.size() - 1)]}))
		return Answer::refused("NOT_ENOUGH");
	battle.set("rebirthTimes", times + 1);
	return {};
}

Answer battleUseItem(Player &player, const Value &asked)
{
	int64_t itemID = asked["itemID"].toWhole();
	bool isForBattle = bool(player.world().table("battle_item_skill")[player.world().table("item_base")[itemID]["parameter"]]);
	if (!player.state("battle")["sectionID"] || !isForBattle)
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay({{.type = ResourceTypeEnum::ITEM, .id = itemID, .count = 1}}))
		return Answer::refused("NOT_ENOUGH");
	return Value::table({{"itemID", itemID}});
}

// What the battle has brought.
Value book(Player &player, const Value &battle, const Value &asked)
{
	int sectionID = battle["sectionID"].toInt();
	int kind = battle["battleType"].toInt();
	player.happened({.what = DeedEnum::BATTLE_FOUGHT, .which = sectionID, .kind = kind});
	if (asked["btResult"]["resultTag"] != int(BattleResultEnum::WIN))
		return Value::table({{"isWin", false}});
	player.happened({.what = DeedEnum::BATTLE_WON, .which = sectionID, .kind = kind});
	bool isFirst = passSection(player, sectionID);
	if (isFirst)
		player.happened({.what = DeedEnum::STAGE_PASSED, .which = sectionID, .kind = kind});
	std::vector<Item> reward = rewardOf(player, sectionID, isFirst);
	player.give(reward);
	return Value::table({{"isWin", true}, {isFirst ? "firstReward" : "resultReward", engine::toRecord(reward)}});
}

Answer battleEnd(Player &player, const Value &asked)
{
	Value battle = player.state("battle");
	int sectionID = asked["sectionID"].toInt();
	const Value &seed = asked["btResult"]["randSeed"];
	if (const Value &last = battle["last"]; last && last["randSeed"] == seed && last["sectionID"] == sectionID)
		return last["answer"].clone(); // reported before, but the answer was lost
	if (!sectionID || battle["sectionID"] != sectionID || (seed && battle["randSeed"] != seed)) // none has begun, or it is over
		return Answer::refused("WRONG_PARAMETER");
	Value answer = book(player, battle, asked);
	battle.set("sectionID", {});
	battle.set("last", Value::table({{"randSeed", seed}, {"sectionID", sectionID}, {"answer", answer.clone()}}));
	return answer;
}

const Register battle{{.name = "battle", .requests = {{"battleBegin", battleBegin}, {"battleRebirth", battleRebirth}, {"battleUseItem", battleUseItem}, {"battleEnd", battleEnd}}}};

} // namespace

} // namespace server
