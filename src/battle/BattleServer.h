#pragma once

#include <optional>

#include "battle/Battle.h"
#include "battle/BattleTale.h"

namespace battle {

// The battle rules as the client's host sees them: messages in, action trees out, one root at a time.
//
// Messages are {msgType, ...}: BATTLE_OP {gameID, opType, opParam} and BATTLE_COMMON_COMMAND {cmdID, enable}.
// A battle starts with NEW_GAME, whose opParam is the battle's record (Battle.h), and START_GAME. After that:
//   SWAP_GEM {curGem, targetGem}, USE_GEM {curGem}: cells {row, col}; ends the player's round when accepted
//   USE_SKILL {caster, target?}, USE_ITEM {itemID, target {uniqueID, targetParam} or empty}
//   REBIRTH, OVER: after a REBIRTH_CHECK; FLEE and OVER end the battle at any time
//   GM_PROP_CHANGE {battleSide, index, attrKey, attrValue}
//   GM_BUFF_CHANGE {battleSide, index, changeType 1 add, 2 delete, 3 set life, buffID, life}
// Every operation is answered. A refused move by an ELIMINATE_ATTACK without boomList, anything else that is
// refused by a DATA_SYNC_AFTER_MOVE {refused = true, opType, reason, caster?}; nothing has changed then.
class BattleServer {
public:
	explicit BattleServer(std::shared_ptr<const BattleConfig> config) : config_(std::move(config)) {}

	struct Root {
		engine::Value actionData; // {actType, actParam, subActions}; the caller's own
		std::string actionLog;    // the step in words; empty unless ShowLogSwitch is on
	};
	void BattleC2SMsg(const engine::Value &message);
	std::optional<Root> take();

	const Battle *battle() const { return battle_.get(); } // for whoever plays by himself; null before NEW_GAME

private:
	std::shared_ptr<const BattleConfig> config_;
	std::unique_ptr<Battle> battle_;
	std::deque<engine::Value> answers_; // to operations that no battle could take
	engine::Value gameID_;
	BattleTale tale_;
	bool showLog_ = false;
};

} // namespace battle
