/*
 * Keeps a battle's operations and step texts in memory and, if the setting is on when the object
 * is made, in two files named after the start time. The constructor alone decides about the files:
 * empty paths mean off, and the record methods test those, not the setting.
 */
#include "app/game/battleView/BattleLogs.h"

#include "app/common/helpers/settings.h"
#include "app/common/util/serialize.h"
#include "battle/BattleEnums.h"
#include "engine/base/Log.h"
#include "engine/base/Zones.h"
#include "engine/files/FileUtils.h"

namespace game {

// Names end in the battle's time, so by name the oldest comes first.
static void dropOldest(const std::string &kind)
{
	constexpr size_t kept = 7; // with the one that is about to be written
	std::vector<std::string> logs;
	for (auto &entry : files().list("logs"))
		if (entry.name.starts_with(kind))
			logs.push_back(entry.name);
	// One file goes per call: with 7 there, 6 stay and the new one makes 7 again; with 6 none
	// goes.
	if (logs.size() >= kept)
		files().remove("logs/" + logs.front());
}

BattleLogs::BattleLogs(int64_t startTime, int64_t randSeed, int waveIndex)
{
	if (!ZadaDConfigGet(setting))
		return;
	for (const char *kind : {"BattlePlayerActionLog_", "BattleOpLog_"})
		dropOldest(kind);
	std::string time = std::to_string(startTime) + ".log";
	actionLogFile_ = "logs/BattlePlayerActionLog_" + time;
	opLogFile_ = "logs/BattleOpLog_" + time;
	files().write(actionLogFile_, "");
	files().write(opLogFile_, util::serialize(Value::table({{"randSeed", randSeed}, {"waveIndex", waveIndex}})) + "\n");
}

void BattleLogs::tell(const std::function<std::string()> &line)
{
	if (ZadaDConfigGet(setting))
		log(line());
}

void BattleLogs::recordOp(const Value &opData)
{
	Zone zone("BattlePlayer:recordOp");
	if (!opData)
		return;
	// A clone, so that opTypeStr doesn't get into the record that the caller still has to send.
	Value copy = opData.clone();
	if (const Value opType = copy["opType"])
		copy.set("opTypeStr", battle::OpType::name(opType.toInt()));
	// Remembered before the check below, so opLogs is filled even without a file.
	opLogs.push_back(copy);
	if (opLogFile_.empty())
		return;
	Zone writing("BattlePlayer:recordOp:WriteOpLog");
	files().append(opLogFile_, util::serialize(copy) + "\n");
}

void BattleLogs::recordAction(const std::string &actionLog)
{
	if (actionLogFile_.empty() || actionLog.empty())
		return;
	Zone zone("BattlePlayer:PlayAction:WriteActionLog");
	actionLogs.push_back(actionLog);
	files().append(actionLogFile_, actionLog);
}

} // namespace game
