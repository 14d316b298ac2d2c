#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// What strengthens the kingdom for a time: until when, by what has given it (AttributeSourceEnum) and which of its buffs it is.
// What it adds counts in AttributeCtrl.
class BuffCtrl : public CtrlBase {
public:
	int64_t getRemainTime(int source, int index) const; // seconds; below 0 once it is gone

	void onMessageRegister() override;
	void resetData(bool) override { ends_.clear(); }

private:
	std::map<std::pair<int, int>, int64_t> ends_; // by source and index
};

} // namespace game
