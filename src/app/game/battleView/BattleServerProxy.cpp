/*
 * In local server mode, hands an operation to the rules after the battle player, if one is set,
 * has recorded it.
 */
#include "app/game/battleView/BattleServerProxy.h"

#include "app/game/battleView/BattlePlayer.h"
#include "engine/base/Zones.h"

namespace game {

void BattleServerProxy::send(Value opData)
{
	// Operations without a type and the enemy's skills end here, neither recorded nor sent.
	if (!opData["opType"] || mode_ != BattleDef::ServerMode::LOCAL_SERVER ||
		opData["opType"] == int(BattleDef::OpType::ENEMY_USE_SKILLS))
		return;
	Zone zone("BattleServerProxy:ServerOp");
	if (battlePlayer_) {
		Zone recording("BattleServerProxy:RecordOp");
		battlePlayer_->recordOp(opData);
	}
	opData.set("gameID", gameID_);
	opData.set("msgType", int(battle::BattleMsgType::BATTLE_OP));
	BattleC2SMsg(opData);
}

} // namespace game
