#pragma once

namespace game {

// How the strip of troops turns until the right one stands in the middle: faster for a second, then slower and slower, and at
// least five times around. Points and seconds.
class TroopRoll {
public:
	TroopRoll() = default;
	TroopRoll(double from, double to, double around); // positions of the strip, which repeats itself after so many points

	void advance(double seconds);
	void finish() { time_ = speedUp + slowDown_; }
	bool isOver() const { return time_ >= speedUp + slowDown_; }
	double position() const;
	double speed() const; // as a share of the greatest

private:
	static constexpr double acceleration = 4000, speedUp = 1;
	double from_ = 0, way_ = 0, slowDown_ = 0, time_ = 0;
};

} // namespace game
