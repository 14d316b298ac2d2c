#pragma once

#include "app/constdef/CouncilConfig.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The ministers' knowledge and posts, as far as other features ask.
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

	std::optional<Minister> getHeroDataForId(int heroID) const; // none: the player hasn't got the hero
	int64_t getMinisterLevel(int heroID) const;                 // all of its knowledge
	int getMinisterPositionLv(int heroID) const;
	Value getPositionCfgForId(int postId) const; // nothing for a post without a row
	bool isReachingMax(int heroID) const;        // no more knowledge may be added
	int getReachHeroNum(int postId) const;       // ministers at that post or above

	void onMessageRegister() override;
	void resetData(bool) override { ministers_.clear(); }

private:
	std::map<int, Minister> ministers_; // as they were sent
};

} // namespace game
