/*
 * Fetches one row of recovery_introduce by its id from the client's tables.
 */
#include "app/common/read/recoveryRead.h"

#include "app/common/ConfigManager.h"

namespace game::recoveryRead {

Value getIntroduceCfg(int introduceID)
{
	return gConfig->getClientTable("recovery_introduce")[Value(introduceID)];
}

} // namespace game::recoveryRead
