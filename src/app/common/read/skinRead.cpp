#include "app/common/read/skinRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"

namespace game::skinRead {

Value getDecorate(int64_t decorationID)
{
	return gConfig->getServerTable("decorate")[Value(decorationID)];
}

Value getSkinCfg(int skinType, int64_t lookID)
{
	for (auto [id, row] : gConfig->getServerTable("decorate").entries())
		if (row["type"] == skinType && row["lookID"] == lookID)
			return row;
	return {};
}

int getSkinTypeForDecorateID(int64_t decorationID)
{
	return getDecorate(decorationID)["type"].toInt();
}

Value getItemShowTimeDesc(int64_t decorationID)
{
	Value days = getDecorate(decorationID)["limitTime"];
	return days ? i18nt("thing_days", {{"day", days}}) : Value();
}

} // namespace game::skinRead
