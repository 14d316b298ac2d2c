#pragma once

#include "battle/DuelPower.h"
#include "server/Player.h"

namespace server {

// The rival whom the members of an alliance fight together, for their duels (duel.cpp). Each alliance has its own, and his power
// is what all of its members have left of him.
bool isAllianceRival(World &world, int duelID);
battle::DuelPower allianceRivalPower(Player &player, int duelID); // nothing left: he can't be fought now, or not by this player
int64_t allianceDuelBonus(Player &player, int duelID);            // what inspired members add, in ten-thousandths
void hitAllianceRival(Player &player, int duelID, int64_t damage);
void keepDuelChests(Player &player); // those that he hasn't opened: he is about to leave his alliance

void tellDuels(Player &player); // how all his duels stand now

} // namespace server
