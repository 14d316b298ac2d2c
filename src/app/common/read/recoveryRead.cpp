#include "app/common/read/recoveryRead.h"

#include "app/common/ConfigManager.h"

namespace game::recoveryRead {

engine::Value getIntroduceCfg(int introduceID)
{
	return gConfig->getClientTable("recovery_introduce")[engine::Value(introduceID)];
}

} // namespace game::recoveryRead
