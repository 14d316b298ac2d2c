#include "app/game/TinyGame/endJump.h"

#include "app/constdef/JumpDef.h"
#include "app/constdef/LoginDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/files/localSettingRead.h"

namespace game {

void jumpAfterTinyGame(const Value &jumpID, const Value &jumpParam)
{
	if (hasCtrl<SystemJumpCtrl>()) {
		ctrl<SystemJumpCtrl>().JumpTo(jumpID.toInt(JumpDef::JumpID::CASTLE), jumpParam);
		return;
	}
	localSettings().setItem("latest_logout_reason-integer", int(LoginDef::LogoutReason::TinyGemMatch));
	gGameFlowContext->doReConnect(true);
}

} // namespace game
