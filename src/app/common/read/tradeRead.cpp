#include "app/common/read/tradeRead.h"

#include "app/common/ConfigManager.h"

namespace game::tradeRead {

Value getGiftCfg(int64_t giftID)
{
	return gConfig->getServerConfig("gift_config_new", giftID, true);
}

} // namespace game::tradeRead
