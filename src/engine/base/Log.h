#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

using LogSink = std::function<void(std::string_view line)>;

void log(std::string_view line);                                  // one line for people, to the console
void reportOnce(std::string_view subject, std::string_view line); // logs only the first line about each subject
LogSink setLogSink(LogSink sink);                                 // returns the former sink; an empty one stands for the console

} // namespace engine
