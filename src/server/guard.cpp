/*
 * Troops grow by taking in others or by paid training. Both ways use roomFor(), which says how
 * much experience still fits, and grow(), which turns experience into levels. The requests open
 * the saved list as a Guard, check, pay, change the troop and end with keep(). A Guard is a copy
 * of that list, so of two open at once the last to be kept would undo the other's changes. What
 * the header declares adds troops, sums up their power and finds out whether a merge is possible.
 */
#include "server/guard.h"

#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/kingdom.h"

#include <algorithm>
#include <numeric>
#include <set>

// The royal guard: troops annex others of their camp, and are trained for feats.
namespace server {

namespace {

constexpr int drillTroop = 4; // the attributeType of troops that are worth more to others than in battle

const Value &kindOf(Player &player, int troopsID)
{
	return player.world().table("guard_base")[troopsID];
}
// Rows are numbered by growth and level: growth 3 at level 7 is row 307. Levels have to stay below
// 100, or they would run into the rows of the next growth.
const Value &levelOf(Player &player, int troopsID, int level)
{
	return player.world().table("guard_level")[kindOf(player, troopsID)["growth"].toInt() * 100 + level];
}
const Value &variable(Player &player, const char *name)
{
	return player.world().table("guard_variable")[1][name];
}

// What "guardSync" tells, opened for one answer. keep() writes it back and tells what has changed.
struct Guard {
	std::vector<Troop> troops;
	// Only read here and told along with the troops; keep() doesn't write it.
	int maxNum = 0;
	FIELDS(troops, maxNum)

	explicit Guard(Player &of) : player(of) { engine::readRecord(std::as_const(of).state("guardSync"), *this); }
	Troop *find(int64_t uniqueID)
	{
		auto found = std::find_if(troops.begin(), troops.end(), [&](auto &one) { return one.uniqueID == uniqueID; });
		return found == troops.end() ? nullptr : &*found;
	}
	// Erasing moves the troops that stay, so with ids in gone, changed must not refer into troops.
	// Pass a copy then, as guardMerge() does; guardTrain() removes none and can pass the troop
	// itself.
	void keep(const Troop &changed, const std::vector<int64_t> &gone = {})
	{
		std::erase_if(troops, [&](auto &one) { return std::count(gone.begin(), gone.end(), one.uniqueID); });
		player.state("guardSync").set("troops", engine::toRecord(troops));
		player.push("guardChange",
					Value::table({{"troops", Value::list({engine::toRecord(changed)})}, {"delIDs", gone}, {"maxNum", maxNum}}));
		tellPower(player);
	}

