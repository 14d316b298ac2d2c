#pragma once

#include "server/World.h"

namespace server {

struct TeamHero : Hero {
	int posID = 0; // 1 to 5
	FIELDS_AND(Hero, posID)
};
struct TeamTroop {
	int posID = 0, troopsID = 0, level = 0;
	FIELDS(posID, troopsID, level)
};

// With whom a lord fights, whether he is at home or not: the protocol's Team.
struct Team {
	std::vector<TeamHero> heroInfos;
	std::vector<TeamTroop> troopInfos;
	FIELDS(heroInfos, troopInfos)
	int64_t combat() const;
};

// A person's party, as it stands now, with its guards; of a generated lord his strongest five. Kinds of party: 2 the own ones
// for attacks, 3 the defence, 4 tournament, 5 group, 6 titans.
Team teamOf(World &world, int64_t uid, int partyType = 2, int index = 1);
Value partyOf(Player &player, int partyType, int index); // as its player has set it up; nothing: there is none
Team strongestTeam(const Lord &lord);                    // his five strongest

} // namespace server
