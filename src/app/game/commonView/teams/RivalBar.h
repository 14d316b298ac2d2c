#pragma once

#include "app/common/tabMachine/Flow.h"
#include "battle/DuelPower.h"
#include "engine/node/View.h"

namespace game {

// The rival's power: the segment that is being fought, the next one below it, and how many are still to come. Its layout is
// duelRivalBar.
class RivalBar : public View {
public:
	using View::View;
	void setRival(int duelID); // his frame too, if he has his own
	void show(const battle::DuelPower &power);
	// Runs down to where he stands now, within a second: through each segment that he has lost, of which emptied() is told.
	Tab tabRunTo(const battle::DuelPower &power, std::function<void(int64_t powerIdx)> emptied = {});

private:
	Flow<> runTo(Context &c, battle::DuelPower to, std::function<void(int64_t)> emptied);
	int64_t segmentsLeft(int64_t powerIdx) const;
	void strike(double seconds, double from, double to);
	void countDown(int64_t from, double seconds);

	int duelID_ = 0;
	battle::DuelPower shown_;
};

// On a screen with barRival, and beside it the head and the name of whoever holds the segment; his element where there is
// imgIconCamp.
void showRivalName(const View &on, int duelID, int64_t powerIdx);
RivalBar *showRival(const View &on, int duelID, int64_t powerIdx, const battle::DuelPower &power); // also what is left of him

} // namespace game
