#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/Presentation.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The hunt: which beasts have been beaten, how many hunts are left today, and what lies on the lodge's shelf.
//
// MESSAGE_HUNT_INFO: all that has changed but the shelf, and after a quick hunt {hunts, reward}. MESSAGE_HUNT_SHOP_LIST: the
// shelf has changed. MESSAGE_HUNT_LOTTERY {places, reward} tells what was drawn from it, and for the last thing
// MESSAGE_HUNT_SOLDOUT_REWARD {reward} follows.
class HuntCtrl : public CtrlBase {
public:
	struct Quarry {
		int stage = 0, monster = 0; // rows of battle_section and monster_state
		double powerSug = 0;
		std::vector<ItemInfo> reward; // of each victory
	};
	static std::vector<Quarry> getQuarries(); // in the order in which they are met
	static Value getName(const Quarry &quarry);
	bool isBeaten(int stage) const { return stage <= data_.best; }
	std::optional<Quarry> getNext() const; // the first that he hasn't beaten; none: he has beaten all
	bool hasBeatenAny() const { return data_.best > 0; }

	int getLeft() const { return data_.left; } // hunts today, for beasts that have been beaten
	static int64_t getNewDay();                // when there are new ones
	void markSeen();                           // the lodge's dot goes out until tomorrow
	bool isWaiting() const;                    // for him: nobody has hunted today

	struct Goods {
		ItemInfo thing;
		int left = 0;
		bool isSpecial = false;
	};
	std::vector<Goods> getShelf() const;
	static ItemInfo getDrawNeed();                   // what one draw costs
	static std::vector<ItemInfo> getSoldOutReward(); // for the last thing
	int getMostDraws() const;                        // that he can pay and that still lie there, at once

	void reqQuick();
	void reqDraw(int times, const Presentation::Playing &playing); // which lasts at least until the answer

	// The battle that he has chosen and its party, for gGamePlay->enterHuntBattle().
	Value battle, party;

	static bool isSwitchOn(const char *setting); // one of those in the developers' panel

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}, battle = party = {}; }

private:
	struct Data {
		int left = 0, best = 0, shelf = 0;
		std::vector<int> taken; // by place
		FIELDS(left, best, shelf, taken)
	} data_;
};

} // namespace game
