#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"

#include <numeric>

namespace game {

const Controller<KingdomPowerCtrl> kingdomPowerCtrlEntry{"KingdomPowerCtrl", Stage::EARLY};

int64_t KingdomPowerCtrl::getPower(int type) const
{
	auto power = powers_.find(type);
	return power == powers_.end() ? 0 : power->second;
}

int64_t KingdomPowerCtrl::getTotalPower() const
{
	return std::accumulate(powers_.begin(), powers_.end(), int64_t(0), [](int64_t sum, auto &one) { return sum + one.second; });
}

int64_t KingdomPowerCtrl::getPowerListAdd(const std::vector<int> &types)
{
	int64_t gain = 0;
	for (int type : types) {
		gain += getPower(type) - record_[type];
		record_[type] = getPower(type);
	}
	addRecordTotalPower(gain);
	return gain;
}

void KingdomPowerCtrl::onMessageRegister()
{
	push("kingdomPowerSync", [this](const Value &content) {
		for (const Value &one : content["powers"].items())
			powers_[one["type"].toInt()] = one["value"].toWhole();
		highest_ = content["highest"].toWhole();
		if (!std::exchange(isRecorded_, true)) {
			record_ = powers_;
			recordTotal_ = getTotalPower();
		}
		send("MESSAGE_KINGDOM_POWER_CHANGE");
	});
}

void KingdomPowerCtrl::resetData(bool)
{
	powers_.clear();
	record_.clear();
	highest_ = recordTotal_ = 0;
	isRecorded_ = false;
	shownLord = {};
}

} // namespace game
