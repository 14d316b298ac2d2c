/*
 * Works out rankings afresh from the world's lords at each request and stores nothing.
 * rankMainList sums a value per lord or alliance, ranked() sorts and numbers the sums, and one of
 * the two entry makers turns the first of them into what the client is told. The list is cut only
 * in that last step, so the player's own rank and the total still take in everybody with a value.
 */
#include "server/rank.h"

#include "server/Feature.h"

#include <algorithm>

// The world's ranks, as they are at this moment.
namespace server {

// Equal values get different ranks: {7: 50}, {3: 50}, {9: 80}, {4: 0} become 9, 3, 7 with the
// ranks 1, 2, 3, and 4 drops out.
std::vector<Rank> ranked(std::vector<Rank> all)
{
	std::erase_if(all, [](auto &one) { return one.value <= 0; });
	// std::sort keeps no order among equals, so the uid decides and the same sums give the same
	// ranks each time.
	std::sort(all.begin(), all.end(), [](auto &a, auto &b) { return a.value != b.value ? a.value > b.value : a.uid < b.uid; });
	for (size_t i = 0; i < all.size(); i++)
		all[i].rank = static_cast<int>(i) + 1;
	return all;
}

Value rankEntries(World &world, const std::vector<Rank> &ranks, size_t most)
{
	Value entries = Value::list();
	for (size_t i = 0; i < std::min(most, ranks.size()); i++) {
		// A uid without a lord is left out but its rank isn't given to the next one, so the list
		// may have gaps.
		const Lord *lord = world.lord(ranks[i].uid);
		if (!lord)
			continue;
		Value entry = engine::toRecord(static_cast<const Dress &>(*lord));
		entry.set("rank", ranks[i].rank);
		entry.set("uid", lord->uid);
		entry.set("nickname", lord->nickname);
		entry.set("value", ranks[i].value);
		if (auto alliance = world.alliance(lord->allianceID))
			entry.set("allianceName", alliance->allianceName);
		entries.push(entry);
	}
	return entries;
}

Value allianceEntries(World &world, const std::vector<Rank> &ranks, size_t most)
{
	Value entries = Value::list();
	for (size_t i = 0; i < std::min(most, ranks.size()); i++) {
		const Alliance *alliance = world.alliance(ranks[i].uid);
		if (!alliance)
			continue;
		const Lord *leader = world.lord(alliance->leader());
		entries.push(Value::table({{"rank", ranks[i].rank},
								   {"aid", alliance->aid},
								   {"allianceName", alliance->allianceName},
								   {"leaderName", leader ? leader->nickname : ""},
								   {"flagID", alliance->flagID},
								   {"patternID", alliance->patternID},
								   {"value", ranks[i].value}}));
	}
	return entries;
}

// Adds up the parts of the city's power; without a player, or when the sum is 0, the lord's
// combat() stands in.
int64_t powerOf(const World &world, const Lord &lord)
{
	int64_t power = 0;
	if (Player *person = world.player(lord.uid))
		for (const Value &part : person->state("kingdomPowerSync")["powers"].items())
			power += part["value"].toWhole();
	return power ? power : lord.combat();
}

namespace {

enum Page { POWER = 1, TROPHIES, ALLIANCES };

Answer rankMainList(Player &player, const Value &asked)
{
	World &world = player.world();
	int page = asked["page"].toInt();
	if (page < POWER || page > ALLIANCES)
		return Answer::refused("WRONG_PARAMETER");
	// try_emplace leaves a sum that is there already, so the members of an alliance add up under
	// one id.
	std::map<int64_t, Rank> sums; // by lord or alliance
	for (const Lord *lord : world.lords()) {
		int64_t id = page == ALLIANCES ? lord->allianceID : lord->uid;
		Rank &sum = sums.try_emplace(id, Rank{.uid = id}).first->second;
		sum.value += page == TROPHIES ? lord->trophyNum : powerOf(world, *lord);
	}
	// Lords without an alliance have gathered under 0 and would otherwise rank as one big
	// alliance. It also means that a player without one finds no entry below and is told rank 0.
	sums.erase(0); // no alliance
	std::vector<Rank> all;
	for (auto &[id, sum] : sums)
		all.push_back(sum);
	all = ranked(std::move(all));
	int64_t own = page == ALLIANCES ? player.lord().allianceID : player.uid();
	auto self = std::find_if(all.begin(), all.end(), [&](auto &one) { return one.uid == own; });
	Value answer = Value::table({{"selfRank", self == all.end() ? 0 : self->rank},
								 {"selfValue", self == all.end() ? 0 : self->value},
								 {"total", static_cast<int>(all.size())}});
	if (page == ALLIANCES)
		answer.set("allianceList", allianceEntries(world, all));
	else
		answer.set("rankList", rankEntries(world, all));
	return answer;
}

const Register rank{{.name = "rank", .requests = {{"rankMainList", rankMainList}}}};

} // namespace

} // namespace server
