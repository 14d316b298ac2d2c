#include "app/game/commonView/items/countChooser.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"

#include <algorithm>
#include <cmath>

namespace game {

constexpr const char *stepSound = "sound_bag_item_number";

countChooser::countChooser(Node &layout) : View(layout)
{
	btnAdd->setClickCallback([this] { choose(count_ + unit_); }, stepSound);
	btnReduce->setClickCallback([this] { choose(count_ - unit_); }, stepSound);
	sliderSweep->addSliderEventListener([this](Slider &, SliderEvent) { onSlider(); });
	editBox->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
		if (event == EditBoxEvent::ended) // it follows returned, too
			show(written());
		else if (event == EditBoxEvent::changed && changed_) // a button tells already what a tap on it takes
			changed_(written());
	});
}

void countChooser::init(int64_t most, int64_t first)
{
	most_ = most - most % unit_;
	count_ = -1;
	if (first == 0)
		show(0);
	else
		choose(first);
	if (editBox->isKeyboardOpen() && changed_) // he is just writing another one
		changed_(written());
}

void countChooser::choose(int64_t count, bool bySlider)
{
	show(fitting(count), bySlider);
}

int64_t countChooser::fitting(int64_t count) const
{
	return std::clamp<int64_t>(count - count % unit_, std::min(unit_, most_), most_);
}

void countChooser::show(int64_t count, bool bySlider)
{
	bool isNew = count != count_;
	count_ = count;
	if (!bySlider)
		sliderSweep->setFraction(most_ ? double(count) / double(most_) : 0);
	if (!editBox->isKeyboardOpen()) // else the field is his who writes
		editBox->setString(std::to_string(count));
	editBox->setFontColor(most_ ? Color{67, 42, 26} : Color{216, 67, 63});
	editBox->setTouchEnabled(most_ > 0);
	sliderSweep->setTouchEnabled(most_ > 0);
	for (auto &[button, works] : {std::pair(btnAdd, count < most_), std::pair(btnReduce, count > unit_)}) {
		button->setTouchEnabled(works);
		button->setBright(works);
	}
	if (isNew && changed_)
		changed_(count);
}

void countChooser::onSlider()
{
	auto count = static_cast<int64_t>(std::ceil(sliderSweep->getFraction() * double(most_) / double(unit_) - 1e-9)) * unit_;
	if (std::max(count, unit_) != count_)
		playStep();
	choose(count, true);
}

// A quick finger isn't a rattle.
void countChooser::playStep()
{
	constexpr double pause = 0.1;
	double now = node.getScheduler().now();
	if (lastSound_ >= 0 && now - lastSound_ <= pause)
		return;
	lastSound_ = now;
	soundAux->playName(stepSound);
}

int64_t countChooser::written() const
{
	int64_t typed = Value(editBox->getString()).toWhole(withoutNumber_);
	bool isTaken = typed > 0 && (typed <= most_ || takesMost_);
	return isTaken ? fitting(typed) : count_;
}

} // namespace game
