#pragma once

#include "app/common/gameTimerManager.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

namespace game {

// Presents of the alliance: what a member has bought holds something for all the others.
class AlliancePresentCtrl : public CtrlBase {
public:
	ENUM(PresentState, CanGet = 1, Finish, Over); // Finish: it has been taken
	struct Present {
		int64_t presentID = 0, cfgID = 0; // the goods
		std::string name;                 // who has bought them
		int64_t beginTime = 0, duration = 0;
		bool isReward = false;
		FIELDS(presentID, cfgID, name, beginTime, duration, isReward)
		int64_t end() const { return beginTime + duration; }
	};
	const std::vector<Present> &getPresentList() const { return presents_; }
	const Present *getPresentByPresentID(int64_t presentID) const; // null: it has gone
	int getState(const Present &present) const;
	int64_t getOpenTime() const; // new members wait for a while; 0: there is no alliance
	bool isOpen() const;
	bool hasReward() const { return getRewardCount() > 0; }
	int getRewardCount() const; // that can be taken now
	void sortPresentList();     // those that can be taken first, and the newest of them; then they keep their places

	void requestAlliancePresentListUIFirst();                                    // from the beginning; MESSAGE_ALLIANCE_GIFT_LIST
	void requestAlliancePresentList();                                           // what follows
	void requestRecvAlliancePresent(int64_t presentID) { receive({presentID}); } // shown, then ..._GIFT_REWARD {presentID}
	void requestRecvAllAlliancePresent() { receive({}); }                        // {recvAll}

	void onMessageRegister() override;
	void onEnterGame() override { requestAlliancePresentListUIFirst(); }
	void resetData(bool) override;

private:
	void ask(int64_t startID);
	void receive(const std::vector<int64_t> &presentIDs);
	void waitForNextEnd();

	std::vector<Present> presents_;
	Scheduler::Handle timer_ = 0;
};

} // namespace game
