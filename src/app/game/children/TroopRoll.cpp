/*
 * Works out the strip's motion directly from the elapsed time, so the end position does not depend
 * on frame lengths.
 */
#include "app/game/children/TroopRoll.h"

#include <algorithm>
#include <cmath>

namespace game {

TroopRoll::TroopRoll(double from, double to, double around) : from_(from)
{
	constexpr double turns = 5, fastest = acceleration * speedUp;
	// The floor keeps the remainder from going negative: from 300, to 100, around 1000 gives 5000
	// + 800 = 5800, and slowDown_ is then 2 * (5800 - 2000) / 4000 = 1.9 seconds.
	way_ = turns * around + to - from - std::floor((to - from) / around) * around;
	slowDown_ = 2 * (way_ - fastest * speedUp / 2) / fastest;
}

void TroopRoll::advance(double seconds)
{
	time_ = std::min(time_ + seconds, speedUp + slowDown_);
}

double TroopRoll::position() const
{
	if (time_ <= speedUp)
		return from_ + acceleration * time_ * time_ / 2;
	double left = speedUp + slowDown_ - time_;
	return from_ + way_ - acceleration * speedUp * left * left / (2 * slowDown_);
}

double TroopRoll::speed() const
{
	return time_ <= speedUp ? time_ / speedUp : (speedUp + slowDown_ - time_) / slowDown_;
}

} // namespace game
