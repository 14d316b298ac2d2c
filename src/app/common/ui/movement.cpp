/*
 * Keeps the choice of calm pictures as a number in the settings; a change is stored before the
 * message goes out, so whoever hears it already reads the new value.
 */
#include "app/common/ui/movement.h"

#include "app/common/gameMessageManager.h"
#include "app/common/helpers/settings.h"
#include "app/constdef/GuideDef.h"

namespace game {

using GuideDef::BriefModelType;

constexpr const char *movementSetting = "Game:Plot:BriefModel-integer";

bool isMovementCalm()
{
	return ZadaDConfigGet(movementSetting) == int(BriefModelType::Brief);
}

void setMovementCalm(bool calm)
{
	ZadaDConfigSet(movementSetting, int(calm ? BriefModelType::Brief : BriefModelType::Normal));
	send("MESSAGE_GUIDE_BRIEF_MODLE", {{"isCalm", calm}});
}

} // namespace game
