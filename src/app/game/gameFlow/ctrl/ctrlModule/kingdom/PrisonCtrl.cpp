#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/serviceFunctions.h"

namespace game {

const Controller<PrisonCtrl> prisonCtrlEntry{"PrisonCtrl", Stage::EARLY};

void PrisonCtrl::onMessageRegister()
{
	push("prisonSync", [this](const Value &content) {
		engine::readRecord(content["prisoners"], data_.prisoners);
		data_.maxNum = content["maxNum"].toInt();
		data_.newUnlockID = content["newUnlockID"].toWhole();
		data_.trials = content["trials"];
		if (!content["autoReward"].empty())
			data_.autoReward = content["autoReward"];
		send("MESSAGE_PRISON_SYNC_DATA");
	});
}

Value PrisonCtrl::getAutoPrisonerReward()
{
	if (data_.autoReward)
		request("newsSeen", Value::table({{"what", "fines"}})); // else the next login tells it again
	return std::exchange(data_.autoReward, {});
}

int64_t PrisonCtrl::getJudgeTime(const Prisoner &prisoner) const
{
	int64_t term = gConfig->getServerTable("prisoner")[Value(prisoner.prisonerID)]["term"].toWhole();
	return std::max<int64_t>(0, prisoner.caughtTime + term - serviceFunctions::systemTime());
}

double PrisonCtrl::getRestoreMaxTimeEx() const
{
	int64_t longest = 0;
	for (const Prisoner &prisoner : data_.prisoners)
		longest = std::max(longest, getJudgeTime(prisoner));
	return double(longest);
}

Value PrisonCtrl::getTrialData(int trialID) const
{
	for (const Value &trial : data_.trials.items())
		if (trial["trialID"] == trialID)
			return trial;
	return {};
}

} // namespace game
