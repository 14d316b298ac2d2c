/*
 * Shows what a rival has left as a bar for one segment and a count of those after it, and runs it
 * down after a blow. setRival has to come before show, since the segments are read by duelID_.
 * show puts a state up at once and keeps it in shown_, from which runTo starts the next run,
 * calling show again for the segments it crosses. showRival puts name, head and bar on a screen in
 * the order they need.
 */
#include "app/game/duel/RivalBar.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game {

using battle::DuelPower;

namespace {

double percentOf(const DuelPower &power)
{
	// A segment of no size counts as empty, which also avoids a division by zero.
	return power.maxPower > 0 ? std::clamp(100.0 * double(power.leftPower) / double(power.maxPower), 0.0, 100.0) : 0;
}

Ref<Action> runDown(double seconds, double from, double to)
{
	return change(seconds, [=](Node &node) -> Progress {
		return [&node, from, to](double part) { static_cast<ProgressBar &>(node).setPercent(from + (to - from) * part); };
	});
}

} // namespace

int64_t RivalBar::segmentsLeft(int64_t powerIdx) const
{
	return std::max<int64_t>(int64_t(DuelRead::rival_get_duelPower(duelID_).size()) - powerIdx, 0);
}

void RivalBar::show(const DuelPower &power)
{
	shown_ = power;
	int64_t left = segmentsLeft(power.powerIdx);
	for (const char *bar : {"barCurr", "barShadow"}) {
		child<ProgressBar>(bar)->stopAllActions();
		child<ProgressBar>(bar)->setPercent(percentOf(power));
	}
	child<ProgressBar>("barCurr")->loadTexture(DuelRead::Misc_getPowerBarSpriteFrameName(power.powerIdx));
	child<ProgressBar>("barNext")->loadTexture(DuelRead::Misc_getPowerBarSpriteFrameName(power.powerIdx + 1));
	bool hasNext = left > 0 || DuelRead::rival_get_isEndless(duelID_);
	child<ProgressBar>("barNext")->setPercent(hasNext ? 100 : 0); // the trough is its own
	child<Label>("labRivalHPNum")->setString(std::to_string(power.leftPower) + "/" + std::to_string(power.maxPower));
	child<Label>("labRivalPowerCount")->setString("x" + std::to_string(left));
	child("labRivalPowerCount")->setVisible(left > 0);
}

Tab RivalBar::tabRunTo(const DuelPower &power, std::function<void(int64_t)> emptied)
{
	return flow(this, &RivalBar::runTo, power, emptied);
}

Flow<> RivalBar::runTo(Context &, DuelPower to, std::function<void(int64_t)> emptied)
{
	auto segments = DuelRead::rival_get_duelPower(duelID_);
	int64_t crossed = std::min<int64_t>(to.powerIdx - shown_.powerIdx, 20); // of an endless rival the last ones
	// Each crossed segment takes two steps and the last run one, so the whole stays below a
	// second: from segment 3 to 5 crossed is 2, a step 1/6 and the sum 5/6.
	double step = 1 / double(2 * std::max<int64_t>(crossed, 0) + 2);
	// A run from 3 to 100 starts at 80: the segments before that are neither shown nor told to
	// emptied.
	for (int64_t powerIdx = to.powerIdx - crossed; powerIdx < to.powerIdx; powerIdx++) {
		child<ProgressBar>("barCurr")->setPercent(0);
		child("barShadow")->run(runDown(step, percentOf(shown_), 0));
		co_await g_t::delay(step);
		if (emptied)
			emptied(powerIdx);
		DuelPower next;
		next.place(segments, powerIdx + 1, 0);
		next.leftPower = next.maxPower;
		show(next);
		co_await g_t::delay(step);
	}
	// Read before show(to), which overwrites shown_ and sets the shadow to its goal.
	double from = percentOf(shown_);
	// The loop tells of segments that were crossed, and a beaten rival's last one isn't; it is
	// told below, and not again if he was beaten already.
	bool isEmptied = to.isBeaten() && !shown_.isBeaten();
	show(to);
	child("barShadow")->run(runDown(step, from, percentOf(to)));
	co_await g_t::delay(step);
	if (isEmptied && emptied)
		emptied(to.powerIdx);
}

void showRivalName(const View &on, int duelID, int64_t powerIdx)
{
	on.child<Sprite>("iconRivalHead")
		->setSpriteFrame(resourceRead::getAvatarHeadL(DuelRead::rival_get_duelAvatar(duelID, powerIdx)), false);
	setLocalString(on.child<Label>("labRivalName"), DuelRead::rival_get_duelName(duelID, powerIdx));
	if (auto element = on.node.find<Sprite>("imgIconCamp"))
		element->setSpriteFrame(gemRead::get_iconCamp(DuelRead::rival_get_duelFaction(duelID, powerIdx)), false);
}

RivalBar *showRival(const View &on, int duelID, int64_t powerIdx, const DuelPower &power)
{
	showRivalName(on, duelID, powerIdx);
	auto bar = on.child("barRival")->as<RivalBar>();
	bar->setRival(duelID);
	bar->show(power);
	return bar;
}

} // namespace game
