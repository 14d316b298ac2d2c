#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

namespace game::developer {

// The commands that the console offers. One without a cmd shows the time.
struct QuickCommand {
	const char *title, *cmd;
};
const std::vector<QuickCommand> &quickCommands();

// Sends what was typed. Some commands become several requests, or are completed before.
void sendCommand(const std::string &cmd, Value args);

} // namespace game::developer
