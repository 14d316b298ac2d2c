#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"

#include "engine/node/Director.h"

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
	constexpr double longest = 120; // seconds until a deed is told, with all that is celebrated before
	if (!std::exchange(isKept_, false) && director().scheduler().now() - changedAt_ > longest)
		record_ = powers_;
	int64_t gain = 0;
	for (int type : types) {
		gain += getPower(type) - record_[type];
		record_[type] = getPower(type);
	}
	addRecordTotalPower(gain);
	return gain;
}

void KingdomPowerCtrl::keepRecord()
{
	record_ = powers_;
	isKept_ = true;
}

void KingdomPowerCtrl::onMessageRegister()
{
	push("kingdomPowerSync", [this](const Value &content) {
		constexpr double together = 1; // seconds in which all comes that one deed brings
		auto before = powers_;
		for (const Value &one : content["powers"].items())
			powers_[one["type"].toInt()] = one["value"].toWhole();
		if (double now = director().scheduler().now(); powers_ != before) {
			if (!isKept_ && now - changedAt_ > together)
				record_ = before;
			changedAt_ = now;
		}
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
	isRecorded_ = isKept_ = false;
	shownLord = {};
}

} // namespace game
