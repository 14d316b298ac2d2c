/*
 * Notes from the mergeSync push whether a present is still to be taken, and hands its view to
 * showWhenIdle() with a check of that flag; the reply to the request clears the flag and shows the
 * reward.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/KelRewardCtrl.h"

#include "app/common/ui/showWhenIdle.h"
#include "app/game/commonView/reward/gameUtil.h"

namespace game {

const Controller<KelRewardCtrl> kelRewardCtrlEntry{"KelRewardCtrl", Stage::EARLY};

void KelRewardCtrl::reqGetKelReward()
{
	request("kelReward", Value::table(), [this](const Value &content) {
		isWaiting_ = false;
		gameUtil::commonShowReward({.rewards = content["reward"]});
	});
}

void KelRewardCtrl::onMessageRegister()
{
	push("mergeSync", [this](const Value &content) {
		isWaiting_ = content["isMerged"].toBool() && !content["isTaken"].toBool();
		if (isWaiting_)
			showWhenIdle(*this, "consolidateServersReward", {}, [this] { return isWaiting_; });
	});
}

} // namespace game
