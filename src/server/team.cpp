/*
 * Puts together the heroes and guards with which a lord fights. teamOf() takes a player's party
 * from his state by way of partyOf() and fills in the heroes and guards as they are now. If that
 * yields no hero, strongestTeam() chooses up to five by combat.
 */
#include "server/team.h"

#include "server/Player.h"

#include <algorithm>

namespace server {

namespace {

constexpr size_t places = 5;

} // namespace

Value partyOf(Player &player, int partyType, int index)
{
	for (const Value &kind : player.state("heroPartySync")["partys"].items())
		for (const Value &party : kind["group"].items())
			if (kind["partyType"] == partyType && party["index"] == index)
				return party;
	return {};
}

int64_t Team::combat() const
{
	int64_t sum = 0;
	for (const TeamHero &hero : heroInfos)
		sum += hero.combat();
	return sum;
}

Team strongestTeam(const Lord &lord)
{
	std::vector<std::pair<int64_t, const Hero *>> heroes; // with their power, which is asked for once
	for (const Hero &hero : lord.heroInfos)
		heroes.emplace_back(hero.combat(), &hero);
	// Stable, so that heroes of equal power keep the lord's order and the same team comes out each
	// time.
	std::ranges::stable_sort(heroes, std::greater(), [](auto &one) { return one.first; });
	Team team;
	for (size_t i = 0; i < std::min(places, heroes.size()); i++)
		team.heroInfos.push_back({*heroes[i].second, static_cast<int>(i) + 1});
	return team;
}

Team teamOf(World &world, int64_t uid, int partyType, int index)
{
	Lord *lord = world.lord(uid);
	if (!lord)
		return {};
	Team team;
	if (Player *player = world.player(uid)) {
		Value party = partyOf(*player, partyType, index);
		for (const Value &place : party["heroInfos"].items())
			if (const Hero *hero = lord->hero(place["heroID"].toInt()))
				team.heroInfos.push_back({*hero, place["posID"].toInt()});
		for (const Value &place : party["troopInfos"].items())
			for (const Value &troop : player->state("guardSync")["troops"].items())
				if (troop["uniqueID"] == place["troopUID"])
					team.troopInfos.push_back({place["posID"].toInt(), troop["troopsID"].toInt(), troop["level"].toInt()});
	}
	// A party without any hero that he still has is replaced whole, so guards found for it are
	// dropped too.
	return team.heroInfos.empty() ? strongestTeam(*lord) : team;
}

} // namespace server
