/*
 * Reads how the dot of a hint type is shown; without a showType of its own it is RED.
 */
#include "app/common/read/tipsConfigRead.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/HintDef.h"

namespace game::tipsConfigRead {

const Value &getCfgs()
{
	return gConfig->getClientTable("tips_config");
}
int getShowType(int hintType)
{
	return getCfgs()[Value(hintType)]["showType"].toInt(gHintShowType::RED);
}

} // namespace game::tipsConfigRead
