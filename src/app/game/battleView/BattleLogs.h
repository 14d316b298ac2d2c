#pragma once

#include "engine/base/Value.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

// What a developer keeps of a battle: every operation that was sent and every step that the rules told in words.
//
// Operations are always remembered. The two files below "logs" and the steps' texts are only for those who have
// switched them on when the battle starts. A file that can't be written harms no battle.
class BattleLogs {
public:
	static constexpr const char *setting = "Game:CommonGameOption:localBattleServerLog-bool";

	BattleLogs(int64_t startTime, int64_t randSeed, int waveIndex); // when: in seconds since 1970

	// On the console, how steps are shown; for the same people. Nobody else's game makes up the line.
	static void tell(const std::function<std::string()> &line);
	void recordOp(const Value &opData); // {opType, opParam}, before the sender adds its own fields
	void recordAction(const std::string &actionLog);

	std::vector<Value> opLogs; // with opTypeStr
	std::vector<std::string> actionLogs;

private:
	std::string opLogFile_, actionLogFile_; // "" while they are off
};

} // namespace game
