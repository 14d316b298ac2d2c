/*
 * Shows a rival's power as a bar of one segment with the next one beneath, and plays its loss.
 * show() sets everything at once and keeps the state in shown_; runTo() starts from that state and
 * goes segment by segment to the new one, with show() for each stop and strike() and countDown()
 * for the movement. setRival() has to come first, because the number of segments is looked up by
 * duelID_. The free functions fill the head and name around the bar.
 */
#include "app/game/commonView/teams/RivalBar.h"

#include "app/common/helpers/numberTexts.h"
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

// 150 of 600 gives 25. A power without a maximum, as before the first show(), counts as empty
// instead of dividing by zero.
double percentOf(const DuelPower &power)
{
	return power.maxPower > 0 ? std::clamp(100.0 * double(power.leftPower) / double(power.maxPower), 0.0, 100.0) : 0;
}

// Moves a bar evenly between two percents: from 80 to 20 it stands at 50 halfway. The cast isn't
// checked, so this may run on a ProgressBar only.
Ref<Action> runDown(double seconds, double from, double to)
{
	return change(seconds, [=](Node &node) -> Progress {
		return [&node, from, to](double part) { static_cast<ProgressBar &>(node).setPercent(from + (to - from) * part); };
	});
}

} // namespace

// With 5 segments, index 2 leaves 3 and index 5 leaves none. An endless rival goes beyond his
// list, where the difference would be negative, so it stops at 0.
int64_t RivalBar::segmentsLeft(int64_t powerIdx) const
{
	return std::max<int64_t>(int64_t(DuelRead::rival_get_duelPower(duelID_).size()) - powerIdx, 0);
}

void RivalBar::setRival(int duelID)
{
	duelID_ = duelID;
	std::string frame = DuelRead::rival_get_frames(duelID).bar;
	child("bgBarRivalHP")->setVisible(!frame.empty());
	if (!frame.empty())
		child<Sprite>("bgBarRivalHP")->setSpriteFrame(frame, false);
}

void RivalBar::show(const DuelPower &power)
{
	shown_ = power;
	int64_t left = segmentsLeft(power.powerIdx);
	double percent = percentOf(power);
	for (const char *bar : {"barCurr", "barShadow"}) {
		// A shadow still running from an earlier strike would otherwise go on and overwrite the
		// percent set here.
		child<ProgressBar>(bar)->stopAllActions();
		child<ProgressBar>(bar)->setPercent(percent);
	}
	child<ProgressBar>("barCurr")->loadTexture(DuelRead::Misc_getPowerBarSpriteFrameName(power.powerIdx));
	// The next segment already has the picture that barCurr will get once the index has moved on
	// by one.
	child<ProgressBar>("barNext")->loadTexture(DuelRead::Misc_getPowerBarSpriteFrameName(power.powerIdx + 1));
	// An endless rival has a next segment even when none of his list is left.
	bool hasNext = left > 0 || DuelRead::rival_get_isEndless(duelID_);
	child<ProgressBar>("barNext")->setPercent(hasNext ? 100 : 0); // the trough is its own
	// The edge marks where the filling ends, so a full or an empty bar has none.
	child("edge")->setVisible(percent > 0 && percent < 100);
	auto bar = child<ProgressBar>("barCurr");
	// A bar 200 wide at 25 percent is filled for 50: the edge is 50 left of its right end if it
	// fills from there, otherwise 50 right of its left end.
	double filled = bar->getContentSize().width * percent / 100;
	child("edge")->setPositionX(bar->getDirection() == ProgressBar::fromRight ? bar->box().right() - filled
																			  : bar->box().x + filled);
	child<Label>("labRivalHPNum")->setString(groupThousands(power.leftPower) + "/" + groupThousands(power.maxPower));
	child<Label>("labRivalPowerCount")->setString("x" + std::to_string(left));
	child("nodeRivalPowerCount")->setVisible(left > 0);
}

// A flash over what he had; what he has lost follows more slowly.
void RivalBar::strike(double seconds, double from, double to)
{
	constexpr double flash = 0.05;
	// barCurr isn't touched here: the caller has already put it at its new value, and flash and
	// shadow cover the difference.
	child<ProgressBar>("barFlash")->setPercent(from);
	child("barFlash")->run(sequence({engine::show(), delay(flash), hide()}));
	child("barShadow")->run(runDown(seconds, from, to));
}

