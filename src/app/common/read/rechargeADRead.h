#pragma once

#include "app/common/ConfigManager.h"

namespace game {

constexpr double RECHARGE_AD_HEIGHT = 120;

// Screens that leave room at their top for a bar that advertises the shop: rows of recharge_ad.
namespace rechargeADRead {

struct Advert {
	bool ADType = false; // the bar is shown
	int menuID = 0;
};

inline Advert isADOpen(const std::string &futureName)
{
	const Value &row = gConfig->getClientTable("recharge_ad")[futureName];
	return {bool(row), row["menuID"].toInt()};
}

} // namespace rechargeADRead

} // namespace game
