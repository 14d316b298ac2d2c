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

// A person's party of that kind, as it stands now; of a generated lord his strongest five.
Team teamOf(World &world, int64_t uid, int partyType = 1, int index = 1);

} // namespace server
