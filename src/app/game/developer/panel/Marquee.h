#pragma once

#include <string>

namespace game::developer::marquee {

// A line of news that passes by at the upper edge, over all screens, one message after another. Only developers send any.
void addMessage(const std::string &text);
void show(bool isShown);
void clear(); // what passes and what waits

} // namespace game::developer::marquee
