/*
 * Reads the themed months, their boards and the stages in which parts of an event work. Quests are
 * chained forward only, by nextID, so the one before has to be searched for; the other getters go
 * straight to a row by its id.
 */
#include "app/common/read/activityMonthlyRead.h"

#include "app/common/ConfigManager.h"

namespace game {

Value activityMonthlyRead::getMonth(int taskType)
{
	return gConfig->getServerConfig("activity_monthly", taskType, true);
}

int activityMonthlyRead::getMonthPreQuestID(int questID)
{
	// Walks the table until a row points to this quest: if row 101 has nextID 102, asking for 102
	// gives 101. The cost grows with the table, so avoid it in a loop over quests.
	for (auto [id, row] : gConfig->getServerTable("activity_month_quest").entries())
		if (row["nextID"] == questID)
			return id.toInt();
	return 0;
}

Value activityMonthlyRead::getMonthTaskInfo(int questID)
{
	return gConfig->getServerConfig("activity_month_quest", questID, true);
}
int activityMonthlyRead::getMonthTaskBoxType(int taskType)
{
	return getMonth(taskType)["boxType"].toInt();
}
Value activityMonthlyRead::getKeyNum(int taskType)
{
	return getMonth(taskType)["keyNum"];
}
Value activityBoardRead::getKeyNum(int boardID)
{
	return gConfig->getServerConfig("activity_board", boardID, true)["keyNum"];
}
Value activityBoardRead::getPrice(int boardID)
{
	// The price is a list of things, of which only the first counts.
	return gConfig->getServerConfig("activity_board", boardID, true)["price"].at(1);
}
Value activityBoardRead::getFinalReward(int boardID)
{
	return gConfig->getServerConfig("activity_board", boardID, true)["finalReward"];
}

bool activityTemplateRead::isLogicEnd(int activityType, int stage, int logicType)
{
	Value last = gConfig->getServerConfig("activity_template", activityType, true)["logicStage"].at(logicType);
	// The entry is the last stage in which the logic still works: with 3, stage 3 isn't the end
	// yet, stage 4 is. Without an entry it never ends.
	return last && stage > last.toInt();
}

} // namespace game
