/*
 * Drives two progress bars to the same value, either at once or each over its own duration;
 * initComponent() must come first, since the other methods use both bars unchecked.
 */
#include "app/game/battleView/CommonBarQuest.h"

#include "engine/node/Actions.h"

namespace game {


constexpr int tag_percent = 77;

static Ref<Action> percentTo(double seconds, double target)
{
	// The start value is read inside the callback: from 80 to 50, half the time gives 65.
	return change(seconds, [target](Node &node) -> Progress {
		auto &bar = static_cast<ProgressBar &>(node);
		return [&bar, from = bar.getPercent(), target](double fraction) { bar.setPercent(lerp(from, target, fraction)); };
	});
}

void CommonBarQuest::initComponent(const Ref<ProgressBar> &baseBar, const Ref<ProgressBar> &coverBar)
{
	baseBar_ = baseBar;
	coverBar_ = coverBar;
}

void CommonBarQuest::initBarPercent(double rate)
{
	for (auto &bar : {baseBar_, coverBar_}) {
		// A change still running would overwrite the new value.
		bar->stopActionByTag(tag_percent);
		bar->setPercent(percent(rate));
	}
}

void CommonBarQuest::setBarPercent(double rate)
{
	for (auto &bar : {baseBar_, coverBar_}) {
		bar->stopActionByTag(tag_percent);
		bar->run(percentTo(bar == baseBar_ ? baseDuration : coverDuration, percent(rate)), tag_percent);
	}
}

} // namespace game
