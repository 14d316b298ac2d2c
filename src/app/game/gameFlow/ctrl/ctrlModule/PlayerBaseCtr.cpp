/*
 * Keeps the player's record as the server pushes it. playerBaseSync replaces it whole and
 * playerLevelSync only two fields; both send the same message.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/PlayerBaseCtr.h"

namespace game {

const Controller<PlayerBaseCtr> entry{"PlayerBaseCtr", Stage::EARLY};

std::string PlayerBaseCtr::getPlayerID() const
{
	return baseInfo["uid"].toText();
}

void PlayerBaseCtr::onMessageRegister()
{
	push("playerBaseSync", [this](const Value &content) {
		baseInfo = content;
		send("MESSAGE_PLAYER_INFO_SYNC");
	});
	push("playerLevelSync", [this](const Value &content) {
		// Name, VIP level and the rest stay as they were.
		baseInfo.set("level", content["level"]);
		baseInfo.set("exp", content["exp"]);
		send("MESSAGE_PLAYER_INFO_SYNC");
	});
}

void PlayerBaseCtr::resetData(bool)
{
	baseInfo = {};
}

} // namespace game
