#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Asks for another player's profile. It comes as MESSAGE_PLAYER_MESSAGE_INFO {playeInfo, strongLineup}, whoever has asked.
class PlayerOtherCtrl : public CtrlBase {
public:
	void requestPlayeInfo(int64_t uid);
};

} // namespace game
