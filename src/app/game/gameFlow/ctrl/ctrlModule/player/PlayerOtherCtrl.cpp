#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerOtherCtrl.h"

namespace game {

const Controller<PlayerOtherCtrl> playerOtherCtrlEntry{"PlayerOtherCtrl", Stage::EARLY};

void PlayerOtherCtrl::requestPlayeInfo(int64_t uid)
{
	request("playeInfoGet", Value::table({{"uid", uid}}), [](const Value &content) {
		send("MESSAGE_PLAYER_MESSAGE_INFO", {{"playeInfo", content["playeInfo"]}, {"strongLineup", content["strongLineup"]}});
	});
}

} // namespace game
