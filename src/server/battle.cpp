#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"
#include "server/battles.h"

#include "engine/files/Json.h"
#include "server/Feature.h"
#include "server/bag.h"
#include "server/campaign.h"
#include "server/carryLimit.h"
#include "server/eventStages.h"
#include "server/replay.h"

#include <algorithm>
#include <set>

// Battles: the server lets one begin and gives it its chance numbers; when its end is reported, it books what it brings, once.
namespace server {

namespace {

constexpr size_t mostPlaces = 10; // of a kind in a party

// One of the player's, or one whom the stage's rules lend for that place.
bool mayFight(Player &player, int sectionID, const Value &place)
{
	const Value &stage = player.world().table("battle_section")[sectionID],
				&limit = player.world().table("array_limit")[stage["arrayLimitID"]];
	return player.lord().hero(place["heroID"].toInt()) ||
		   (limit && limit["heroSlots"].at(place["posID"].toInt()) == place["heroID"]);
}

// Each place and each hero once, guards likewise.
bool isSound(const Value &party)
{
	for (auto [list, what] : {std::pair("heroInfos", "heroID"), {"troopInfos", "troopUID"}}) {
		std::set<int64_t> places, things;
		for (const Value &place : party[list].items())
			if (!places.insert(place["posID"].toWhole()).second || !things.insert(place[what].toWhole()).second)
				return false;
	}
	return true;
}

// --- the campaign's own battles

const HostedBattles campaign{
	eventStages(BattleTypeEnum::PVE_CHAPTER,
				{.isOpen = [](Player &player, const Value &asked) { return isSectionOpen(player, asked["sectionID"].toInt()); },
				 .pay = paySection,
				 .pass = [](Player &player, int sectionID) { return passSection(player, sectionID); },
				 .rewardOf = rewardOf,
				 .refusal = "WRONG_PARAMETER"})};

// --- all battles

const BattleKind *kindOf(const Value &battle)
{
	auto found = HostedBattles::all().find(battle["battleType"].toInt());
	return found == HostedBattles::all().end() ? nullptr : &found->second;
}

// By what a battle is known.
constexpr const char *ownFields[] = {"battleType", "chapterID", "sectionID", "targetUID", "bossID", "titanID", "teamIdx", "hard"};

// Whether it is the battle that has begun and was never fought to its end, because the link or the game broke off.
bool isSame(const Value &open, const Value &asked)
{
	if (!open)
		return false;
	for (const char *key : ownFields)
		if (open[key].toWhole() != asked[key].toWhole())
			return false;
	return true;
}

// Who has paid for it with his last stamina may begin it again all the same.
void tellOpen(Player &player)
{
	Value open = std::as_const(player).state("battle")["open"], told = Value::table();
	for (const char *key : ownFields)
		told.set(key, open[key]);
	player.push("battleBegunSync", told);
}

// What a fight's replay has to know of this moment.
void keepFight(Player &player, Value open)
{
	open.set("fight", engine::toRecord(fightOf(player, open, open["begin"])));
	open.set("begunAt", player.now());
}

// What is kept of the request; whatever else a client sends with it could be of any size.
Value askedFields(const Value &asked)
{
	Value kept = Value::table(), party = Value::table();
	for (const char *key :
		 {"battleType", "chapterType", "chapterID", "sectionID", "targetUID", "bossID", "titanID", "teamIdx", "hard"})
		if (asked[key])
			kept.set(key, asked[key].toWhole());
	for (auto [list, what] : {std::pair("heroInfos", "heroID"), {"troopInfos", "troopUID"}, {"itemInfos", "itemID"}}) {
		Value places = Value::list();
		for (const Value &place : asked["party"][list].items())
			if (places.size() < mostPlaces)
				places.push(Value::table({{"posID", place["posID"].toWhole()}, {what, place[what].toWhole()}}));
		party.set(list, places);
	}
	party.set("index", asked["party"]["index"].toWhole());
	kept.set("party", party);
	return kept;
}

// What the fallen heroes cost who rise again for the first, second... time.
std::vector<Item> priceOfRebirth(Player &player, const Value &open, int times)
{
	std::vector<Item> prices = costs(player.world().table("battle_config")[open["battleType"]]["reviveCost"]);
	if (prices.empty())
		return {};
	return {prices[std::min(size_t(times), prices.size()) - 1]};
}

// A battle that broke off has brought nothing, so what was paid in it comes back, once: should a report of it come after all,
// nobody has risen in it, and its things are taken from the bag again. That waits for the next battle, because after a broken
// link the last one may still go on.
void payBack(Player &player, Value open)
{
	for (int times = open["rebirthTimes"].toInt(); times > 0; times--)
		for (const Item &price : priceOfRebirth(player, open, times)) {
			player.give({price});
			player.happened({.what = DeedEnum::RESOURCE_SPENT, .count = -price.count, .which = price.id}); // it wasn't, after all
		}
	for (auto [itemID, count] : engine::fromRecord<battle::Fight>(open["fight"]).items)
		player.give({{.type = ResourceTypeEnum::ITEM, .id = itemID, .count = count}});
	open.set("rebirthTimes", {});
}

// Another one has begun in its place, so it is lost, and gives back what a defeat does.
void giveUp(Player &player, const Value &open)
{
	player.give(costs(player.world().table("battle_section")[open["sectionID"]]["failStaReturn"]));
	if (const BattleKind *kind = kindOf(open); kind && kind->giveUp)
		kind->giveUp(player, open);
}

Answer battleBegin(Player &player, const Value &asked)
{
	const BattleKind *kind = kindOf(asked);
	if (!kind)
		return Answer::refused("WRONG_PARAMETER");
	if (std::string error = kind->mayBegin(player, asked); !error.empty())
		return Answer::refused(error);
	if (asked["party"]["heroInfos"].empty())
		return Answer::refused("BATTLE_NO_HERO");
	if (!isSound(asked["party"]))
		return Answer::refused("WRONG_PARAMETER");
	for (const Value &place : asked["party"]["heroInfos"].items())
		if (!mayFight(player, asked["sectionID"].toInt(), place))
			return Answer::refused("WRONG_PARAMETER");
	Value state = player.state("battle"), open = state["open"];
	if (open)
		payBack(player, open);
	if (isSame(open, asked)) {
		open.set("party", askedFields(asked)["party"]);
		keepFight(player, open);
		return open["begin"].clone(); // the same one again, and for nothing
	}
	Answer begin = kind->begin(player, asked);
	if (!begin.error.empty())
		return begin;
	if (open)
		giveUp(player, open);
	int64_t count = state["count"].toWhole() + 1;
	if (!begin.content)
		begin.content = Value::table();
	begin.content.set("randSeed", (player.now() * 31 + player.lord().uid * 7 + count) % 1'000'000'007);
	open = askedFields(asked);
	open.set("begin", begin.content.clone());
	keepFight(player, open);
	state.set("count", count);
	state.set("open", open);
	tellOpen(player);
	return begin;
}

// The fallen heroes rise again for a price that grows with each time.
Answer battleRebirth(Player &player, const Value &asked)
{
	Value battle = player.state("battle")["open"];
	const Value &row = player.world().table("battle_config")[battle["battleType"]];
	int times = battle["rebirthTimes"].toInt();
	if (battle && times && asked["times"] == times) // paid already
		return {};
	if (!battle || times >= row["reviveCount"].toInt())
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay(priceOfRebirth(player, battle, times + 1)))
		return Answer::refused("NOT_ENOUGH");
	battle.set("rebirthTimes", times + 1);
	Value(battle["fight"]).set("rebirthTimes", times + 1);
	return {};
}

Answer battleUseItem(Player &player, const Value &asked)
{
	int64_t itemID = asked["itemID"].toWhole();
	bool isForBattle = isBattleItem(player.world(), itemID);
	Value open = player.state("battle")["open"];
	if (!open || !isForBattle)
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay({{.type = ResourceTypeEnum::ITEM, .id = itemID, .count = 1}}))
		return Answer::refused("NOT_ENOUGH");
	auto fight = engine::fromRecord<battle::Fight>(open["fight"]);
	if (++fight.items[static_cast<int>(itemID)] > carryLimit(player.world().table("item_base")[itemID]))
		return Answer::refused("WRONG_PARAMETER");
	open.set("fight", engine::toRecord(fight));
	return Value::table({{"itemID", itemID}});
}

Answer battleEnd(Player &player, const Value &asked)
{
	Value state = player.state("battle"), open = state["open"], result = asked["btResult"];
	int sectionID = asked["sectionID"].toInt();
	const Value &seed = result["randSeed"];
	if (const Value &last = state["last"]; last && last["randSeed"] == seed && last["sectionID"] == sectionID)
		return last["answer"].clone(); // reported before, by a game that was closed too soon
	const BattleKind *kind = kindOf(open);
	if (!kind || open["sectionID"].toInt() != sectionID ||
		(seed && open["begin"]["randSeed"] != seed)) // none has begun, or it is over
		return Answer::refused("WRONG_PARAMETER");
	result = checkedReport(player, open, result);
	if (!result)
		return Answer::refused("BATTLE_UNSOUND");
	bool isWin = result["resultTag"] == int(BattleResultEnum::WIN);
	int which = open["begin"]["sectionID"].toInt(sectionID), type = kind->battleType;
	player.happened({.what = DeedEnum::BATTLE_FOUGHT, .which = which, .kind = type});
	if (isWin)
		player.happened({.what = DeedEnum::BATTLE_WON, .which = which, .kind = type});
	Value answer = kind->end(player, open, result);
	answer.set("isWin", isWin);
	state.set("open", {});
	tellOpen(player);
	state.set("last", Value::table({{"randSeed", seed}, {"sectionID", sectionID}, {"answer", answer.clone()}}));
	return answer;
}

const Register battles{{.name = "battle",
						.requests = {{"battleBegin", battleBegin},
									 {"battleRebirth", battleRebirth},
									 {"battleUseItem", battleUseItem},
									 {"battleEnd", battleEnd}},
						.load = tellOpen}};

} // namespace

std::map<int, BattleKind> &HostedBattles::all()
{
	static std::map<int, BattleKind> kinds;
	return kinds;
}

Value battleFigures(const Value &btResult)
{
	return engine::Json::decode(btResult["bigData"].toText()).value;
}

} // namespace server
