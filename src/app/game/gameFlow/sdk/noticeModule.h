#pragma once

#include <cstdint>

// When a phone may disturb its player.
namespace game::NoticeModule {

// In how many seconds a reminder is shown that is due in `delay` seconds. One that is due in the player's quiet hours waits for
// their end. The settings have these hours: "System:GameMessageView:NoDisturb-bool" says whether there are any,
// "...NoDisturbStart-integer" and "...NoDisturbEnd-integer" when they begin and end. These two are full times in seconds since
// 1970, of which only the time of day counts.
double checkTime(double delay, int64_t now); // now: the device's clock

} // namespace game::NoticeModule
