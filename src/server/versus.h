#pragma once

#include "engine/base/Claim.h"
#include "server/Player.h"
#include "server/team.h"

namespace battle {
class NRand;
}

namespace server {

// Fights against another lord's stored team: what the ladder, revenge and the group season have in common.

int64_t powerOf(const Team &team); // the number that screens show for a team
// The same heroes, with so much training that the team has about that power. Who is far weaker brings fewer of them.
Team trainedTo(Team team, int64_t power);
// Which of them are a match for somebody who has that power, with the heroes that they have everywhere: in the same order. If
// nobody is, those who come nearest.
std::vector<const Lord *> matchesFor(std::vector<const Lord *> lords, int64_t power);
// A generated lord's team, as strong as somebody can bear who has that power. What is near it already comes as it is.
Team teamAgainst(const Lord &lord, int64_t power, battle::NRand &random);
// Fought out by itself. rules: what a player's own fights of that kind have {fieldIDs, elimWeightID, roundLimit}.
bool beats(const Team &attacker, const Team &defender, const Value &rules, int64_t seed);

// A fight that a player has begun. One that broke off, because the link or the game did, is begun again for nothing, whatever
// else he has fought meanwhile: each kind keeps its own, and within it each stronghold and each report that is avenged.
//
// versus {battleType, uid the opponent's, defender Team, fieldIDs, elimWeightID, roundLimit, and what the feature wants to know
// at its end}; the answer is {begin}, as the protocol's VersusBegin.
Answer beginVersus(Player &player, const Team &attacker, const std::vector<Item> &cost, Value versus);
// The one that has begun, or nothing. which: a stronghold's stage, or the report that is avenged.
Value openVersus(Player &player, int battleType, int64_t which = 0);

// What the end of a kind of these fights brings, entered by its feature:
//
//	const VersusKind ladder{BattleTypeEnum::COMPETITION, book};
//
// It is asked once a fight, with versus {..., attacker Team} and the report, and gives the answer. The report of a fight that was
// never fought to its end is empty.
struct VersusKind {
	using Book = std::function<Value(Player &player, const Value &versus, const Value &btResult, bool isWin)>;
	VersusKind(int battleType, Book book, engine::Place place = engine::Place::current());
};
Answer endVersus(Player &player, const Value &btResult); // the client repeats its report until it is answered
// Who begins another fight in the place of one that broke off, or looks for another opponent there, has lost it.
void loseVersus(Player &player, int battleType, int64_t which = 0);
void loseAllVersus(Player &player, int battleType); // their season ends

} // namespace server
