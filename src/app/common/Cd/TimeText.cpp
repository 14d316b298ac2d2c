#include "app/common/Cd/TimeText.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/timeTexts.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

namespace game {

TimeText::TimeText(Node &label) : View(label), label_(dynamic_cast<Label &>(label))
{
	turnHourglassBeside(label);
}

void TimeText::setInfo(OnTime updateTextFun, OnTime updateTextCall)
{
	if (updateTextFun)
		updateTextFun_ = std::move(updateTextFun);
	updateTextCall_ = std::move(updateTextCall);
}

void TimeText::startCountdown(double seconds)
{
	countdown_ = seconds;
	endTimestamp_ = {};
	start();
}

void TimeText::startTimestamp(double serverTime)
{
	endTimestamp_ = serverTime;
	countdown_ = {};
	start();
}

double TimeText::getTimeNum() const
{
	return endTimestamp_ ? *endTimestamp_ - gTimeTrigger->serverTime() : countdown_.value_or(0);
}

void TimeText::updateTimeText(std::optional<double> seconds)
{
	double time = seconds ? *seconds : getTimeNum();
	if (updateTextFun_)
		updateTextFun_(time);
	else
		label_.setString(time > 0 ? ZadaDGetRemainTimeString(time) : "");
	if (updateTextCall_)
		updateTextCall_(time);
}

void TimeText::start()
{
	stop();
	if (getTimeNum() <= 0)
		return;
	updateTimeText();
	tickEverySecond();
}

void TimeText::stop()
{
	label_.setString("");
	stopTicking();
}

// On the director's clock: a label that is out of the scene for a while still counts.
void TimeText::tickEverySecond()
{
	stopTicking();
	timer_ = director().scheduler().schedule(*this, [this](double) { tick(); }, 1);
}

void TimeText::stopTicking()
{
	director().scheduler().unschedule(std::exchange(timer_, 0));
}

void TimeText::tick()
{
	if (countdown_)
		--*countdown_;
	updateTimeText();
	if (getTimeNum() > 0 || !isTicking())
		return;
	stopTicking();
	if (auto end = timeEndCallback_)
		end();
}

void STACdTimeText::setInfo(const Value &type, OnTime updateTextFun, OnTime updateTextCall)
{
	if (type)
		type_ = type;
	TimeText::setInfo(std::move(updateTextFun), std::move(updateTextCall));
}

void STACdTimeText::start()
{
	stop();
	double time = gCdMgr->getSTACdTime(type_);
	if (time <= 0)
		return;
	countdown_ = time;
	updateTimeText(time);
	tickEverySecond();
}

void STACdTimeText::stop()
{
	stopTicking();
	updateTimeText(0);
}

bool STACdTimeText::checkVisible() const
{
	const Node *at = &node;
	for (int i = 0; i <= 3 && at; i++, at = at->getParent())
		if (!at->isVisible())
			return false;
	return true;
}

void STACdTimeText::tick()
{
	if (!countdown_) { // started by a moment, like any other
		TimeText::tick();
		return;
	}
	double left = *countdown_ - 1;
	countdown_ = left;
	if (!checkVisible()) {
		stopTicking(); // what was shown last stays
		return;
	}
	updateTimeText(left);
	if (left <= 0)
		stopTicking();
}

} // namespace game
