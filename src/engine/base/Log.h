#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

using LogSink = std::function<void(std::string_view line)>;

void log(std::string_view line); // news for developers, to the console
// What is wrong outside the program, as a full disk or a missing sound device. Faults of its own go through reportFault().
void reportTrouble(std::string_view line);
void reportOnce(std::string_view subject, std::string_view line); // a fault, and only the first line about each subject
void hideNews();                  // from now on the console shows only what is wrong, as a player wants it
LogSink setLogSink(LogSink sink); // returns the former sink; an empty one stands for the console

} // namespace engine
