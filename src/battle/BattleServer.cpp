/*
 * Takes messages from a client, passes operations on to the one current battle, and hands out the
 * resulting action trees one at a time through take().
 */
#include "battle/BattleServer.h"

using engine::Value;

namespace battle {

void BattleServer::BattleC2SMsg(const Value &message)
{
	if (message["msgType"].toInt() == BattleMsgType::BATTLE_COMMON_COMMAND) {
		if (message["cmdID"].toInt() == BattleCommonCommandID::ShowLogSwitch)
			showLog_ = message["enable"].toBool();
		return;
	}
	if (message["msgType"].toInt() != BattleMsgType::BATTLE_OP)
		return;
	int opType = message["opType"].toInt();
	const Value &opParam = message["opParam"];
	if (opType == OpType::NEW_GAME) {
		gameID_ = message["gameID"];
		// The old battle goes together with the roots that nobody has taken yet, and the tale
		// starts anew with it.
		battle_ = std::make_unique<Battle>(config_, opParam);
		tale_ = {};
	} else if (!battle_) {
		answers_.push_back(ActionNode(ActionEnum::DATA_SYNC_AFTER_MOVE,
									  Value::table({{"refused", true}, {"opType", opType}, {"reason", "no battle"}}))
							   .value);
	} else if (message["gameID"] == gameID_) { // else it was meant for a battle that is gone
		battle_->operate(opType, opParam);
	}
}

std::optional<BattleServer::Root> BattleServer::take()
{
	// Answers given while there was no battle come out first, even if one has begun since.
	std::deque<Value> &roots = !answers_.empty() || !battle_ ? answers_ : battle_->roots;
	if (roots.empty())
		return std::nullopt;
	Root root{std::move(roots.front()), {}};
	roots.pop_front();
	if (showLog_)
		root.actionLog = tale_.tell(root.actionData);
	return root;
}

} // namespace battle
