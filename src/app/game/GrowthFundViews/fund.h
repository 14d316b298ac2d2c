#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/widget/ScrollView.h"

// What the growth funds' screens show alike.
namespace game::growthFund {

using engine::Value;

Value classRow(int mainId); // of growth_fund_class

// What the fund costs stands on btnBuy; nodeOldPrice has a line through what it cost before, if it is cheaper now.
void showPrice(const View &view, int mainId);

// A goal's paid reward in a row of cells. One that is a choice of two dresses shows both when it is tapped.
struct PaidReward {
	Ref<Node> parent;
	Value things;                 // [[type, id, count]...]
	std::vector<int64_t> lookIDs; // of the choice; else empty
	double scale = 1;
	Ref<ScrollView> scroll = {};
};
void showPaidReward(const PaidReward &reward);

} // namespace game::growthFund
