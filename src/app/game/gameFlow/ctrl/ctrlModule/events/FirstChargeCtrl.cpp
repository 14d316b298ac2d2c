/*
 * Keeps the status of the first purchase gift and offers it to the red dot and the main button.
 * The status comes from the server's push or from the answer to a claim, and both go through
 * setStatus, so every change is announced in the same way.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/FirstChargeCtrl.h"

#include "app/constdef/SystemDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/mainBars/mainBtn.h"
#include "server/ServerEnum.h"

namespace game {

const Controller<FirstChargeCtrl> firstChargeCtrlEntry{"FirstChargeCtrl", Stage::EARLY};

const Hint giftWaits{
	gHintType::FIRSTCHARGE,
	[](const Value &) { return int(ctrl<FirstChargeCtrl>().getRewardStatus() == FirstChargeStatusEnum::HAVE_REWARD); },
	{"MESSAGE_FIRSTCHARGE_REFRESHSTATUS"}};
// The button goes away once the gift has been claimed, or where the system lacks its store.
const MainBtnWay firstChargeButton{SystemDef::SystemID::FIRSTCHARGE, {.isOver = [] {
									   return ctrl<FirstChargeCtrl>().getRewardStatus() ==
												  FirstChargeStatusEnum::HAVE_GET_REWARD ||
											  lacksStore(SystemDef::SystemID::FIRSTCHARGE);
								   }}};

void FirstChargeCtrl::onMessageRegister()
{
	push("firstChargeSync", [this](const Value &content) { setStatus(content["status"].toInt()); });
}

void FirstChargeCtrl::setStatus(int status)
{
	// Stored before the messages go out, because the hint recounts on the first of them by reading
	// getRewardStatus.
	status_ = status;
	for (const char *news :
		 {"MESSAGE_FIRSTCHARGE_REFRESHSTATUS", "MESSAGE_FIRSTCHARGE_REDNTC", "MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE"})
		send(news);
}

void FirstChargeCtrl::requestGetReward(int index)
{
	request("firstChargeReward", Value::table({{"index", index}}), [this](const Value &content) {
		// The status changes before the reward is shown, so the dot and button no longer offer the
		// gift behind that screen.
		setStatus(content["status"].toInt());
		send("MESSAGE_FIRSTCHARGE_GETREWARD");
		gameUtil::commonShowReward({.rewards = content["reward"]});
	});
}

} // namespace game
