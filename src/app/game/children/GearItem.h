#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"
#include "engine/node/View.h"

namespace game {

// One of a child's talents as a bar with the troops that it opens the way to: the layout childGear. With a present, also how
// far that would bring it.
class GearItem : public View {
public:
	explicit GearItem(Node &layout);
	void init(const Child &child, int gear, bool hasGift);
	void choose(bool isChosen); // shows what the present would add
	void playRecommended();
	void playGiven();

	int gear() const { return gear_; }

	// The filled share of a bar on which the thresholds stand at equal distances.
	static double progress(const std::vector<int> &thresholds, int value);

private:
	void fillPoint(int number, const Value &point);
	Child child_;
	int gear_ = 0, bonus_ = 0;
	bool hasGift_ = false;
	std::vector<int> thresholds_;
};

} // namespace game
