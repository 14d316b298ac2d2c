#pragma once

#include "battle/Battle.h"

namespace battle {

// How the assistant plays where people have said so, after rows of ai_eliminate and ai_hero. It weighs the things of typeOrder
// one after the other, and what is still equal then by worth, as it always does: an empty plan changes nothing.
struct AssistantPlan {
	int seen = 100; // percent of all moves; the best of these is made, or any one if he sees none

	struct Gems {
		enum Dimension { specialGem = 1, position, faction, direction, random };
		std::vector<int> typeOrder;
		std::vector<int> arraySp;        // of special gems: swapped into a match of five, of four, of three, or tapped
		std::vector<int> arrayPos;       // the first one counts: 1 the nearest enemy, 2 the farthest
		std::vector<int> arrayFaction;   // elements, the best first
		std::vector<int> arrayDirection; // 1 from the left, 2 from above, 3 from below, 4 from the right
	} gems;

	struct Hero {
		enum Dimension { attribute = 1, position, faction, random };
		std::vector<int> typeOrder;
		std::vector<int> targetAttr;             // 1 least health, 2 most mana, 3 highest attack, 4 lowest defence, 5 whoever
		std::vector<int> arrayPos, arrayFaction; // places, elements; 6: whoever
		int healBelow = 75;                      // percent of somebody's health; above 100: at once
		int buffsEnough = 0;                     // so many kinds of buffs on everybody, and it waits; 0: it never does
	};
	std::vector<Hero> heroes; // in the team's order; for missing ones nothing is planned

	// Plays like people, who make the move that comes to mind. Stages are fitted to them.
	static AssistantPlan ofPerson()
	{
		AssistantPlan plan;
		plan.seen = 20;
		return plan;
	}
	// gems: a row of ai_eliminate. heroes: a list of {AILogic}, which holds what a row of ai_hero has for such a hero.
	static AssistantPlan of(const engine::Value &gems, const engine::Value &heroes);

	const Hero *hero(const Unit &unit) const
	{
		return size_t(unit.uniqueID) <= heroes.size() ? &heroes[size_t(unit.uniqueID) - 1] : nullptr;
	}
	// Of a move that the board has just accepted: the smaller, the better, the first number before the second.
	std::vector<int64_t> rankOf(const GemBoard &board, const Gem &from, const Gem *to, const Battle &battle) const;
	const Unit *targetOf(const Unit &hero, const Battle &battle) const; // null: whom the rules choose
};

} // namespace battle
