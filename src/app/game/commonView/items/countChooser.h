#pragma once

#include "engine/node/View.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Slider.h"

namespace game {

// Chooses how many: by steps, by a slider, or typed. It stands on the layout of its name.
//
//	chooser->setChangeCallback([this](int64_t count) { ... });
//	chooser->init(owned, 1);
class countChooser : public View {
public:
	explicit countChooser(Node &layout);
	void init(int64_t most, int64_t first); // with a most of 0 nothing can be chosen; first may be 0: the player has to choose
	int64_t getCount() const { return count_; }
	void setChangeCallback(std::function<void(int64_t count)> callback) { changed_ = std::move(callback); } // also told by init()
	// One costs several: the box shows them, and steps are as large.
	void setUnit(int64_t unit) { unit_ = unit; }
	// Who types more than can be had gets all of it; else what was chosen stays.
	void setTakesMost(bool takesMost) { takesMost_ = takesMost; }
	// Who leaves the field without a number gets so many; else what was chosen stays.
	void setWithoutNumber(int64_t count) { withoutNumber_ = count; }

private:
	void choose(int64_t count, bool bySlider = false);
	void show(int64_t count, bool bySlider = false);
	void onSlider();
	int64_t fitting(int64_t count) const; // the nearest that can be had
	int64_t written() const;              // what the field's text chooses once the player leaves it
	void playStep();

	Ref<Button> btnAdd = child<Button>("btnAdd"), btnReduce = child<Button>("btnReduce");
	Ref<Slider> sliderSweep = child<Slider>("sliderSweep");
	Ref<EditBox> editBox = child<EditBox>("editBox");
	std::function<void(int64_t)> changed_;
	int64_t count_ = 0, most_ = 0, unit_ = 1, withoutNumber_ = 0;
	double lastSound_ = -1;
	bool takesMost_ = false;
};

} // namespace game
