#pragma once

#include "app/game/battleView/BattleDef.h"

#include <functional>

namespace game {

class BattlePlayer;

// The one door through which operations reach the battle rules. Their answers come as action trees to the BattlePlayer,
// a frame later or more; nobody waits for them here.
class BattleServerProxy {
public:
	void setMode(int serverMode) { mode_ = serverMode; }
	void setGameID(const Value &id) { gameID_ = id; }
	void setBattlePlayer(BattlePlayer *player) { battlePlayer_ = player; } // who remembers operations

	// {opType, opParam}; the record gets the fields that the rules need. Only LOCAL_SERVER sends.
	void send(Value opData);

	std::function<void(const Value &message)> BattleC2SMsg; // hands a message to the rules, wherever they run

private:
	int mode_ = 0;
	Value gameID_;
	BattlePlayer *battlePlayer_ = nullptr;
};

} // namespace game
