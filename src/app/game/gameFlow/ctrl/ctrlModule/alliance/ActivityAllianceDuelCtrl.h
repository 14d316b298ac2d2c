#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"
#include "battle/DuelPower.h"

namespace game {

// How the alliance duel stands for the player and his alliance. Bonuses are hundredths of a percent.
struct AllianceDuelInfo {
	int activityID = 0, duelID = 0;
	int64_t powerIdx = 1, leftPower = 0, inspireValue = 0, selfDamage = 0, allianceDamage = 0,
			activeValue = 0;     // activeValue: blows of the day
	int allianceRank = 0;        // 0: none
	bool isActiveReward = false; // the chest of the day has been taken
	int payInspireTimes = 0, freeInspireTimes = 0, alliaceFreeInspireTimes = 0;
	std::vector<int64_t> rewardHaveGetList; // segments whose chests have been taken
	FIELDS(activityID, duelID, powerIdx, leftPower, inspireValue, selfDamage, allianceDamage, activeValue, allianceRank,
		   isActiveReward, payInspireTimes, freeInspireTimes, alliaceFreeInspireTimes, rewardHaveGetList)
	battle::DuelPower getPowerInfos() const; // the rival's
};

// The alliance duel: for some days all alliances fight one rival. Blows are struck in DuelBattle.
//
// What the getters tell is current when a message comes; refused requests end in none.
class ActivityAllianceDuelCtrl : public ActivityBaseCtrl {
public:
	Activity getAnyActivityInfo() const; // an empty one: there is none
	bool isAnyActivityExist() const { return bool(getAnyActivityInfo()); }
	bool isInOpenStage() const;
	int getCurrentAllianceDuelID() const { return isAnyActivityExist() ? info_.duelID : 0; }
	const AllianceDuelInfo &getInfo() const { return info_; }
	bool hasHpBoxReward() const; // chests of emptied segments wait
	bool canGetDailyBox() const;
	struct Progress {
		int64_t current = 0, require = 0;
		double ratio() const { return require > 0 ? double(current) / double(require) : 0; }
	};
	Progress getCurrentDailyChestProgressInfo() const;

	struct Rank {
		int rank = 0, flagID = 0, patternID = 0;
		int64_t aid = 0, value = 0, inspireValue = 0;
		std::string allianceName, leaderName;
		FIELDS(rank, flagID, patternID, aid, value, inspireValue, allianceName, leaderName)
		bool isDisbanded() const { return !aid || allianceName.empty(); }
	};
	struct Ranking {
		int activityID = 0; // 0: not asked for yet, or there was none
		std::vector<Rank> list;
		int selfRank = 0;
		int64_t selfScore = 0;
		FIELDS(activityID, list, selfRank, selfScore)
	};
	const Ranking &getRanking() const { return ranking_; }
	const Ranking &getLastRanking() const { return lastRanking_; }
	struct Member {
		int64_t uid = 0, todayDamage = 0, totalDamage = 0, inspireValue = 0;
		std::string nickname, avatar;
		int inspireTimes = 0, headID = 0, suitID = 0, imageHeadID = 0, headFrameID = 0;
		FIELDS(uid, todayDamage, totalDamage, inspireValue, nickname, inspireTimes, headID, suitID, imageHeadID, headFrameID,
			   avatar)
	};
	const std::vector<Member> &getMembers() const { return members_; }
	// of the last one: {activityID, allianceDuelID, rank, allianceDamage, reward}
	Value getClientRewardInfo() const { return reward_; }
	void clearStoredRewarInfo();

	void req_allianceDuelQueryAllianceInfo();             // MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO
	void req_allianceDuelRankingReq(bool isLast = false); // ..._RANK_ALL, ..._LAST_RANK
	void req_allianceDuelQueryMembers();                  // ..._RESP_QUERYTOPATTACKER
	void req_allianceDuelInspire(bool isFree);            // ..._RESP_INSPIRE
	void req_allianceDuelGetActiveReward();               // shown, then ..._ACTIVE_BOX
	void req_duelRewardReq();                             // shown, then ..._BOSSREWARDSYNC
	void toActivityView() const;                          // the screen that fits the stage

	void onMessageRegister() override;
	void resetData(bool) override;

private:
	bool isMine(const Activity &activity) const override;
	void onInitActivityInfo(const std::vector<Activity> &) override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
	void take(const Value &info);
	void tellStage();

	AllianceDuelInfo info_;
	Ranking ranking_, lastRanking_;
	std::vector<Member> members_;
	Value reward_;
};

} // namespace game
