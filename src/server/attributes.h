#pragma once

#include "server/Player.h"

#include <map>

namespace server {

// What strengthens the kingdom (AttributeTypeEnum), by where it comes from: AttributeSourceEnum, or one that shows no buff. The
// client is told of the sums.
constexpr int subscriptionSource = 100, looksSource = 101, familySource = 102;
int64_t attributeOf(Player &player, int type);
void setAttributes(Player &player, int source, const std::map<int, int64_t> &attributes); // in place of those it gave before

// The same until a moment, and shown with the time that is left. index: which one it is of those that the source can give.
void giveBuff(Player &player, int source, int index, const std::map<int, int64_t> &attributes, int64_t end);

} // namespace server
