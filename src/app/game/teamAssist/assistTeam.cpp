/*
 * Reads requests and teams out of chat cards and fits a team to what the player owns. readRequest
 * and readTeam turn raw card content into checked data, with sound doing the work for heroes,
 * troops and items alike. heroAt, troopAt and itemAt then look up single places in such a party.
 * fitted and withOwnHeroes work on a clone, so the party they are given stays as it was.
 */
#include "app/game/teamAssist/assistTeam.h"

#include "app/common/read/TeamAssistRead.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/itemRead.h"
#include "app/constdef/GuardDef.h"
#include "app/constdef/heroPartyDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"

#include <algorithm>
#include <set>

namespace game::assist {

namespace {

constexpr int places = HeroPartyCtrl::places, itemPlaces = HeroPartyCtrl::itemPlaces;

// The entries of a list whose places and things are sound.
Value sound(const Value &entries, int count, const char *id, const std::function<bool(int64_t id)> &isKnown)
{
	// The map puts the result in order of place, whatever order the card had.
	std::map<int, Value> byPlace;
	std::set<int64_t> things;
	for (auto [key, entry] : entries.entries()) {
		// An entry without posID takes its key as its place, so a table entry under "3" stands at
		// place 3.
		int at = entry["posID"].toInt(key.toInt());
		int64_t thing = entry[id].toWhole();
		// The first sound entry for a place or a thing wins. The insert must stay last: an entry
		// refused for its place then doesn't use up its thing. If hero 12 comes first at place 9
		// and again at place 2, the second one still counts.
		if (at < 1 || at > count || byPlace.contains(at) || !isKnown(thing) || !things.insert(thing).second)
			continue;
		// A new table is made, so other fields of the card don't get through. Level and count are
		// kept within 0 to 9999; 20000 becomes 9999.
		byPlace[at] = Value::table({{"posID", at}, {id, thing}});
		for (const char *more : {"level", "count"})
			if (entry.has(more))
				byPlace[at].set(more, std::clamp(entry[more].toInt(), 0, 9999));
	}
	Value list = Value::list();
	for (auto &[at, entry] : byPlace)
		list.push(entry);
	return list;
}

Value at(const Value &list, int place)
{
	for (const Value &entry : list.items())
		if (entry["posID"] == place)
			return entry;
	return {};
}

int64_t powerOf(const GuardTroop &troop)
{
	return GuardRead::getGuardLevelUpSingleCfg(troop.troopsID, troop.level)["power"].toWhole();
}

} // namespace

std::optional<Request> readRequest(const Value &content)
{
	Request request{.playerID = content["playerID"].toWhole(),
					.teamType = content["teamType"].toInt(),
					.star = content["star"].toInt(),
					.conversationType = content["conversationType"].toInt(),
					.assistID = content["assistID"].toText(),
					.player_name = content["player_name"].toText(),
					.targetId = content["targetId"].toText()};
	// Factions outside 1 to 5 are dropped, and a request with none left is refused below.
	for (const Value &camp : content["faction"].items())
		if (camp.toInt() >= 1 && camp.toInt() <= 5)
			request.faction.push_back(camp.toInt());
	// Name, targetId and conversationType aren't needed for a request to be whole.
	bool isWhole = request.playerID && !request.assistID.empty() && !request.faction.empty() && request.star >= 1 &&
				   TeamAssistRead::getTypeCfg(request.teamType);
	return isWhole ? std::optional(request) : std::nullopt;
}

Value readTeam(const Value &party)
{
	// Fetched once for all the item checks. The lambda may hold it by reference, since sound has
	// finished with it before this function returns.
	const std::vector<int64_t> items = itemRead::getAllBattleItems();
	return Value::table({{"index", 1},
						 {"heroInfos", sound(party["heroInfos"], places, "heroID",
											 [](int64_t id) { return bool(heroRead::getTemplateCfg(int(id))); })},
						 {"troopInfos", sound(party["troopInfos"], places, "troopUID",
											  [](int64_t id) { return bool(GuardRead::getGuardBaseCfg(id)); })},
						 {"itemInfos", sound(party["itemInfos"], itemPlaces, "itemID", [&items](int64_t id) {
							  return std::find(items.begin(), items.end(), id) != items.end();
						  })}});
}

Value teamOfCard(const Value &content)
{
	// The teams may come as a list or as a table with the key "1".
	const Value teams = content["heroTeam"], first = teams.at(1);
	return readTeam(first ? first : teams["1"]);
}

HeroPtr heroAt(const Value &party, int place)
{
	Value entry = at(party["heroInfos"], place);
	if (!entry)
		return nullptr;
	Hero hero = Hero::of(entry["heroID"].toInt());
	// Without a level in the entry the hero keeps the one he is made with, and a level of 0
	// becomes 1.
	hero.level = std::max(1, entry["level"].toInt(hero.level));
	hero.quality = std::max(hero.quality, heroRead::getHeroQualityByLv(hero.getRarity(), hero.level)); // he has come so far
	return std::make_shared<const Hero>(hero);
}

int64_t troopAt(const Value &party, int place)
{
	return at(party["troopInfos"], place)["troopUID"].toWhole();
}
Value itemAt(const Value &party, int place)
{
	return at(party["itemInfos"], place);
}

Value fitted(const Value &party)
{
	// A copy of the list, as troops are taken out of it below. Sorted by falling power, so the
	// first match for a hero is the strongest one left.
	auto own = ctrl<GuardCtrl>().getTroopsList();
	std::stable_sort(own.begin(), own.end(), [](auto &a, auto &b) { return powerOf(*a) > powerOf(*b); });
	std::erase_if(own, [](const GuardTroopPtr &troop) {
		return GuardRead::getGuardBaseCfg(troop->troopsID)["attributeType"] == GuardDef::GuardAttributeType::Exp;
	});
	Value whole = party.clone(), troops = Value::list(), items = Value::list();
	for (const Value &place : party["heroInfos"].items()) {
		Value camp = heroRead::getTemplateCfg(place["heroID"].toInt())["faction"];
		// Heroes are served in the order of the list. If two of the same camp meet troops of power
		// 900 and 700, the first gets 900 and the second 700; a third goes without a troop.
		auto next = std::find_if(own.begin(), own.end(), [&](const GuardTroopPtr &troop) {
			return GuardRead::getGuardBaseCfg(troop->troopsID)["camp"] == camp;
		});
		if (next == own.end())
			continue;
		// troopUID is now the player's own troop, no longer a kind as readTeam leaves it.
		troops.push(Value::table({{"posID", place["posID"]}, {"troopUID", (*next)->uniqueID}}));
		// Each troop can stand in one place only.
		own.erase(next);
	}
	for (const Value &item : party["itemInfos"].items())
		if (ctrl<PlayerBagCtrl>().haveItemByID(item["itemID"].toWhole()))
			items.push(item.clone());
	whole.set("troopInfos", troops);
	if (items.empty())
		whole.remove("itemInfos"); // his own go with it
	else
		whole.set("itemInfos", items);
	return whole;
}

bool hasAllHeroes(const Value &party)
{
	// Compares the numbers of heroes before and after the missing ones are left out, so a team
	// without heroes passes too.
	return withOwnHeroes(party)["heroInfos"].size() == party["heroInfos"].size();
}

Value withOwnHeroes(const Value &party)
{
	Value whole = party.clone(), heroes = Value::list();
	// The entries are made anew without the suggested level, and infoType marks the heroes as the
	// player's own. Troops and items stay as they are, even where a hero is left out.
	for (const Value &place : party["heroInfos"].items())
		if (ctrl<heroCtrl>().isHeroHas(place["heroID"].toInt()))
			heroes.push(Value::table({{"posID", place["posID"]},
									  {"heroID", place["heroID"]},
									  {"infoType", int(heroPartyDef::UnitInfoType::SelfPlayer)}}));
	whole.set("heroInfos", heroes);
	return whole;
}

} // namespace game::assist
