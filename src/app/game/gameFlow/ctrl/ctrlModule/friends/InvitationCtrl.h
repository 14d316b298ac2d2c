#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// Whom the player has invited, and who has invited him.
//
// Every request ends in a message after the answer, when the data is up to date; a refused one in none, but for binding. What
// was won is shown by itself.
class InvitationCtrl : public CtrlBase {
public:
	struct Task {
		int questID = 0;
		int64_t progress = 0;
		int state = 0; // QuestStateEnum
		FIELDS(questID, progress, state)
		bool operator==(const Task &) const = default;
	};
	const std::string &getInviteCode() const { return data_.code; }
	int64_t getRegTime() const { return data_.regTime; }                 // since when he plays; 0: nobody knows
	int64_t getBindID() const { return data_.bindID; }                   // his inviter; 0: nobody
	const std::vector<Task> &getTaskData() const { return data_.tasks; } // one a group
	int getLotteryTimes() const { return data_.lotteryTimes; }           // draws that he has
	int getGainTimes() const { return data_.gainTimes; }                 // draws that he has ever had
	int getRewardNum() const;                                            // tasks whose rewards wait
	bool canBind() const;                                                // he may still say who has invited him

	void reqTaskRewrd(int taskID);             // MESSAGE_INVITATION_TASK_RECEIVE {data {nextQuest}}
	void reqCodeInfo(const std::string &code); // ..._CODE_INFO {data {nickname, uid}}
	void reqBindCode(const std::string &code); // ..._BIND_CODE {isSuc}
	void reqLottery(int times);                // ..._LOTTERY_UPDATE

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	struct Data {
		std::string code;
		int64_t regTime = 0, bindID = 0;
		std::vector<Task> tasks;
		int lotteryTimes = 0, gainTimes = 0;
		FIELDS(code, regTime, bindID, tasks, lotteryTimes, gainTimes)
	};
	void showReward(const Value &reward);
	Data data_;
};

} // namespace game
