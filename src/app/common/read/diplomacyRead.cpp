/*
 * Looks up a row of the table tribute by its ID.
 */
#include "app/common/read/diplomacyRead.h"

#include "app/common/ConfigManager.h"

namespace game::diplomacyRead {

Value getTrbuteCfg(int tributeID)
{
	return gConfig->getServerConfig("tribute", tributeID, true);
}

} // namespace game::diplomacyRead
