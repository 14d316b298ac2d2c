/*
 * Shows a value as a bar and a text, raising it in steps on a timer. updateData() sets the target
 * and decides between a rise and an immediate change; step() then moves actionValue until it
 * arrives.
 */
#include "app/game/commonView/controls/commonProgressBar.h"

#include "app/common/helpers/numberTexts.h"

namespace game {

commonProgressBar::commonProgressBar(Node &on) : View(on), label_(on.find<Label>("Text_progress"))
{
	updateData(0);
}

void commonProgressBar::setProgressDate(const Progress &data)
{
	data_.maxValue = data.maxValue;
	data_.curValue = data.curValue;
	updateData(data.curValue);
	// Set only after the update, so that the first value appears without a rise.
	isInit_ = true;
}

void commonProgressBar::updateData(double value)
{
	if (data_.curValue < value)
		data_.actionValue = data_.curValue;
	data_.curValue = std::min(value, data_.maxValue);
	stop();
	if (isInit_ && actionDelay_ > 0 && data_.curValue > data_.actionValue) {
		// From 40 to 100 in 0.5 seconds makes 60 / 30, so 2 a step.
		step_ = (data_.curValue - data_.actionValue) / (actionDelay_ * 60);
		timer_ = node.schedule([this](double) { step(); });
	} else {
		data_.actionValue = data_.curValue;
		show(data_.curValue);
	}
	tell();
}

void commonProgressBar::step()
{
	constexpr double rest = 1e-9; // so many small steps don't add up exactly
	data_.actionValue += step_;
	if (data_.actionValue >= data_.curValue - rest) {
		data_.actionValue = data_.curValue;
		// With no gap left, this call stops the timer and shows the exact value.
		updateData(data_.curValue);
		return;
	}
	show(data_.actionValue);
	tell();
}

void commonProgressBar::show(double value)
{
	bar_->setPercent(data_.maxValue > 0 ? value / data_.maxValue * 100 : 0);
	if (!noRefreshLabel_)
		setProgressLabel(ZadaDGetThousandsDivideStr(timer_ ? std::floor(value + 1e-9) : value) + "/" +
						 ZadaDGetThousandsDivideStr(data_.maxValue));
}

void commonProgressBar::setProgressLabel(const std::string &text)
{
	if (label_)
		label_->setString(text);
}

void commonProgressBar::tell()
{
	if (auto handle = handle_)
		handle(data_);
}

void commonProgressBar::stop()
{
	node.unschedule(std::exchange(timer_, 0));
}

} // namespace game
