#pragma once

#include "server/Player.h"

namespace server {

struct Minister {
	int heroID = 0;
	int64_t heroLv = 0; // knowledge
	int classLv = 0;    // post
	FIELDS(heroID, heroLv, classLv)
};

std::vector<Minister> ministers(Player &player);
int placeShare(Player &player, int dispatchType); // percent that the hero in this place adds; 0: nobody is there
int houseShare(Player &player, int systemID);     // percent that the heroes who look after that house add to what it brings
int placeOf(Player &player, int heroID);          // where he serves; 0: nowhere
// A hero has one place at a time, and a place one hero. Hero 0 calls home who is there. Gives the places that have changed.
Value sendHero(Player &player, int dispatchType, int heroID);
void addKnowledge(Player &player, int heroID, int64_t knowledge); // and tells the client
bool canAnybodyLearn(Player &player);                             // some hero doesn't know yet what the highest post asks for

} // namespace server
