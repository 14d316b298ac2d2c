/*
 * Reads the hidesGlobal flag of a screen from panel_click_effect, whose rows are keyed by class
 * name.
 */
#include "app/common/read/panelClickEffectRead.h"

#include "app/common/ConfigManager.h"

namespace game::panelClickEffectRead {

bool getIsHideGlobalClick(std::string_view className)
{
	return bool(gConfig->getClientTable("panel_click_effect")[className]["hidesGlobal"]);
}

} // namespace game::panelClickEffectRead
