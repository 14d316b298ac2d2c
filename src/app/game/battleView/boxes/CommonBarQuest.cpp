/*
 * Moves two bars to one target at different speeds and places a flash and a light on the upper
 * one. target_ is what all of them aim at; isChasing_ tells that the base is already under way.
 * initComponent must come first, as everything else uses the bars and sprites it stores. After
 * that, initBarPercent jumps and setBarPercent moves.
 */
#include "app/game/battleView/boxes/CommonBarQuest.h"

#include "engine/draw/DrawState.h"
#include "engine/node/Actions.h"

namespace game {

// Marks the percent actions of both bars, so that they can be stopped without touching others.
constexpr int tag_percent = 77;

Ref<Action> CommonBarQuest::percentTo(double seconds, double target)
{
	// The start is read from the bar inside this function, not when percentTo is called, so the
	// move begins where the bar then stands.
	return change(seconds, [target](Node &node) -> Progress {
		auto &bar = static_cast<ProgressBar &>(node);
		return [&bar, from = bar.getPercent(), target](double fraction) { bar.setPercent(lerp(from, target, fraction)); };
	});
}

void CommonBarQuest::initComponent(const Ref<ProgressBar> &baseBar, const Ref<ProgressBar> &coverBar)
{
	baseBar_ = baseBar;
	coverBar_ = coverBar;
	flash_ = make<Sprite>("progressbar_unit_white");
	// Anchored at its right edge, it reaches from the old end back to the new one.
	flash_->setAnchorPoint({1, 0.5});
	flash_->setVisible(false);
	coverBar->addChild(flash_, 1);
	light_ = make<Sprite>("fx_glow_white");
	light_->setBlendFunc(Blend::additive());
	coverBar->addChild(light_, 2);
}

void CommonBarQuest::initBarPercent(double rate)
{
	// percent rounds up: a rate of 0.004 still shows 1 percent, not an empty bar.
	target_ = percent(rate);
	// Stopping the base's action also drops its arrival callback, which would have cleared this;
	// left true, the base would never chase again.
	isChasing_ = false;
	flash_->setVisible(false);
	for (auto &bar : {baseBar_, coverBar_}) {
		bar->stopActionByTag(tag_percent);
		bar->setPercent(target_);
	}
	lightEnd(0);
}

void CommonBarQuest::setBarPercent(double rate)
{
	// Comes first, because it needs the cover's percent from before this move.
	flashLost(percent(rate));
	target_ = percent(rate);
	coverBar_->stopActionByTag(tag_percent);
	coverBar_->run(percentTo(coverDuration, target_), tag_percent);
	lightEnd(coverDuration);
	if (!isChasing_)
		chase();
}

// A base that is on its way isn't held up by further blows; it goes on from where it arrives.
void CommonBarQuest::chase()
{
	isChasing_ = true;
	// Say the base is heading for 60 when a blow sets the target to 40: it arrives, finds its aim
	// of 60 outdated and sets off again for 40. The life check keeps the callback off a bar that
	// is already gone.
	auto arrived = call([this, life = life(), aim = target_] {
		if (life.expired())
			return;
		isChasing_ = false;
		if (aim != target_)
			chase();
	});
	baseBar_->run(sequence({percentTo(baseDuration, target_), arrived}), tag_percent);
}

// A full bar and an empty one have no end to be seen.
void CommonBarQuest::lightEnd(double seconds)
{
	constexpr double width = 14, higher = 1.6;
	Size bar = coverBar_->getContentSize();
	light_->setContentSize(width, bar.height * higher);
	light_->setVisible(target_ > 0 && target_ < 100);
	light_->stopAllActions();
	// On a bar 200 wide, a target of 40 puts the light at x = 80.
	light_->run(moveTo(seconds, {bar.width * target_ / 100, bar.height / 2}));
}

void CommonBarQuest::flashLost(double to)
{
	double from = coverBar_->getPercent();
	flash_->stopAllActions();
	// Gains don't flash, nor does a fall to zero. From 80 to 50 on a bar 200 wide, the flash is 60
	// wide with its right edge at 160.
	flash_->setVisible(to > 0 && to < from);
	if (!flash_->isVisible())
		return;
	Size bar = coverBar_->getContentSize();
	flash_->setContentSize(bar.width * (from - to) / 100, bar.height);
	flash_->setPosition(bar.width * from / 100, bar.height / 2);
	flash_->setOpacity(255);
	flash_->run(sequence({delay(0.08), fadeOut(0.2), hide()}));
}

} // namespace game
