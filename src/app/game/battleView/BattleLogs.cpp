#include "app/game/battleView/BattleLogs.h"

#include "app/common/helpers/settings.h"
#include "app/common/util/serialize.h"
#include "battle/BattleEnums.h"
#include "engine/files/FileUtils.h"

namespace game {

BattleLogs::BattleLogs(int64_t startTime, int64_t randSeed, int waveIndex)
{
	if (!ZadaDConfigGet(setting))
		return;
	std::string time = std::to_string(startTime) + ".log";
	actionLogFile_ = "logs/BattlePlayerActionLog_" + time;
	opLogFile_ = "logs/BattleOpLog_" + time;
	files().write(actionLogFile_, "");
	files().write(opLogFile_, util::serialize(Value::table({{"randSeed", randSeed}, {"waveIndex", waveIndex}})) + "\n");
}

void BattleLogs::recordOp(const Value &opData)
{
	if (!opData)
		return;
	Value copy = opData.clone();
	if (const Value opType = copy["opType"])
		copy.set("opTypeStr", battle::OpType::name(opType.toInt()));
	opLogs.push_back(copy);
	if (!opLogFile_.empty())
		files().append(opLogFile_, util::serialize(copy) + "\n");
}

void BattleLogs::recordAction(const std::string &actionLog)
{
	if (actionLogFile_.empty() || actionLog.empty())
		return;
	actionLogs.push_back(actionLog);
	files().append(actionLogFile_, actionLog);
}

} // namespace game
