#pragma once

#include "app/common/Hero.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The heroes of another player: the one who was asked for last. Who advises a friend chooses among them.
class PlayerHeroCtrl : public CtrlBase {
public:
	void requestGetPlayerHero(int64_t playerID);           // then MESSAGE_TEAMASSIST_PLAYER_HERO
	int64_t getCheckPlayerID() const { return playerID_; } // 0: nobody
	std::vector<HeroPtr> getHeroArray() const { return heroes_; }
	HeroPtr getHeroInfo(int heroID) const; // null: he hasn't got it, or his heroes aren't there yet

	void resetData(bool backToLogin) override;

private:
	int64_t playerID_ = 0;
	std::vector<HeroPtr> heroes_;
};

} // namespace game
