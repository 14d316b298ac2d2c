#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"
#include "server/TaskEnum.h"

namespace game {

// The bounty chests in their places: whose task runs, who can be opened, where the next one is on its way.
class BountyChestCtrl : public CtrlBase {
public:
	struct BountyChestInfo {
		int index = 0, chestID = 0;
		int state = BountyChestEnun::PROGRESS;
		int64_t progress = 0;
		int64_t cooldownTimestamp = 0; // server time at which the chest comes; 0: it is here
		FIELDS(index, chestID, state, progress, cooldownTimestamp)
	};

	ENUM(ItemState, Progress = 1, Complete, CalmDown, Freeze); // CalmDown: the next one is on its way

	std::vector<BountyChestInfo> getChestInfos() const; // by their places
	std::optional<BountyChestInfo> getChestInfoByIndex(int index) const;
	int getItemState(int index) const;
	// The alliance's place is there as soon as the player may join one. Its chest sleeps without an alliance, and until this
	// moment (server time; 0: it is awake).
	int64_t getCooldownTimestamp() const { return data_.freezeEndTime; }
	int getCompleteCount() const;
	bool hasReward() const { return getCompleteCount() > 0; }
	int getNextElementId() const { return data_.nextElementId; }   // the great chest that comes next...
	int getNextElementNum() const { return data_.nextElementNum; } // ...after so many claims
	int getBattleStage() const;                                    // of the campaign, from 1 on: some chests hold more at each
	int getRefreshTimes() const { return data_.refreshTimes; }     // rests ended today
	int64_t getQuickCost(int index) const;                         // crystals for the rest that is left

	void reqGetChestReward(int index);
	void reqQuickCooldown(int index);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void change(const BountyChestInfo &told);
	void waitFor(const BountyChestInfo &chest);
	struct Data {
		std::vector<BountyChestInfo> chests;
		int nextElementId = 0, nextElementNum = 0, refreshTimes = 0;
		int64_t freezeEndTime = 0;
		FIELDS(chests, nextElementId, nextElementNum, refreshTimes, freezeEndTime)
	} data_;
	int toldStage_ = 0; // of the campaign
};

} // namespace game
