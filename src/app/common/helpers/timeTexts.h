#pragma once

#include <string>

namespace game {

std::string
ZadaDGetRemainTimeString(double seconds); // a countdown's text: minutes and seconds, hours and minutes, or days and hours

} // namespace game
