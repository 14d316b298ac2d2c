/*
 * Asks for the alliance record on entering the game and whenever getInfo() is called; the answer
 * replaces the old record whole.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/AllianceCtrl.h"

namespace game {

const Controller<AllianceCtrl> entry{"AllianceCtrl", Stage::EARLY};

void AllianceCtrl::getInfo()
{
	request("allianceGetInfo", Value::table(), [this](const Value &content) {
		info_ = content["allianceInfo"];
		send("MESSAGE_ALLIANCE_GETINFO");
	});
}

} // namespace game
