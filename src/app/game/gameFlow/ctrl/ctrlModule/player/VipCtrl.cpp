#include "app/game/gameFlow/ctrl/ctrlModule/player/VipCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Controller<VipCtrl> vipCtrlEntry{"VipCtrl", Stage::EARLY};
static const Hint vipPresent{
	gHintType::VIP_REWARD, [](const Value &) { return ctrl<VipCtrl>().countPresents(); }, {"MESSAGE_TRADE_VIP_INFO_UPDATE"}};

Value VipCtrl::getLevelCfg(int level)
{
	return gConfig->getServerTable("vip")[level];
}

int64_t VipCtrl::getPoints()
{
	return getResourceOrItemNum(Value::list({int(ResourceTypeEnum::VIP_EXP), int(ResourceIDEnum::VIP_EXP), 1}));
}

int VipCtrl::countPresents() const
{
	return std::max(ctrl<PlayerBaseCtr>().getVIPLevel() - taken_, 0);
}

void VipCtrl::reqReward()
{
	request("vipReward", Value::table(), [](const Value &content) { gameUtil::showIfAny(content["reward"]); });
}

void VipCtrl::onMessageRegister()
{
	push("vipSync", [this](const Value &content) {
		taken_ = content["taken"].toInt();
		send("MESSAGE_TRADE_VIP_INFO_UPDATE");
	});
	listen("MESSAGE_PLAYER_INFO_SYNC", [this](const Value &) {
		if (int level = ctrl<PlayerBaseCtr>().getVIPLevel(); std::exchange(level_, level) != level) {
			send("MESSAGE_TRADE_VIP_LEVEL_CHANGE", {{"level", level}});
			send("MESSAGE_TRADE_VIP_MIRACLE_ADD", {{"level", level}});
			send("MESSAGE_TRADE_VIP_INFO_UPDATE");
		}
	});
}

} // namespace game
