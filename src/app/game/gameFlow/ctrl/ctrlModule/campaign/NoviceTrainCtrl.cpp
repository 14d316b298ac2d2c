#include "app/game/gameFlow/ctrl/ctrlModule/campaign/NoviceTrainCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/MsgCenter.h"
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
	bool isComplete = !data_.isRewarded;
	for (auto [trainID, row] : gConfig->getServerTable("novice_train").entries())
		isComplete = isComplete && isDone(trainID.toInt());
	return isComplete;
}

void NoviceTrainCtrl::reqDone(int trainID)
{
	report_.open("noviceTrainDone", Value::table({{"trainID", trainID}}));
	sendReport();
}

void NoviceTrainCtrl::sendReport()
{
	auto close = [this, number = report_.number] {
		if (report_.number == number)
			report_.close();
	};
	request(
		report_.request, report_.asked,
		[close, trainID = report_.asked["trainID"]](const Value &) {
			close();
			send("MESSAGE_NOVICE_TRAIN_COMPLETE", {{"trainID", trainID}});
		},
		[close](int code) {
			if (code != MsgCenter::notSent && code != MsgCenter::linkLost)
				close();
		});
}

void NoviceTrainCtrl::onEnterGame()
{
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
