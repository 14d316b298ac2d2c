#pragma once

#include "app/common/ItemInfo.h"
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
		Value free, pay;              // rewards; nothing: none
		std::vector<int64_t> lookIDs; // the paid one is one of these dresses
	};
	static constexpr int chapterFund = 2; // that of the campaign

	std::vector<Fund> getFundList() const; // as they are shown
	int64_t getProgress(int mainId) const { return fund(mainId).progress; }
	bool isSubUnlock(int mainId) const { return fund(mainId).isUnlock; } // it has been bought
	bool getFreeItemIsReceived(int mainId, int id) const;
	bool getPayItemIsReceived(int mainId, int id) const;
	std::vector<Goal> getGoals(int mainId) const;
	Value getPayReward(const Goal &goal) const;         // of two dresses, the one that was chosen once it has been
	bool hasGift(int mainId) const;                     // there is something to buy, or it has been bought
	std::vector<ItemInfo> getPreview(int mainId) const; // what it pays in all
	bool getIsNeedChooseSex(const Goal &goal) const;    // before its reward can be claimed
	bool canReceive(const Goal &goal) const;            // something of it waits
	int getWaitingCount(int mainId) const;              // 0: in all funds
	bool canShowEntrance() const;                       // until all have been bought and emptied

	void reqGetGrowthFundReward(int mainId, int id, int chooseIndex = 0); // 1 or 2: the dress
	void buy(int mainId);

	void onMessageRegister() override;
	void resetData(bool) override
	{
		funds_.clear();
		hasEntrance_ = false;
	}

private:
	Fund fund(int mainId) const;
	void change(const Fund &told);
	std::vector<Fund> funds_;
	bool hasEntrance_ = false; // as the city was last told
};

} // namespace game
