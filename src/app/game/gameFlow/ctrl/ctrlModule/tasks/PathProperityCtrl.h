#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The path of prosperity, a season's pass: how far the player is, what he has taken, and its quests. Levels count from 1 and go
// on beyond the last one with rewards, where boxes come.
class PathProperityCtrl : public CtrlBase {
public:
	struct Quest {
		int questID = 0;
		int64_t progress = 0;
		int state = 0; // ProsperDef::TaskState
		int order = 0;
		FIELDS(questID, progress, state, order)
	};

	int getProsperLv() const { return data_.prosperLv; }
	int64_t getProsperExp() const { return data_.prosperExp; } // gathered on that level
	bool getIsPay() const { return data_.isPay; }              // the pass has been bought
	bool hasPass() const;                                      // bought, or it could be: a machine without a store has none
	int getRewardIndex() const { return data_.rewardIndex; }   // for PathProsperityRead
	bool getFreeLevelIsReceived(int level) const;
	bool getPayLevelIsReceived(int level) const;
	int getRecvCount() const { return data_.recvCount; } // boxes that wait
	std::optional<int64_t> getEndTime() const;           // server seconds; nothing: no season is on
	std::vector<Quest> getDailyList() const { return sorted(data_.dailyList); }
	std::vector<Quest> getSeasonList() const { return sorted(data_.seasonList); }
	std::optional<Quest> getDailySingleData(int questID) const { return find(data_.dailyList, questID); }
	std::optional<Quest> getSeasonSingleData(int questID) const { return find(data_.seasonList, questID); }
	std::vector<ItemInfo> getClientRewardInfo() const; // what the last season has left to take

	bool isWaiting(int level, int track) const;      // its reward can be taken
	std::optional<int> getLowestRewardLevel() const; // of those that wait
	bool getIsCanGetReward() const { return getLowestRewardLevel() || data_.recvCount > 0; }

	// A screen changes only by what is told then: MESSAGE_PATH_PROSPER_...
	void reqFinishDailyQuest(int questID) { finish(questID, "MESSAGE_PATH_PROSPER_DAILY_TASK_UPDATE"); }
	void reqFinishSeasonQuest(int questID) { finish(questID, "MESSAGE_PATH_PROSPER_SEASON_TASK_UPDATE"); }
	void reqGetLvReward(int level, int track);
	void reqGetAllLvReward() { reqGetLvReward(0, 0); }
	void reqGetRestReward(); // the boxes
	void reqGetLastReward(); // of the season before
	void reqBuyProsperExp(int64_t exp);
	void buyGift(int64_t goodsID); // the pass

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	struct Data {
		int prosperLv = 1;
		int64_t prosperExp = 0;
		bool isPay = false;
		int rewardIndex = 1;
		std::vector<int> freeLvs, payLvs;
		int recvCount = 0;
		int64_t endTime = 0;
		std::vector<Quest> dailyList, seasonList;
		Value clientReward;
		FIELDS(prosperLv, prosperExp, isPay, rewardIndex, freeLvs, payLvs, recvCount, endTime, dailyList, seasonList,
			   clientReward)
	};
	static std::vector<Quest> sorted(std::vector<Quest> quests);
	static std::optional<Quest> find(const std::vector<Quest> &quests, int questID);
	void replace(int questID, const Quest &quest);
	void advance(const Value &content); // {prosperLv, prosperExp, recvCount}
	void onUpdate(const Value &content);
	void onStage(const Value &season);
	void finish(int questID, const char *message);
	void announce();
	Flow<> announceSeason(Context &c, int queueID);

	Data data_;
};

} // namespace game
