#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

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

	std::string running;              // the running celebration's name on the UI context
	std::function<void()> backHandle; // who is called at its end
};

} // namespace game
