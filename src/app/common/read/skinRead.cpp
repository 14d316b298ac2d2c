#include "app/common/read/skinRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"

namespace game::skinRead {

Value getDecorate(int64_t decorationID) { return gConfig->getServerTable("decorate")[Value(decorationID)]; }
int getSkinTypeForDecorateID(int64_t decorationID) { return getDecorate(decorationID)["type"].toInt(); }

Value getItemShowTimeDesc(int64_t decorationID)
{
	Value days = getDecorate(decorationID)["limitTime"];
	return days ? i18nt("thing_days", {{"day", days}}) : Value();
}

} // namespace game::skinRead
