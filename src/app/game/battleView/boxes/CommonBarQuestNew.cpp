/*
 * Shows a rate on two layers: the cover jumps after a short delay and the shadow slides after it.
 * setBarPercent first lets stopAction put both layers at the old aim in rate_, then stores the new
 * one and starts their actions.
 */
#include "app/game/battleView/boxes/CommonBarQuestNew.h"

#include "app/game/battleView/boxes/CommonBarQuest.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

namespace game {

// Both actions run on coverBar_; separate tags let stopAction end the delayed jump while the pulse
// goes on.
constexpr int tag_pulse = 78, tag_cover = 79;
constexpr double moment = 0.08;

CommonBarQuestNew::CommonBarQuestNew(Node &coverBar) : View(coverBar), coverBar_(static_cast<ProgressBar &>(coverBar))
{
	if (coverBar.getParent())
		baseBar_ = coverBar.getParent()->find<ProgressBar>(coverBar.getName() + "Shadow");
	flash_ = make<Sprite>("progressbar_unit_white");
	flash_->setAnchorPoint({1, 0.5});
	flash_->setVisible(false);
	coverBar.addChild(flash_, 1);
}

void CommonBarQuestNew::stopAction()
{
	flash_->stopAllActions();
	flash_->setVisible(false);
	coverBar_.stopActionByTag(tag_cover);
	coverBar_.setPercent(rate_);
	if (!baseBar_)
		return;
	baseBar_->stopAllActions();
	baseBar_->setOpacity(255);
	baseBar_->setPercent(rate_);
}

void CommonBarQuestNew::initBarPercent(double rate)
{
	rate_ = CommonBarQuest::percent(rate);
	stopAction();
	playCoverBarDying();
}

void CommonBarQuestNew::setBarPercent(double rate)
{
	if (rate_ < 0)
		return initBarPercent(rate);
	stopAction();
	double to = CommonBarQuest::percent(rate);
	// Must come before rate_ changes, since the lost part is the old rate less the new one.
	flashLost(to);
	rate_ = to;
	playCoverBarDying();
	coverBar_.run(sequence({delay(moment), call([this] { coverBar_.setPercent(rate_); })}), tag_cover);
	if (!baseBar_)
		return;
	// Waits 0.16 s, slides for 0.24, rests for 0.16 and fades in 0.08.
	baseBar_->run(sequence({delay(2 * moment), CommonBarQuest::percentTo(3 * moment, to), delay(2 * moment), fadeOut(moment)}));
}

void CommonBarQuestNew::flashLost(double to)
{
	if (to >= rate_)
		return;
	Size bar = coverBar_.getContentSize();
	// On a bar 200 wide, a fall from 80 to 50 gives a flash 60 wide with its right edge at 160.
	flash_->setContentSize(bar.width * (rate_ - to) / 100, bar.height);
	flash_->setPosition(bar.width * rate_ / 100, bar.height / 2);
	flash_->setOpacity(127);
	flash_->setVisible(true);
	flash_->run(sequence({fadeIn(moment), fadeOut(moment), hide()}));
}

void CommonBarQuestNew::playCoverBarDying()
{
	constexpr Color low{255, 120, 90}, dark{153, 72, 54};
	bool isDying = rate_ > 0 && rate_ <= 25;
	// An unchanged state returns here, so a further blow does not restart a running pulse.
	if (isDying == std::exchange(isDying_, isDying))
		return;
	coverBar_.stopActionByTag(tag_pulse);
	coverBar_.setColor(isDying ? low : Color{});
	if (isDying)
		coverBar_.run(forever(sequence({tintTo(0.2, dark), tintTo(0.2, low)})), tag_pulse);
}

} // namespace game
