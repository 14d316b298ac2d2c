#include "app/common/read/activityMonthlyRead.h"

#include "app/common/ConfigManager.h"

namespace game {

int activityMonthlyRead::getMonthPreQuestID(int questID)
{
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
	return gConfig->getServerConfig("activity_monthly", taskType, true)["boxType"].toInt();
}
Value activityMonthlyRead::getKeyNum(int taskType)
{
	return gConfig->getServerConfig("activity_monthly", taskType, true)["keyNum"];
}
Value activityBoardRead::getKeyNum(int boardID)
{
	return gConfig->getServerConfig("activity_board", boardID, true)["keyNum"];
}

bool activityTemplateRead::isLogicEnd(int activityType, int stage, int logicType)
{
	Value last = gConfig->getServerConfig("activity_template", activityType, true)["logicStage"].at(logicType);
	return last && stage > last.toInt();
}

} // namespace game
