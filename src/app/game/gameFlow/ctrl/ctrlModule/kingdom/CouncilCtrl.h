#pragma once

#include "app/common/ItemInfo.h"
#include "app/constdef/CouncilConfig.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

#include <set>

namespace game {

// The council: what heroes know, which posts they hold, and what the lord gets when a post is reached for the first time.
class CouncilCtrl : public CtrlBase {
public:
	struct Minister {
		int heroID = 0;
		int64_t heroLv = 0; // all of its knowledge
		int classLv = 0;    // its post; 0: none yet
		FIELDS(heroID, heroLv, classLv)

		int optType = CouncilConfig::HeroOptType::EXP_ING;
		int64_t curKnowledgeNeed = 0, knowledgeNeed = 0; // where its post and the next one begin
	};
	struct Group { // a post and those who hold it, who know most first
		int type = 0;
		std::vector<int> heroes;
	};
	struct Reward {
		int councilType = 0, taskStatus = 0; // TaskRewardStatus
		std::vector<ItemInfo> rewardShow;
		Value textError = {}; // why it can't be claimed now, which a tap says; nothing: it can
	};

	// --- ministers
	std::vector<Group>
	getHeroDataList() const; // the highest post first; at last those without one, then heroes one hasn't got yet
	std::optional<Minister> getHeroDataForId(int heroID) const; // none: the player hasn't got the hero
	int64_t getMinisterLevel(int heroID) const;                 // all of its knowledge
	int64_t getMinisterCurKnowledgeNeed(int heroID) const;      // where its post begins
	int64_t getMinisterKnowledgeNeed(int heroID) const;         // and the next one
	int getMinisterPositionLv(int heroID) const;
	int getMinisterOptType(int heroID) const;
	bool isReachingMax(int heroID) const;  // no more knowledge may be added
	int getReachHeroNum(int postId) const; // ministers at that post or above
	void requirePositionLvUp(int heroID);  // appoints or promotes; then MESSAGE_COUNCIL_DATA_UPGRADE {heroID, type}

	// --- posts
	Value getPositionCfgForId(int postId) const; // nothing for a post without a row
	std::vector<Reward> getAllPositionFirstReward() const;
	void requirePositionReward(int post); // then MESSAGE_COUNCIL_REWARD_RECEIVED

	void onMessageRegister() override;
	void resetData(bool) override;

private:
	void take(const Value &content);
	std::map<int, Minister> ministers_; // as they were sent
	std::set<int> rewarded_;            // posts
};

} // namespace game
