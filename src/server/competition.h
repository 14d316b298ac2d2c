#pragma once

#include "server/versus.h"

namespace server {

Value rivalInfo(World &world, const Lord &lord); // the protocol's Rival
Value warSide(int64_t uid, const Value &team);   // the protocol's WarSide
int ladderRank(World &world, int64_t trophyNum); // a row of competition_rank
bool isLadderOpen(World &world, int64_t span);   // now and for so many seconds; it closes on Sunday evening

// Who stands against a player, as the server keeps it {uid, defender, trophyUp, trophyDown, grab}, and as the client is told.
Value makeMatch(Player &player, const Lord &other, const Team &team);
// open: the fight that has begun in that place.
Value tellMatch(Player &player, const Value &match, const Value &open);
// Begins a fight for trophies against such a match: it takes the ladder's spirit, and is fought on its fields. index: with which
// party.
Answer payFight(Player &player, const Value &versus, int index);
int moveTrophies(Player &player, const Value &match, bool isWin); // gives by how many
void tellLadder(Player &player);                                  // after they have moved

// Given at once; told in the box that opens with the ladder or the hub, until the client has shown it.
void giveSeasonReward(Player &player, const std::vector<Item> &reward);

} // namespace server
