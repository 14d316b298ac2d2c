#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"

#include "app/constdef/SystemDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/mainBars/mainBtn.h"

namespace game {

const Controller<SubscribeCtrl> subscribeCtrlEntry{"SubscribeCtrl", Stage::EARLY};
const MainBtnWay subscribeButton{SystemDef::SystemID::SUBSCRIBE,
								 {.isOver = [] { return lacksStore(SystemDef::SystemID::SUBSCRIBE); }}};

bool SubscribeCtrl::isRunning() const
{
	int64_t end = data_["endTimestamp"].toWhole(); // -1: it never ends
	return end < 0 || end > ctrl<TimeCtrl>().getServerTime();
}

bool SubscribeCtrl::canGet() const
{
	return isRunning() && !data_["dailyRewardTimestamp"].toWhole();
}

void SubscribeCtrl::reqSubscribeReward()
{
	request("subscribeReward", Value::table(),
			[](const Value &content) { gameUtil::commonShowReward({.rewards = content["reward"]}); });
}

bool SubscribeCtrl::hasSubscribeByType(int type) const
{
	if (!isRunning())
		return false;
	for (const Value &one : data_["types"].items())
		if (one.toInt() == type)
			return true;
	return false;
}

void SubscribeCtrl::onMessageRegister()
{
	push("subscribeSync", [this](const Value &content) {
		data_ = content;
		send("MESSAGE_TRADE_SUBSCRIBE_UPDATE");
		send("MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE");
	});
}

} // namespace game
