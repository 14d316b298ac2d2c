/*
 * Compares the optional itself with two types; an empty one equals neither.
 */
#include "app/constdef/ActivityMonthlyDef.h"

#include "server/ActivityEnum.h"

namespace game {

bool gIsTopicMonthActivity(std::optional<int> activityType)
{
	return activityType == ActivityTypeEnum::TOPIC_MONTH || activityType == ActivityTypeEnum::TOPIC_MONTH_BOARD;
}

} // namespace game
