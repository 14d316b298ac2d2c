#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The growth funds: how far the player is in each, what he has taken, and which he has bought.
class GrowthFundCtrl : public CtrlBase {
public:
	struct Fund {
		int mainId = 0;
		int64_t progress = 0;
		bool isUnlock = false;
		std::vector<int> freeIDs, payIDs;
		FIELDS(mainId, progress, isUnlock, freeIDs, payIDs)
	};
	struct Goal {
		int id = 0, mainId = 0;
		int64_t aim = 1;
		Value free, pay; // rewards; nothing: none
	};

	std::vector<Fund> getFundList() const { return funds_; }
	int64_t getProgress(int mainId) const { return fund(mainId).progress; }
	bool isSubUnlock(int mainId) const { return fund(mainId).isUnlock; } // it has been bought
	bool getFreeItemIsReceived(int mainId, int id) const;
	bool getPayItemIsReceived(int mainId, int id) const;
	std::vector<Goal> getGoals(int mainId) const;
	bool canReceive(const Goal &goal) const; // something of it waits
	int getWaitingCount(int mainId) const;   // 0: in all funds

	void reqGetGrowthFundReward(int mainId, int id);
	void reqGetAllGrowthFundReward(int mainId) { reqGetGrowthFundReward(mainId, 0); }
	void buy(int mainId);

	void onMessageRegister() override;
	void resetData(bool) override { funds_.clear(); }

private:
	Fund fund(int mainId) const;
	void change(const Fund &told);
	std::vector<Fund> funds_;
};

} // namespace game
