#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The raid boss of the player's alliance: who he is, how long he stays, who has struck him, and what the last one has brought.
//
// What he has brought is kept on the device until the player has opened the chests.
class AllianceBossCtrl : public CtrlBase {
public:
	struct Damage {
		int rank = 0;
		int64_t uid = 0, damage = 0;
		std::string nickname, avatar;
		int headID = 0, suitID = 0, imageHeadID = 0, headFrameID = 0;
		FIELDS(rank, uid, damage, nickname, headID, suitID, imageHeadID, headFrameID, avatar)
	};
	struct Attack {
		int64_t uid = 0, damage = 0, time = 0;
		std::string nickname;
		FIELDS(uid, damage, time, nickname)
	};
	struct BossInfo {
		int bossID = 0, bossStatus = 0; // an AllianceBossStatusEnum
		int64_t leftHp = 0;
		std::vector<Damage> topInfo;
		std::vector<Attack> recordInfo;
		FIELDS(bossID, bossStatus, leftHp, topInfo, recordInfo)
	};

	// an AllianceBossStateEnum; none: nobody knows, or there is no alliance
	std::optional<int> getState() const { return state_; }
	bool getIsValidState() const { return state_.has_value(); }
	bool getBossCanChallenge() const;
	bool getIsBossStateAttack() const { return getBossCanChallenge(); }
	bool getBossCanEnter() const { return true; } // there is always something to see
	int64_t getBossLeftTime() const;              // of the present state, in seconds
	const BossInfo &getBossInfo() const { return bossInfo_; }
	int getBossInfo_bossID() const { return bossInfo_.bossID; }
	int64_t getBossInfo_leftHP() const { return bossInfo_.leftHp; }
	int64_t getBossInfo_maxHP() const { return maxHpOf(bossInfo_.bossID); }
	static int64_t maxHpOf(int bossID); // 1 for an unknown one
	bool getBossInfo_isRare() const { return check_isRareBoss(bossInfo_.bossID); }
	static bool check_isRareBoss(int bossID);
	Value getBossInfo_rewardRareShow() const; // the rare thing that he may bring; nothing: he brings none
	bool getBossInfo_isEscaped() const;
	bool getBossInfo_isDefeated() const;
	bool getBossInfo_hasBeenAttackedByMyself() const;
	const std::vector<Damage> &getRankInfo() const { return rankInfo_; }

	int getStamina() const;
	void restoreStamina();
	bool getIsStaminaMax() const;
	int getStaminaRecoveryInterval() const;
	int64_t getLeftTimeForFullStamina() const; // 0: it is full, or nobody knows

	Value getClientRewardInfo() const; // what the last one has brought, until it has been opened; nothing: there is none
	void clearStoredRewarInfo();
	TabOf<bool> tabCheckReward(); // makes sure of it; whether there is one

	void req_allianceBossInfoReq(bool topReq, bool recordReq); // MESSAGE_ALLIANCE_BOSS_UPDATE_BOSSINFO
	void req_allianceBossRankReq();                            // MESSAGE_ALLIANCE_BOSS_RANK
	void req_allianceBossRewardReq();                          // MESSAGE_ALLIANCE_BOSS_REWARD_RET

	void initData() override;
	void onMessageRegister() override;
	void resetData(bool) override;

private:
	void markInValidState();
	void takeSchedule(const Value &content);
	void takeReward(const Value &content);
	void updateStaminaInfo(const Value &content);
	Flow<bool> checkReward(Context &c);

	std::optional<int> state_;
	int64_t endTime_ = 0, nextStaEndTime_ = 0;
	bool haveReward_ = false;
	BossInfo bossInfo_;
	std::vector<Damage> rankInfo_;
	Value rewardInfo_;
};

} // namespace game
