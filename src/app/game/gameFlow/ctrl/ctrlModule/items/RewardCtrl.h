#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <deque>

namespace game {

// Knows which of the things that were won are celebrated on screens of their own, and which celebration is running.
class RewardCtrl : public CtrlBase {
public:
	struct Filtered {
		std::vector<ItemInfo> heroes, partners, prisoners, skins;
		bool isAllHero = false;
	};
	static Filtered filterReward(const std::vector<ItemInfo> &items);
	static bool checkIsRareItem(const ItemInfo &thing); // it stands first, and comes with more light

	// What the levels have brought that haven't been celebrated yet: [type, id, count]. From then on they have.
	Value takeLevelReward();
	int getLevelBefore() const { return levelBefore_; } // the last one before these

	void
	onMessageRegister() override; // a new level is celebrated as soon as the player idles in the city, if nobody does it before
	void resetData(bool) override { levelReward_ = {}; }

	struct Celebration {
		Tab sequence;
		std::function<void()> backHandle; // who is called at its end
	};
	std::deque<Celebration> waiting;  // for the end of the one that is running
	std::function<void()> backHandle; // of the one that is running
	ViewRef<basePanel> shown;         // where the player looks at it

private:
	Flow<> tabUpgrade(Context &c, int queueID);
	Value levelReward_;
	int levelBefore_ = 0;
};

} // namespace game