// The number of segments to come: the former one sinks, and the one that is shown comes from above.
void RivalBar::countDown(int64_t from, double seconds)
{
	constexpr double height = 16;
	auto count = child<Label>("labRivalPowerCount"), former = child<Label>("labFormerCount");
	// The height is reckoned from the parent and not from the label, which an earlier countDown
	// may have left between two places. Only x can be taken from the label, as it doesn't change.
	Point home{count->getPosition().x, child("nodeRivalPowerCount")->getContentSize().height / 2};
	child("nodeRivalPowerCount")->setVisible(from > 0);
	former->setString("x" + std::to_string(from));
	for (auto [label, start, end] : {std::tuple(count, height, 0.0), {former, 0.0, -height}}) {
		// This also ends fades of an earlier call, so the new fades have to start after the loop.
		label->stopAllActions();
		label->setPosition(home.x, home.y + start);
		label->run(moveTo(seconds, {home.x, home.y + end}));
	}
	count->setOpacity(0);
	count->run(fadeIn(seconds));
	former->setOpacity(255);
	former->run(fadeOut(seconds));
}

Tab RivalBar::tabRunTo(const DuelPower &power, std::function<void(int64_t)> emptied)
{
	return flow(this, &RivalBar::runTo, power, emptied);
}

// The power and the callback are taken by value, since a coroutine goes on after its caller's
// variables are gone.
Flow<> RivalBar::runTo(Context &, DuelPower to, std::function<void(int64_t)> emptied)
{
	if (to == shown_)
		co_return;
	auto segments = DuelRead::rival_get_duelPower(duelID_);
	// From index 3 to 53 only the last 20 are played, 33 to 52, and emptied() hears of those
	// alone. An index that goes back gives 0, and just the final strike is played.
	int64_t crossed = std::clamp<int64_t>(to.powerIdx - shown_.powerIdx, 0, 20); // of an endless rival the last ones
	// Each lost segment takes two steps and the final strike one. With 2 lost a step is 1/6, and
	// the 5 steps last 5/6 of a second; with none lost it is half a second.
	double step = 1 / double(2 * crossed + 2);
	for (int64_t powerIdx = to.powerIdx - crossed; powerIdx < to.powerIdx; powerIdx++) {
		child<ProgressBar>("barCurr")->setPercent(0);
		child("edge")->setVisible(false);
		// shown_ still holds the state before the loss, although barCurr is already at 0. In later
		// rounds it is the full segment from the show() below.
		strike(step, percentOf(shown_), 0);
		co_await g_t::delay(step);
		if (emptied)
			emptied(powerIdx);
		DuelPower next;
		next.place(segments, powerIdx + 1, 0);
		// Whatever is left in the end, a segment comes up full, and the next round or the final
		// strike takes from it.
		next.leftPower = next.maxPower;
		show(next);
		// show() has already written the new number; the former one is passed here so that it can
		// sink away beside it.
		countDown(segmentsLeft(powerIdx), step);
		co_await g_t::delay(step);
	}
	// Has to be read before show(), which replaces shown_. The strike in turn has to follow
	// show(), which would stop the shadow.
	double from = percentOf(shown_);
	show(to);
	strike(step, from, percentOf(to));
	co_await g_t::delay(step);
	child("nodeRivalPowerCount")->setVisible(segmentsLeft(to.powerIdx) > 0);
}

void showRivalName(const View &on, int duelID, int64_t powerIdx)
{
	std::string frame = DuelRead::rival_get_frames(duelID).head;
	// Layouts differ: what is looked up with find() may be missing and is then passed over. A
	// rival without a frame of his own leaves the border as it is.
	if (auto border = on.node.find<Sprite>("iconLookBox"); border && !frame.empty())
		border->setSpriteFrame(frame, false);
	on.child<Sprite>("iconRivalHead")
		->setSpriteFrame(resourceRead::getAvatarHeadL(DuelRead::rival_get_duelAvatar(duelID, powerIdx)), false);
	setLocalString(on.child<Label>("labRivalName"), DuelRead::rival_get_duelName(duelID, powerIdx));
	if (auto title = on.node.find<Sprite>("imgName")) {
		std::string picture = DuelRead::rival_get_duelNamePic(duelID, powerIdx);
		// Picture and label take turns, so the name is seen once. On a layout without imgName the
		// label stays as it is.
		title->setVisible(!picture.empty());
		on.child("labRivalName")->setVisible(picture.empty());
		if (!picture.empty())
			title->setSpriteFrame(picture, false);
	}
	if (auto element = on.node.find<Sprite>("imgIconCamp"))
		element->setSpriteFrame(gemRead::get_iconCamp(DuelRead::rival_get_duelFaction(duelID, powerIdx)), false);
}

RivalBar *showRival(const View &on, int duelID, int64_t powerIdx, const DuelPower &power)
{
	showRivalName(on, duelID, powerIdx);
	// The bar is given back so that the caller can later let it run down with tabRunTo().
	auto bar = on.child("barRival")->as<RivalBar>();
	bar->setRival(duelID);
	bar->show(power);
	return bar;
}

} // namespace game
