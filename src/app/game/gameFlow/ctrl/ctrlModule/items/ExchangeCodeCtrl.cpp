/*
 * Sends a player's code to the server, and keeps whether codes are open at all.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/items/ExchangeCodeCtrl.h"

#include "app/game/commonView/reward/gameUtil.h"

namespace game {

const Controller<ExchangeCodeCtrl> exchangeCodeCtrlEntry{"ExchangeCodeCtrl", Stage::EARLY};

void ExchangeCodeCtrl::reqRedeem(const std::string &code)
{
	request("redeemCode", Value::table({{"code", code}}), [](const Value &content) {
		// Each answer is told with its result, also a refused code; a reward is shown only for one
		// that was given.
		send("MESSAGE_EXCHANGE_CODE_RESULT", {{"result", content["result"]}});
		if (content["result"] == int(server::Redeemed::given))
			gameUtil::commonShowReward({.rewards = content["reward"]});
	});
}

void ExchangeCodeCtrl::onMessageRegister()
{
	push("codesSync", [this](const Value &content) {
		isOpen_ = content["isOpen"].toBool();
		send("MESSAGE_EXCHANGE_CODE_OPEN");
	});
}

} // namespace game
