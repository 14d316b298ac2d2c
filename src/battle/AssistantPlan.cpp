/*
 * Turns settings into orders of preference and ranks moves and targets by them. of() reads the
 * lists; rankOf() and targetOf() go through typeOrder and append numbers for each criterion, so
 * that earlier ones outweigh later ones when ranks are compared from the front, the smaller being
 * better. Chance comes from diceOf(), which answers the same for a thing while the battle's round
 * and its count of random numbers stand still.
 */
#include "battle/AssistantPlan.h"

using engine::Value;

namespace battle {

namespace {

std::vector<int> listOf(const Value &field) // one number stands for a list of it
{
	std::vector<int> list;
	if (field.isNumber())
		list.push_back(field.toInt());
	for (const Value &item : field.items())
		list.push_back(item.toInt());
	return list;
}

// Smaller is better: with {3, 1}, 1 gives 1 and an unnamed 5 gives 2, the size of the list.
int64_t placeOf(int choice, const std::vector<int> &choices) // whoever isn't named comes last
{
	return std::find(choices.begin(), choices.end(), choice) - choices.begin();
}

// A number that is the same for the same thing at the same moment of a battle, and draws none of its random numbers.
int64_t diceOf(const Battle &battle, int thing)
{
	uint64_t mixed = (uint64_t(battle.randomTimes()) << 20 | uint64_t(battle.round()) << 10) + uint64_t(thing);
	mixed = (mixed ^ mixed >> 30) * 0xbf58476d1ce4e5b9ull;
	mixed = (mixed ^ mixed >> 27) * 0x94d049bb133111ebull;
	// The shift leaves 31 bits, so the result is never negative and 1 + dice can't overflow.
	return int64_t(mixed >> 33);
}

// With arraySp {4, 2}, no second gem gives 0, a longest match of 4 gives 1 and one of 5, which
// isn't named, gives 2. Two gems that aren't special come even after that, with 3.
int64_t specialRank(const GemBoard &board, const Gem &from, const Gem *to, const std::vector<int> &arraySp)
{
	if (!to)
		return placeOf(4, arraySp);
	if (!from.isSpecial() && !to->isSpecial())
		return int64_t(arraySp.size()) + 1;
	int longest = 0;
	for (auto [length, faction] : board.getMatches())
		longest = std::max(longest, length);
	return placeOf(longest >= 5 ? 1 : longest == 4 ? 2 : 3, arraySp);
}

// How far the nearest enemy stands that a burst gem reaches, or the farthest.
int64_t distanceRank(const GemBoard &board, const Battle &battle, bool isFarFirst)
{
	constexpr int64_t nobody = 1000;
	// For each gem the reached enemy with the least y counts. If those stand at 3 and 7, near
	// first gives 3 and far first -7; with nobody reached it stays 1000.
	int64_t best = nobody;
	for (const Gem &gem : board.getBoomArray()) {
		const Unit *reached = nullptr;
		for (const Unit &enemy : battle.enemies())
			if (enemy.reachable() && enemy.covers(gem.col) && (!reached || enemy.y < reached->y))
				reached = &enemy;
		if (reached)
			best = std::min<int64_t>(best, isFarFirst ? -reached->y : reached->y);
	}
	return best;
}

} // namespace

AssistantPlan AssistantPlan::of(const Value &gems, const Value &heroes)
{
	AssistantPlan plan;
	plan.gems = {.typeOrder = listOf(gems["typeOrder"]),
				 .arraySp = listOf(gems["arraySp"]),
				 .arrayPos = listOf(gems["arrayPos"]),
				 .arrayFaction = listOf(gems["arrayFaction"]),
				 .arrayDirection = listOf(gems["arrayDirection"])};
	constexpr int atOnce = 101;
	for (const Value &hero : heroes.items()) {
		const Value &logic = hero["AILogic"];
		Hero made{.typeOrder = listOf(logic["typeOrder"]),
				  .targetAttr = listOf(logic["targetAttr"]),
				  .arrayPos = listOf(logic["arrayPos"]),
				  .arrayFaction = listOf(logic["arrayFaction"])};
		// A healCheck that is there but 0 sets atOnce, whatever healTrigger says; a missing one
		// keeps the default.
		if (logic["healCheck"])
			made.healBelow = logic["healCheck"].toInt() ? logic["healTrigger"].toInt() : atOnce;
		if (logic["buffCheck"].toInt())
			made.buffsEnough = std::max(1, logic["buffTrigger"].toInt());
		plan.heroes.push_back(std::move(made));
	}
	return plan;
}

std::vector<int64_t> AssistantPlan::rankOf(const GemBoard &board, const Gem &from, const Gem *to, const Battle &battle) const
{
	const int64_t dice = diceOf(battle, from.row * 100 + from.col * 10 + (to ? 1 + (to->row > from.row) : 0));
	// Moves that go unseen rank behind the seen ones, by chance among themselves: if seen were 80,
	// a dice of 1234 would give 0, as 34 < 80, and 1290 would give 1291.
	std::vector<int64_t> rank{dice % 100 < seen ? 0 : 1 + dice};
	for (int dimension : gems.typeOrder)
		switch (dimension) {
		case Gems::specialGem: rank.push_back(specialRank(board, from, to, gems.arraySp)); break;
		case Gems::position:
			rank.push_back(distanceRank(board, battle, !gems.arrayPos.empty() && gems.arrayPos.front() == 2));
			break;
		case Gems::faction: {
			auto best = int64_t(gems.arrayFaction.size());
			for (const Gem &gem : board.getBoomArray())
				best = std::min(best, placeOf(gem.gemFactionType, gems.arrayFaction));
			rank.push_back(best);
			break;
		}
		case Gems::direction:
			for (int direction : gems.arrayDirection)
				rank.push_back(direction == 1 ? from.col : direction == 2 ? -from.row : direction == 3 ? from.row : -from.col);
			break;
		case Gems::random: rank.push_back(dice);
		}
	return rank;
}

const Unit *AssistantPlan::targetOf(const Unit &unit, const Battle &battle) const
{
	const Hero *plan = hero(unit);
	if (!plan || plan->typeOrder.empty())
		return nullptr;
	const Unit *best = nullptr;
	std::vector<int64_t> least;
	for (const Unit &enemy : battle.enemies()) {
		if (!enemy.reachable())
			continue;
		int64_t dice = diceOf(battle, enemy.uniqueID);
		auto among = [&](int choice, const std::vector<int> &choices) { // "whoever" comes where it stands among them
			// With {2, 6, 3}, 2 gives 0, while 3 and whatever isn't named both give 1: what stands
			// after the 6 makes no difference.
			return std::min(placeOf(choice, choices), placeOf(6, choices));
		};
		std::vector<int64_t> rank;
		for (int dimension : plan->typeOrder)
			switch (dimension) {
			case Hero::attribute:
				for (int attribute : plan->targetAttr)
					rank.push_back(attribute == 1   ? enemy.health()
								   : attribute == 2 ? -enemy.mana()
								   : attribute == 3 ? -enemy.attack()
								   : attribute == 4 ? enemy.defense()
													: dice);
				break;
			case Hero::position: rank.push_back(among(enemy.index, plan->arrayPos)); break;
			case Hero::faction: rank.push_back(among(enemy.faction(), plan->arrayFaction)); break;
			case Hero::random: rank.push_back(dice);
			}
		// Equal ranks keep the enemy that came first. If none is reachable, the result stays null.
		if (!best || rank < least) {
			best = &enemy;
			least = std::move(rank);
		}
	}
	return best;
}

} // namespace battle
