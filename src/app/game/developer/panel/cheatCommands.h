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

std::string dateText(int64_t time, bool hasWeekday = true); // in UTC: 1970年1月1日0时0分0秒  周4, a week begins on Monday

} // namespace game::developer
