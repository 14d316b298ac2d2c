#pragma once

#include "server/versus.h"

namespace server {

Value rivalInfo(World &world, const Lord &lord); // the protocol's Rival
Value warSide(int64_t uid, const Value &team);   // the protocol's WarSide
int ladderRank(World &world, int64_t trophyNum); // a row of competition_rank

// Given at once; told in the box that opens with the ladder or the hub.
void giveSeasonReward(Player &player, const std::vector<Item> &reward);

} // namespace server
