#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The room in the bag: for so many kinds of things. What a sweep brings beyond that is sold at once.
class RecoverCtrl : public CtrlBase {
public:
	bool isEnoughtBag() const;                   // another kind of thing finds a place
	int getBagStep() const;                      // for how many more kinds room is bought at a time
	std::optional<ItemInfo> getBagPrice() const; // of the next step; none: it can't grow any more
	void reqBuyBagRoom();                        // MESSAGE_BAG_ROOM_SYNC

	void onMessageRegister() override;
	void resetData(bool) override { bought_ = 0; }

private:
	int bought_ = 0;
};

} // namespace game
