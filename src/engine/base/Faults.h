#pragma once

#include "engine/base/Log.h"

namespace engine {

// A fault of the program or its data, as "two layouts of one name": told on the log, and to who listens for faults
// alone. What is met again and again goes through reportOnce() in Log.h, which ends here too. Every fault fails a test.
void reportFault(std::string_view line);
void setFaultSink(LogSink sink);

} // namespace engine
