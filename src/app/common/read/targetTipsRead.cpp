/*
 * Tries the task's own key first, "3_17" for task 17 of type 3, then the key 3 alone.
 */
#include "app/common/read/targetTipsRead.h"

#include "app/common/ConfigManager.h"

namespace game::targetTipsRead {

Value getConfig(int taskType, int64_t taskID)
{
	const Value &table = gConfig->getClientTable("target_tips");
	Value row = table[Value(std::to_string(taskType) + "_" + std::to_string(taskID))];
	return row ? row : table[Value(taskType)];
}

} // namespace game::targetTipsRead
