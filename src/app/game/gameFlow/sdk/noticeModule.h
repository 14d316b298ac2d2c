#pragma once

#include <cstdint>

// When a phone may disturb its player.
namespace game::NoticeModule {

// Seconds after which a reminder is shown that is due in so many: one that would come while he doesn't want to be disturbed comes
// at the end of that time. His choice lies in the settings "System:GameMessageView:NoDisturb-bool", "...NoDisturbStart-integer"
// and
// "...NoDisturbEnd-integer", moments of which the time of day counts.
double checkTime(double delay, int64_t now); // now: the device's clock

} // namespace game::NoticeModule
