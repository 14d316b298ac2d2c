#pragma once

#include "app/game/commonView/items/CommonItemBase.h"
#include "engine/base/Value.h"
#include "engine/node/View.h"

// What the growth funds' screens show alike.
namespace game::growthFund {

using engine::Value;

Value classRow(int mainId); // of growth_fund_class

void showArt(const View &view, int mainId); // who stands for the fund, and its sign: the layout "fundArt"

// What the fund costs stands on btnBuy; nodeOldPrice has a line through what it cost before, if it is cheaper now.
void showPrice(const View &view, int mainId);

// A reward that is a choice of two dresses has a mirror in its corner, and shows both when it is tapped. Other ones (no looks)
// are as always.
void showChoice(CommonItemBase &cell, const std::vector<int64_t> &lookIDs);

} // namespace game::growthFund
