/*
 * Announces the beginning of the game by a message without data, to whoever listens.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/gameMessageManager.h"

namespace game {

namespace {

struct BattleActionGameBegin : BattleAction {
	void play() override { send("MESSAGE_BATTLE_BA_GAME_BEGIN"); }
};

const BattleActionClass<BattleActionGameBegin> battleActionGameBeginEntry{"BattleActionGameBegin"};

} // namespace

} // namespace game
