/*
 * Tracks the exercises won and gets each victory to the server through report_, which survives a
 * lost link. reqDone() opens the report and sends it; onEnterGame() sends it again if it is still
 * open. What counts as done comes only from the push noviceTrainSync.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/NoviceTrainCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"

#include <algorithm>

namespace game {

const Controller<NoviceTrainCtrl> noviceTrainCtrlEntry{"NoviceTrainCtrl", Stage::EARLY};

constexpr const char *fastPass = "isFastPass";

bool NoviceTrainCtrl::isDone(int trainID) const
{
	return std::ranges::find(data_.done, trainID) != data_.done.end();
}

bool NoviceTrainCtrl::hasReward() const
{
	// Starts false once the reward was taken; otherwise a single row of the table that isn't done
	// is enough to make it false.
	bool isComplete = !data_.isRewarded;
	for (auto [trainID, row] : gConfig->getServerTable("novice_train").entries())
		isComplete = isComplete && isDone(trainID.toInt());
	return isComplete;
}

void NoviceTrainCtrl::reqDone(int trainID)
{
	// Opened before it is sent, so that it is already on disk if the link breaks.
	report_.open("noviceTrainDone", Value::table({{"trainID", trainID}}));
	sendReport();
}

void NoviceTrainCtrl::sendReport()
{
	report_.send([this](auto &&...asked) { request(asked...); },
				 [trainID = report_.getAsked()["trainID"]](const Value &content) {
					 if (content) // else it was refused
						 send("MESSAGE_NOVICE_TRAIN_COMPLETE", {{"trainID", trainID}});
				 });
}

void NoviceTrainCtrl::onEnterGame()
{
	// Must come before isOpen(), as it loads the report of the player who has just logged in.
	report_.enter(ctrl<PlayerBaseCtr>().getPlayerID());
	if (report_.isOpen())
		sendReport();
}

void NoviceTrainCtrl::reqReward()
{
	request("noviceTrainReward", Value::table(), [](const Value &content) {
		send("MESSAGE_NOVICE_TRAIN_FINAL_REWARD");
		gameUtil::showIfAny(content["reward"]);
	});
}

bool NoviceTrainCtrl::isFastPass() const
{
	return developer::isOn(fastPass);
}

void NoviceTrainCtrl::setFastPass(bool isOn)
{
	gGlobalVal->gCheatFlag.set(fastPass, isOn);
}

void NoviceTrainCtrl::onMessageRegister()
{
	push("noviceTrainSync", [this](const Value &content) {
		data_ = fromRecord<Data>(content);
		send("MESSAGE_NOVICE_TRAIN_DATA_SYNC");
		send("MESSAGE_NOVICE_TRAIN_HINT");
	});
}

} // namespace game
