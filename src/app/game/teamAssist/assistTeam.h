#pragma once

#include "app/common/Hero.h"
#include "engine/base/Value.h"

// Teams that somebody suggests, without nodes. Cards of the chat are written by other players' clients: what comes out of
// here holds only what this game knows.
namespace game::assist {

// A card that asks for a team. Without what it needs there is none.
struct Request {
	int64_t playerID = 0;
	int teamType = 1, star = 5, conversationType = 0;
	std::vector<int> faction;
	std::string assistID, player_name, targetId;
};
std::optional<Request> readRequest(const Value &content);

// A party of known heroes, kinds of troops and battle items, each thing and each place once. Lists and tables by place are both
// understood.
Value readTeam(const Value &party);
Value teamOfCard(const Value &content); // its first one

HeroPtr heroAt(const Value &party, int place);  // null: nobody. With the level that the party tells
int64_t troopAt(const Value &party, int place); // 0: nobody
Value itemAt(const Value &party, int place);    // {itemID, count}, or nothing

// What the player has of it: his own strongest troops beside the suggested heroes, and items of his bag.
Value fitted(const Value &party);
bool hasAllHeroes(const Value &party);
Value withOwnHeroes(const Value &party); // those whom he hasn't got stay out

} // namespace game::assist
