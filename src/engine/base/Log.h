#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

using LogSink = std::function<void(std::string_view line)>;

void log(std::string_view line);                                  // one line for people, to the console
void reportOnce(std::string_view subject, std::string_view line); // the first time for a subject; "missing picture x"
LogSink setLogSink(LogSink sink);                                 // gives the former one back; none: the console again

} // namespace engine
