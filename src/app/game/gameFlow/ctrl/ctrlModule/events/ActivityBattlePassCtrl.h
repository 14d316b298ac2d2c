#pragma once

#include "app/constdef/ActivitySeasonDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The passes of seasonal events, by their activities. Points reach targets, and each target has up to three rewards: for
// everybody (FREE), and for who has bought the JUNIOR and the SENIOR track. Indices of targets count from 1.
class ActivityBattlePassCtrl : public CtrlBase {
public:
	using GiftType = ActivitySeasonDef::BattlePassGiftType;
	struct PointSource {
		int pointID = 0;
		int64_t point = 0;
		FIELDS(pointID, point)
	};
	struct BattlePass {
		int activityID = 0, seasonClass = 0;
		int64_t endTime = 0, points = 0;
		std::vector<PointSource> pointSource;
		std::vector<int> giftBuy;                                    // tracks that have been bought
		std::vector<int> freeTargetIDs, lowTargetIDs, highTargetIDs; // whose rewards have been taken
		FIELDS(activityID, seasonClass, endTime, points, pointSource, giftBuy, freeTargetIDs, lowTargetIDs, highTargetIDs)
	};

	std::optional<BattlePass> getBattlePassData(int activityID) const;
	std::optional<int> getCurActivityID() const;                // the first, when several are on
	int64_t getCurTaskPoint(int activityID, int pointID) const; // gathered from that source
	std::vector<int> getIDListByType(int activityID, int giftType) const;
	bool isTargetReceived(int activityID, int giftType, int targetID) const;
	bool isGiftPayByType(int activityID, int giftType) const;
	int getCurTargetIndex(int activityID) const;                // the highest one reached; 0: none
	std::optional<int> getHasRewardIndex(int activityID) const; // the first one with a reward that waits

	void requestGetBattlePassReward(int targetID, int activityID);
	void requestGetBattlePassAllReward(int activityID);
	void requestBuyBattlePassGift(int64_t goodsId, int activityID);

	void onMessageRegister() override;
	void resetData(bool) override { battlePassList.clear(); }

private:
	void updateTargetIDList(int activityID, int targetID);
	std::map<int, BattlePass> battlePassList;
};

} // namespace game
