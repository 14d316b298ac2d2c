#pragma once

#include "engine/draw/Sprite.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// A unit's health or mana: the cover follows each change quickly, the base trails behind, so that a loss shows for a moment. What
// has just been lost flashes white, and a light marks the cover's end.
class CommonBarQuest : public Owner {
public:
	~CommonBarQuest() { endLife(); }
	void initComponent(const Ref<ProgressBar> &baseBar, const Ref<ProgressBar> &coverBar);
	void initBarPercent(double rate); // 0 to 1, at once
	void setBarPercent(double rate);  // moves there
	double getPercent() const { return coverBar_->getPercent(); }

	static double percent(double rate) { return std::isfinite(rate) ? std::ceil(std::clamp(rate, 0.0, 1.0) * 100) : 0; }
	static Ref<Action> percentTo(double seconds, double target); // of a ProgressBar

	double baseDuration = 0.8, coverDuration = 0.1;

private:
	void chase();
	void flashLost(double to);
	void lightEnd(double seconds);
	Ref<ProgressBar> baseBar_, coverBar_;
	Ref<Sprite> flash_, light_;
	double target_ = 0;
	bool isChasing_ = false;
};

} // namespace game