	Player &player;
};

std::set<int64_t> inParties(Player &player)
{
	std::set<int64_t> troops;
	for (const Value &kind : player.state("heroPartySync")["partys"].items())
		for (const Value &party : kind["group"].items())
			for (const Value &place : party["troopInfos"].items())
				troops.insert(place["troopUID"].toWhole());
	return troops;
}

// What a troop still takes in before it has come to its highest level.
int64_t roomFor(Player &player, const Troop &troop)
{
	// The highest level is the one whose row needs no experience. At level 1 with 30 gathered, and
	// needs of 100, 200 and then 0, the room is -30 + 100 + 200 = 270.
	int64_t room = -troop.levelExp;
	for (int level = troop.level; int64_t need = levelOf(player, troop.troopsID, level)["expNeed"].toWhole(); level++)
		room += need;
	return std::max<int64_t>(0, room);
}

// Spends experience level by level. With the needs from roomFor()'s example, 30 + 270 = 300 pays
// 100 for level 2 and 200 for level 3, the highest.
void grow(Player &player, Troop &troop, int64_t exp)
{
	int before = troop.level;
	troop.levelExp += exp;
	for (int64_t need; (need = levelOf(player, troop.troopsID, troop.level)["expNeed"].toWhole()) && troop.levelExp >= need;
		 troop.level++)
		troop.levelExp -= need;
	// At the highest level nothing is gathered any more, so what a merge brings beyond the room is
	// dropped.
	if (!levelOf(player, troop.troopsID, troop.level)["expNeed"].toWhole())
		troop.levelExp = 0;
	// Told once however many levels were gained, with the level reached as its count.
	if (troop.level > before)
		player.happened({.what = DeedEnum::GUARD_LEVEL, .count = troop.level, .which = troop.troopsID, .isLevel = true});
}

Answer guardMerge(Player &player, const Value &asked)
{
	Guard guard(player);
	Troop *target = guard.find(asked["uniqueID"].toWhole());
	std::set<int64_t> chosen;
	for (const Value &id : asked["mergeList"].items())
		chosen.insert(id.toWhole());
	// A set of another size than the list means that an id was sent twice. The target can't be
	// among those it takes in, and it needs some room, though not for all that they bring.
	if (!target || chosen.empty() || chosen.size() != asked["mergeList"].size() || chosen.contains(target->uniqueID) ||
		int64_t(chosen.size()) > variable(player, "feedLimit").toWhole() || !roomFor(player, *target))
		return Answer::refused("WRONG_PARAMETER");
	// Experience and price are added up over the whole list first. A refusal for one troop thus
	// comes before anything has been paid or changed.
	int64_t exp = 0;
	std::vector<Item> price;
	std::set<int64_t> busy = inParties(player);
	for (int64_t id : chosen) {
		const Troop *troop = guard.find(id);
		if (!troop || kindOf(player, troop->troopsID)["camp"] != kindOf(player, target->troopsID)["camp"])
			return Answer::refused("WRONG_PARAMETER");
		if (busy.contains(id))
			return Answer::refused("GUARD_IN_PARTY");
		const Value &kind = kindOf(player, troop->troopsID);
		// Drill troops have rows of their own: rarity 3 is row 23 for them and row 13 for others.
		// Worth and price go by the troop's level; experience gathered since then isn't counted.
		const Value &worth =
			player.world().table("guard_merge")[(kind["attributeType"] == drillTroop ? 20 : 10) + kind["rarity"].toInt()];
		exp += worth["exp"].at(troop->level).toWhole();
		for (const Item &cost : costs(worth["needResource"].at(troop->level)))
			price.push_back(cost);
	}
	if (!player.pay(price))
		return Answer::refused("NOT_ENOUGH");
	int oldLevel = target->level;
	grow(player, *target, exp);
	// Copied because keep() erases from the list that target points into.
	Troop grown = *target;
	player.happened({.what = DeedEnum::GUARD_MERGED, .count = int64_t(chosen.size())});
	guard.keep(grown, {chosen.begin(), chosen.end()});
	return Value::table({{"troop", engine::toRecord(grown)}, {"oldLevel", oldLevel}});
}

Answer guardTrain(Player &player, const Value &asked)
{
	Guard guard(player);
	Troop *troop = guard.find(asked["uniqueID"].toWhole());
	int64_t exp = asked["exp"].toWhole();
	// Unlike a merge, training may not go beyond the room, so no experience that was paid for is
	// dropped.
	if (!troop || exp < 1 || exp > roomFor(player, *troop))
		return Answer::refused("WRONG_PARAMETER");
	// The table has the price of one point of experience: at 2 of a resource, 50 points cost 100.
	std::vector<Item> price = costs(variable(player, "needResource"));
	for (Item &cost : price)
		cost.count *= exp;
	if (!player.pay(price))
		return Answer::refused("NOT_ENOUGH");
	int oldLevel = troop->level;
	grow(player, *troop, exp);
	guard.keep(*troop);
	return Value::table({{"troop", engine::toRecord(*troop)}, {"oldLevel", oldLevel}});
}

void recruit(Player &player, const Item &item)
{
	constexpr int64_t most = 100; // at once
	// An id without a row in "guard_base" adds no troop.
	for (int64_t i = 0; i < std::min(item.count, most) && kindOf(player, int(item.id)); i++)
		addTroop(player, {.troopsID = int(item.id), .isRecruit = true});
}

const Register guard{{.name = "guard",
					  .requests = {{"guardMerge", guardMerge}, {"guardTrain", guardTrain}},
					  .gives = {{ResourceTypeEnum::ROYALGUARD, recruit}}}};

} // namespace

void addTroop(Player &player, Troop troop)
{
	Guard guard(player);
	Value state = player.state("guard");
	troop.uniqueID = state["lastID"].toWhole() + 1; // ids aren't given twice: parties remember them
	// Also passes ids that lastID doesn't cover: with lastID 7 and a troop 9 in the list, the new
	// one gets 10.
	for (const Troop &other : guard.troops)
		troop.uniqueID = std::max(troop.uniqueID, other.uniqueID + 1);
	state.set("lastID", troop.uniqueID);
	guard.troops.push_back(troop);
	guard.keep(troop);
	player.happened({.what = DeedEnum::GUARD_GOT, .which = troop.troopsID}); // tasks look at who is there now
}

int64_t guardPower(Player &player)
{
	constexpr size_t counted = 5; // of each camp, as many as fight together: who annexes the others loses nothing
	std::map<int, std::vector<int64_t>> camps;
	for (const Troop &troop : Guard(player).troops)
		camps[kindOf(player, troop.troopsID)["camp"].toInt()].push_back(
			levelOf(player, troop.troopsID, troop.level)["power"].toWhole());
	int64_t power = 0;
	for (auto &[camp, powers] : camps) {
		std::ranges::sort(powers, std::greater());
		// Powers of 90, 80, 70, 60, 50 and 40 in one camp make 350; the sixth adds nothing. A camp
		// with fewer than five counts those it has.
		power += std::accumulate(powers.begin(), powers.begin() + std::min(powers.size(), counted), int64_t(0));
	}
	return power;
}

// Looks at camp, parties and room, but not at whether the player can pay for the merge.
bool canAnnex(Player &player)
{
	Guard guard(player);
	std::set<int64_t> busy = inParties(player);
	auto campOf = [&](const Troop &troop) { return kindOf(player, troop.troopsID)["camp"].toInt(); };
	auto isFree = [&](const Troop &troop) { return !busy.contains(troop.uniqueID); };
	std::map<int, int> free; // by camp
	for (const Troop &troop : guard.troops)
		free[campOf(troop)] += isFree(troop);
	return std::ranges::any_of(guard.troops, [&](const Troop &troop) { // itself doesn't count
		// A free troop has to find a second free one, while one in a party needs just one: with A
		// free and B in a party, B could take in A, but A couldn't take in B.
		return free[campOf(troop)] > int(isFree(troop)) && roomFor(player, troop) > 0;
	});
}

} // namespace server
