#include "engine/files/TypedText.h"
#include "server/Feature.h"
#include "server/bag.h"
#include "server/mythBoss.h"

#include <set>

// The player's formations.
namespace server {

namespace {

constexpr int places = 5, itemPlaces = 4;
constexpr size_t longestName = 60; // bytes

// Each place once, and in it something of the player's own that stands nowhere else.
bool isSound(const Value &list, int count, const char *id, const std::function<bool(int64_t id)> &isOwn)
{
	std::set<int> taken;
	std::set<int64_t> ids;
	for (const Value &entry : list.items()) {
		int place = entry["posID"].toInt();
		int64_t what = entry[id].toWhole();
		if (place < 1 || place > count || !taken.insert(place).second || !ids.insert(what).second || !isOwn(what))
			return false;
	}
	return true;
}

bool hasTroop(Player &player, int64_t uid)
{
	for (const Value &troop : player.state("guardSync")["troops"].items())
		if (troop["uniqueID"] == uid)
			return true;
	return false;
}

bool isSound(Player &player, const Value &party)
{
	return party["partyName"].toText().size() <= longestName &&
		   isSound(party["heroInfos"], places, "heroID", [&](int64_t id) { return player.lord().hero(int(id)) != nullptr; }) &&
		   isSound(party["troopInfos"], places, "troopUID", [&](int64_t uid) { return hasTroop(player, uid); }) &&
		   isSound(party["itemInfos"], itemPlaces, "itemID",
				   [&](int64_t id) { return !id || isBattleItem(player.world(), id); }); // 0: he takes none along
}

// The parties of a kind, shared with the player's state; nothing for a kind that doesn't exist.
Value partiesOf(Player &player, int partyType)
{
	for (const Value &kind : player.state("heroPartySync")["partys"].items())
		if (kind["partyType"] == partyType)
			return kind["group"];
	return {};
}

// Titans are fought by several teams, and a hero goes with one of them.
bool isInOtherTitanTeam(const Value &parties, int index, const Value &party)
{
	for (const Value &other : parties.items())
		for (const Value &member : other["heroInfos"].items())
			for (const Value &place : party["heroInfos"].items())
				if (other["index"] != index && member["heroID"] == place["heroID"])
					return true;
	return false;
}

Answer heroPartyReset(Player &player, const Value &asked)
{
	int partyType = asked["partyType"].toInt(), index = asked["index"].toInt();
	int count = player.world().table("public_variable")[1]["partySeatNum"].at(partyType).toInt();
	Value parties = partiesOf(player, partyType);
	bool isTitans = partyType == titanParties;
	if (!parties || index < 1 || index > count || !isSound(player, asked["party"]) ||
		(isTitans && isInOtherTitanTeam(parties, index, asked["party"])))
		return Answer::refused("WRONG_PARAMETER");
	Value party = Value::table({{"index", index}});
	for (const char *field : {"partyName", "heroInfos", "troopInfos", "itemInfos"})
		if (const Value &given = asked["party"][field])
			party.set(field, given.clone());
	if (party.has("partyName")) // one of blanks is none
		party.set("partyName", engine::withoutBlanks(party["partyName"].toText()));
	size_t at = 1;
	while (at <= parties.size() && parties.at(at)["index"] != index)
		at++;
	at <= parties.size() ? parties.set(at, party) : parties.push(party);
	if (isTitans)
		titanPartyChanged(player);
	return Value::table({{"party", party.clone()}});
}

// A hero who has gone, used up for another one, leaves all parties.
void heroesChanged(Player &player)
{
	bool isChanged = false;
	for (const Value &kind : player.state("heroPartySync")["partys"].items())
		for (Value party : kind["group"].items()) {
			Value staying = Value::list();
			for (const Value &place : party["heroInfos"].items())
				if (player.lord().hero(place["heroID"].toInt()))
					staying.push(place);
			if (staying.size() == party["heroInfos"].size())
				continue;
			party.set("heroInfos", staying);
			isChanged = true;
		}
	if (isChanged)
		player.push("heroPartySync", player.state("heroPartySync").clone());
}

// Who joins the lord takes a free place in each party, so that nobody has to be asked for a first battle.
void joinParties(Player &player)
{
	Value state = player.state("heroParty");
	int64_t known = state["lastID"].toWhole(), last = known;
	bool isChanged = false;
	for (const Hero &hero : player.lord().heroInfos) {
		last = std::max(last, hero.id);
		if (hero.id <= known)
			continue;
		for (const Value &kind : player.state("heroPartySync")["partys"].items())
			for (const Value &party : kind["group"].items()) {
				Value members = party["heroInfos"];
				std::set<int> taken;
				bool isIn = false;
				for (const Value &member : members.items()) {
					taken.insert(member["posID"].toInt());
					isIn |= member["heroID"] == hero.heroID;
				}
				int place = 1;
				while (taken.contains(place))
					place++;
				bool isExtra = kind["partyType"] == titanParties && party["index"] != 1; // a hero goes with one of them
				if (isIn || isExtra || place > places)
					continue;
				members.push(Value::table({{"posID", place}, {"heroID", hero.heroID}}));
				isChanged = true;
			}
	}
	state.set("lastID", last);
	if (isChanged)
		player.push("heroPartySync", player.state("heroPartySync").clone());
}

const Register heroParty{{.name = "heroParty",
						  .requests = {{"heroPartyReset", heroPartyReset}},
						  .heroesChanged = [](Player &player) { heroesChanged(player), joinParties(player); }}};

} // namespace

} // namespace server
