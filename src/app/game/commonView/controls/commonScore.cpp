/*
 * Shows a number as rolling digits or as a bar's fill. A runScoreAnimation() keeps its end values
 * and calls roll(), whose timer feeds step(); that turns the time passed into an eased fraction
 * and hands it to the subclass's show(). Starting again drops the roll under way.
 */
#include "app/game/commonView/controls/commonScore.h"

#include "app/common/helpers/numberTexts.h"
#include "engine/base/Log.h"
#include "engine/node/Easing.h"

namespace game {

void ScoreRoll::roll(double duration)
{
	stop();
	duration_ = duration;
	accuTime_ = 0;
	timer_ = node.schedule([this](double seconds) { step(seconds); });
	// Shows the start at once. The timer must be set by now: with duration 0 this step is also the
	// last and cancels it.
	step(0);
}

void ScoreRoll::step(double seconds)
{
	accuTime_ = std::min(accuTime_ + seconds, duration_);
	double fraction = duration_ > 0 ? easingValue(easeType_, accuTime_, 0, 1, duration_) : 1;
	// Stops before show(), so that an update handler may start a new roll without having it
	// cancelled here.
	if (accuTime_ >= duration_ || fraction >= 1)
		stop();
	show(fraction);
}

void ScoreRoll::stop()
{
	node.unschedule(std::exchange(timer_, 0));
}

void commonScoreLabel::runScoreAnimation(double numFrom, double numTo, double duration)
{
	numFrom_ = numFrom;
	numTo_ = numTo;
	roll(duration);
}

void commonScoreLabel::setIsFormatThousands(bool grouped)
{
	format_ = {};
	if (grouped)
		format_ = [](int64_t number) { return groupThousands(number); };
}

void commonScoreLabel::show(double fraction)
{
	// Rounding can leave a sum just under a whole number, which floor() would show one too low.
	constexpr double rest = 1e-9; // the last step is exact
	auto number = static_cast<int64_t>(std::floor(numFrom_ + (numTo_ - numFrom_) * fraction + rest));
	number_ = number;
	static_cast<Label &>(node).setString(format_ ? format_(number) : std::to_string(number));
	if (auto update = update_)
		update(number);
}

void commonScoreBar::runScoreAnimation(double numFrom, double numTo, double numMax, double duration)
{
	auto percent = [&](double number) { return numMax > 0 ? number / numMax * 100 : 0; };
	// Rounded outwards: 1 to 2 of 3 runs from 33 to 67.
	from_ = clamp(std::floor(percent(numFrom)), 0, 100);
	to_ = clamp(std::ceil(percent(numTo)), 0, 100);
	roll(duration);
}

void commonScoreBar::show(double fraction)
{
	static_cast<ProgressBar &>(node).setPercent(from_ + (to_ - from_) * fraction);
}

ViewRef<commonScoreLabel> ZadaDCreateScoreLabel(Ref<Label> label, bool isThousandFormat)
{
	if (!label) {
		label = make<Label>();
		label->setFontName("res/Default/defaultBMFont.fnt");
		label->setAlignment(HAlign::centre, VAlign::centre);
	}
	auto score = label->as<commonScoreLabel>();
	score->setIsFormatThousands(isThousandFormat);
	return score;
}

ViewRef<commonScoreBar> ZadaDCreateScoreBar(const Ref<ProgressBar> &progressBar)
{
	if (!progressBar) {
		log("Error ! progressBar must be not nil");
		return {};
	}
	return progressBar->as<commonScoreBar>();
}

} // namespace game
