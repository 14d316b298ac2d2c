#pragma once

#include "app/game/gameFlow/mgr/GameMgr.h"

namespace game {

// Tells the phone's own service of achievements, Google's or Apple's, what the player has reached. Which of the game's
// achievements count there stands in res/tables/client/achi_product.json. A desktop has no such service.
class AchievementModule : public MgrBase {
public:
	~AchievementModule() override;

	void init() const;                            // asks whether the player is known there; the phone tells later
	void unlockAchi(const std::string &id) const; // of the service
	void showAchiBoard() const;
	void upLoadList() const; // all that the game's own achievements have earned

	bool isGoogleBinding = false, isAppleIDBinding = false;

	void onEnterGame() override;

private:
	void s1() override;
};

extern AchievementModule *achievementModule;

// By an achievement's id, whether it is complete itself: ids of the platform's service for it and those that came before it.
namespace achiProductRead {
Value getForwardListID(int achievementId, bool isComplete);
}

} // namespace game
