#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The event that rewards what has been spent over a while. It has four stages, each with an end of its own; without the event
// all of them are over. UIUtil::updateTotalPayPoint() asks whether a purchase still counts.
class PayTotalCtrl : public CtrlBase {
public:
	bool isOverOfNormal() const { return isOver("normal"); }
	bool isOverOfDaily() const { return isOver("daily"); }
	bool isOverOfCircle(bool isFirst = false) const { return isOver(isFirst ? "firstCircle" : "circle"); }
	bool isOverOfAll() const { return isOverOfNormal() && isOverOfDaily() && isOverOfCircle(true) && isOverOfCircle(); }

	void onMessageRegister() override;
	void resetData(bool) override { ends_ = {}; }

private:
	bool isOver(const char *stage) const;
	Value ends_; // by stage, in the server's time
};

} // namespace game
