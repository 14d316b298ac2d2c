#pragma once

#include "server/Player.h"

namespace server {

// A troop of the royal guard. A child of the player's leads it, or a recruited captain.
struct Troop {
	int64_t uniqueID = 0;
	int troopsID = 0, level = 1;
	int64_t levelExp = 0; // since this level began
	std::optional<std::string> sirName;
	std::optional<int> imageID;
	bool isRecruit = false;
	FIELDS(uniqueID, troopsID, level, levelExp, sirName, imageID, isRecruit)
};

void addTroop(Player &player, Troop troop); // gets an id of its own; also beyond the guard's places
int64_t guardPower(Player &player);         // of the best of each camp
bool canAnnex(Player &player);              // a troop has room for another one of its camp that is in no party

} // namespace server
