/*
 * Measures the power of stored teams, finds or tailors opponents by it, and carries a fight
 * against one from its beginning to its booked end. beginVersus() keeps the fight in the player's
 * "versus" state, under a place made of the battle type and the stage or report. endVersus() finds
 * it again by its randSeed, has the report checked and hands it to endAs(), which empties the
 * place, asks the Book of that kind for the answer and keeps that under "last". Fights that are
 * given up take the same way with an empty report.
 */
#include "server/versus.h"

#include "battle/BattleAssistant.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"
#include "battle/NRand.h"
#include "server/BattleEnum.h"
#include "server/heroGrowth.h"
#include "server/replay.h"

#include <algorithm>

namespace server {

namespace {

// The tables are read on the first call and shared by all later ones.
const battle::BattleUnitUtils &unitRules()
{
	static const battle::BattleUnitUtils all(battle::readBattleTables());
	return all;
}

constexpr int highestLevel = 80;

Team trainedAt(Team team, int level)
{
	for (TeamHero &hero : team.heroInfos)
		hero.level = level, hero.quality = rivalQuality(level);
	return team;
}

} // namespace

int64_t powerOf(const Team &team)
{
	const battle::BattleUnitUtils &units = unitRules();
	int64_t power = units.powerOfTeam(units.makewarPartyPackaging(engine::toRecord(team))["teamConfig"].at(1));
	for (const TeamTroop &troop : team.troopInfos)
		power += units.calculateTroopAddPower(troop.troopsID, troop.level);
	return power;
}

Team trainedTo(Team team, int64_t power)
{
	// Even at level 1 the team may be too strong, so heroes leave from the back, but one stays.
	while (team.heroInfos.size() > 1 && powerOf(trainedAt(team, 1)) > power)
		team.heroInfos.pop_back();
	int low = 1, high = highestLevel; // the first level at which it has that power
	// Halving needs a power that doesn't fall as the level rises. The first middle is 40: too weak
	// leaves 41 to 80, otherwise 1 to 40. If no level suffices, it ends at 80.
	while (low < high) {
		int middle = (low + high) / 2;
		powerOf(trainedAt(team, middle)) < power ? void(low = middle + 1) : void(high = middle);
	}
	return trainedAt(std::move(team), low);
}

static bool isMatch(int64_t theirs, int64_t power) // he can beat them, but not easily
{
	// For a power of 1000 this accepts 700 to 999. Multiplying instead of dividing avoids
	// rounding.
	return theirs * 10 >= power * 7 && theirs < power;
}

std::vector<const Lord *> matchesFor(std::vector<const Lord *> lords, int64_t power)
{
	constexpr size_t few = 8;
	constexpr int family = 105; // percent: how strong a team can be whose heroes belong together
	std::vector<const Lord *> matches;
	std::vector<std::pair<int64_t, const Lord *>> apart; // by so much power
	for (const Lord *lord : lords) {
		int64_t theirs = strongestTeam(*lord).combat(); // a tenth of the work of powerOf(), and there are many lords
		apart.emplace_back(std::abs(theirs - power), lord);
		// The estimate has to fit both as it is and with 5 percent more: for a power of 1000, 952
		// becomes 999 and passes, 953 becomes 1000 and doesn't.
		if (isMatch(theirs, power) && isMatch(theirs * family / 100, power))
			matches.push_back(lord);
	}
	if (!matches.empty())
		return matches;
	// Stable, so that lords who are equally far off keep the order in which they came.
	std::ranges::stable_sort(apart, {}, [](auto &one) { return one.first; });
	for (size_t i = 0; i < std::min(few, apart.size()); i++)
		matches.push_back(apart[i].second);
	return matches;
}

Team teamAgainst(const Lord &lord, int64_t power, battle::NRand &random)
{
	Team team = strongestTeam(lord);
	return isMatch(powerOf(team), power) ? team : trainedTo(std::move(team), power * random.RandomInt(70, 95) / 100);
}

bool beats(const Team &attacker, const Team &defender, const Value &rules, int64_t seed)
{
	auto side = [](const Team &team) { return unitRules().makewarPartyPackaging(engine::toRecord(team)); };
	battle::Battle battle(battleConfig(), unitRules().makeVersus(side(attacker), side(defender), seed, rules));
	return battle::BattleAssistant::playOut(battle, *battleConfig());
}

// By what a fight that has begun is known.
static std::string placeOf(int battleType, int64_t which)
{
	// Type 3 gives "3/12" for 12, and plain "3" for 0.
	return std::to_string(battleType) + (which ? "/" + std::to_string(which) : "");
}
static int64_t whichOf(const Value &versus)
{
	return versus[versus["isRevenge"].toBool() ? "reportID" : "sectionID"].toWhole();
}

// All that have begun, by their places. Shared with the player's state.
static Value begunBy(Player &player)
{
	Value state = player.state("versus");
	if (!state["begun"])
		state.set("begun", Value::table());
	Value begun = state["begun"];
	if (Value open = state["open"]) { // a kingdom of the time when there was one for all kinds
		// Moved to its own place and then cleared, so this happens once for a player.
		begun.set(placeOf(open["battleType"].toInt(), whichOf(open)), open);
		state.set("open", {});
	}
	return begun;
}

Answer beginVersus(Player &player, const Team &attacker, const std::vector<Item> &cost, Value versus)
{
	Value state = player.state("versus");
	int battleType = versus["battleType"].toInt();
	int64_t which = whichOf(versus);
	// Against the same opponent the stored fight goes on with its seed and defender, and nothing
	// is paid. Against another one, the old fight is booked as lost before the new one takes its
	// place.
	if (Value open = openVersus(player, battleType, which); open && open["uid"] == versus["uid"]) {
		versus = open;
	} else {
		loseVersus(player, battleType, which);
		if (!player.pay(cost))
			return Answer::refused("NOT_ENOUGH");
		int64_t count = state["count"].toWhole() + 1;
		state.set("count", count);
		// The count keeps apart the seeds of fights begun at the same moment, which matters
		// because endVersus() looks a fight up by its seed.
		versus.set("randSeed", (player.now() * 37 + player.uid() * 11 + count) % 1'000'000'007);
	}
	Value begin = Value::table();
	for (const char *field : {"randSeed", "defender", "fieldIDs", "elimWeightID", "roundLimit"})
		begin.set(field, versus[field].clone());
	// Also set when a fight is resumed, so the attacker is the team sent this time.
	versus.set("attacker", engine::toRecord(attacker));
	versus.set("fight", engine::toRecord(battle::Fight{.team = versus["attacker"].clone(),
													   .defender = begin["defender"].clone(),
													   .setting = begin.clone(),
													   .randSeed = begin["randSeed"].toWhole(),
													   .isMale = player.lord().sex == 1,
													   .rules = battle::Battle::rules()}));
	versus.set("begunAt", player.now());
	begunBy(player).set(placeOf(battleType, which), versus);
	return Value::table({{"begin", begin}});
}

Value openVersus(Player &player, int battleType, int64_t which)
{
	return begunBy(player)[placeOf(battleType, which)];
}

static std::map<int, VersusKind::Book> &kinds() // by battle type; filled before main()
{
	// A static inside the function exists as soon as the first VersusKind registers, whatever
	// order the files are initialised in.
	static std::map<int, VersusKind::Book> all;
	return all;
}

VersusKind::VersusKind(int battleType, Book book, engine::Place place)
{
	engine::claim("kind of fights against stored teams", battleType, place);
	kinds()[battleType] = std::move(book);
}

// It is over, and booked. The answer is kept for a report that comes once more, or too late.
static Value endAs(Player &player, const Value &open, const Value &result, bool isWin)
{
	// The place is emptied before the Book runs, so the Book finds no open fight there.
	begunBy(player).set(placeOf(open["battleType"].toInt(), whichOf(open)), {});
	Value answer = kinds().at(open["battleType"].toInt())(player, open, result, isWin);
	player.state("versus").set("last", Value::table({{"randSeed", open["randSeed"]}, {"answer", answer.clone()}}));
	return answer;
}

void loseVersus(Player &player, int battleType, int64_t which)
{
	if (Value open = openVersus(player, battleType, which))
		endAs(player, open, {}, false);
}

void loseAllVersus(Player &player, int battleType)
{
	// A copy is walked through, because endAs() changes the original table on the way.
	Value all = begunBy(player).clone();
	for (auto [place, open] : all.entries())
		if (open["battleType"] == battleType) {
			endAs(player, open, {}, false);
			Value(player.state("versus")["last"]["answer"]).set("isTooLate", true); // for who still fights
		}
}

Answer endVersus(Player &player, const Value &btResult)
{
	Value state = player.state("versus"), seed = btResult["randSeed"], open;
	// Asked first, because a booked fight is no longer among those that have begun.
	if (const Value &last = state["last"]; last && last["randSeed"] == seed)
		return last["answer"].clone(); // reported before, by a game that was closed too soon
	Value all = begunBy(player);
	for (auto [place, fight] : all.entries())
		if (fight["randSeed"] == seed)
			open = fight;
	if (!open)
		return Answer::refused("WRONG_PARAMETER");
	// A report that fails the check leaves the fight open.
	Value result = checkedReport(player, open, btResult);
	if (!result)
		return Answer::refused("BATTLE_UNSOUND");
	return endAs(player, open, result, result["resultTag"] == int(BattleResultEnum::WIN));
}

} // namespace server
