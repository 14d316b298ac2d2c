#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// How strong the kingdom is, all in all and by what makes it so (KingdomPowerEnum).
//
// Beside the server's numbers it keeps a record of how strong it was before the last deed, against which gains are shown: what
// earlier ones have brought was seen where they were done.
class KingdomPowerCtrl : public CtrlBase {
public:
	int64_t getPower(int type) const;
	int64_t getTotalPower() const;
	int64_t getHighestPower() const { return std::max(highest_, getTotalPower()); }

	bool isInitRecordData() const { return isRecorded_; }
	int64_t getPowerListAdd(const std::vector<int> &types); // gained since the record, which takes it in
	void keepRecord();                                      // until then all deeds count as one
	void addRecordTotalPower(int64_t gain) { recordTotal_ += gain; }
	void addRecordPower(int type, int64_t gain) { record_[type] += gain; }

	struct Lord {
		int64_t power = 0, exp = 0, stamina = 0;
	};
	std::optional<Lord> shownLord; // as he stood on the main screen last, which shows what has changed since

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	std::map<int, int64_t> powers_, record_;
	int64_t highest_ = 0, recordTotal_ = 0;
	bool isRecorded_ = false, isKept_ = false;
	double changedAt_ = 0; // seconds
};

} // namespace game
