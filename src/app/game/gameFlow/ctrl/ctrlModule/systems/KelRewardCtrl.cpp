#include "app/game/gameFlow/ctrl/ctrlModule/systems/KelRewardCtrl.h"

#include "app/game/commonView/reward/gameUtil.h"

namespace game {

const Controller<KelRewardCtrl> entry{"KelRewardCtrl", Stage::EARLY};

void KelRewardCtrl::reqGetKelReward()
{
	request("kelReward", Value::table(),
			[](const Value &content) { gameUtil::commonShowReward({.rewards = content["reward"]}); });
}

} // namespace game
