#pragma once

#include "app/common/Cost.h"
#include "engine/widget/Button.h"

namespace game {

// Says on a "priceButton" of the layout what a press costs: below its word, and in red while the player can't pay. Without a
// cost the word stands alone. Called again when the player's things have changed.
//
//	btnBuy : priceButton center,bottom+24 text=@870013     # yellow; style=green where it costs no crystals
//
//	showPrice(*btnBuy, {.type = ..., .id = ..., .count = 50});
void showPrice(Button &button, const Cost &cost);
// The same for points and strengths that only their event counts.
void showPrice(Button &button, const std::string &icon, int64_t count, bool canPay);

inline constexpr Color unaffordable{255, 176, 160}; // a price that the player can't pay, on a dark ground
inline constexpr Color paperPrice{90, 56, 30}, paperUnaffordable{206, 58, 44}; // the same on parchment

} // namespace game
