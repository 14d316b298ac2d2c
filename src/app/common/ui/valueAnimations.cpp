/*
 * Moves a bar, a bar over several levels or a number label towards a new value. Each is a Tab of
 * two parts: "s1" runs the tween, and "final" sets the exact end and then calls back, whatever
 * step was shown last. The play functions run such a Tab in gUIContext under a key, by which the
 * stop functions end it. The press effect stands apart: it runs scale actions on the node itself.
 */
#include "app/common/ui/valueAnimations.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/tabAction.h"
#include "app/game/gameFlow/UIContext.h"
#include "engine/node/Actions.h"

namespace game::UIUtil {

// --- to another percentage

Tab tabBarIncreaseAction(const BarIncrease &info, PercentUpdate update)
{
	if (!info.bar)
		return g_t::delay();
	double start = info.startPercent.value_or(info.bar->getPercent());
	// The way to go sets the time if none is given: from 20 to 70 takes 0.5 seconds, and with a
	// speed of 2 it takes 0.25. The speed divides a given time as well.
	double seconds = info.time.value_or(std::abs(info.toPercent - start) / 100) / info.speed;
	auto show = [bar = info.bar, update](double percent) {
		if (!bar)
			return;
		bar->setPercent(percent);
		if (update)
			update(percent);
	};
	return Tab{{"s1", [=](vandoContext &c) { c.call("tween", g_t::tween(show, start, info.toPercent, seconds)); }},
			   {"final", [info] {
					if (!info.bar)
						return;
					info.bar->setPercent(info.toPercent);
					if (info.finishCallback)
						info.finishCallback();
				}}};
}

void playBarIncreaseAction(const BarIncrease &info, PercentUpdate update, const std::string &key)
{
	gUIContext->stop(barIncreaseTask);
	gUIContext->call(key, tabBarIncreaseAction(info, std::move(update)));
}

void stopBarIncreaseAction(const std::string &key)
{
	gUIContext->stop(key);
}

// --- over several levels

namespace {

// The change together with its callbacks. The flow and the "final" part share one, so both see the
// target level after it was cut to the highest.
struct Climb : BarChange {
	LevelUpdate update;
	std::function<void()> finished;

	// The level decides first, the value only within the same level: from level 3 to level 2
	// falls, whatever the values are.
	bool rises() const { return toLevel > startLevel || (toLevel == startLevel && toValue >= startValue); }
	double percentOf(double value, int level) const
	{
		// The end of one level is the start of the next, so 0 can be drawn as the full bar of the
		// level below.
		if (isLevelBarFull && value == 0 && level > minLevel)
			return 100;
		double full = levelValue(level);
		return full > 0 ? 100 * value / full : 0;
	}
	void show(double value, int level) const
	{
		if (!bar)
			return;
		bar->setPercent(percentOf(value, level));
		if (update)
			update(value, levelValue(level), level);
	}
};

// Each round tweens one level, up to its full value or down to 0, and the last one to toValue.
// With 100 for level 1 and 200 for the others, going from 50 at level 1 to 150 at level 3 takes
// 0.5, 1 and 0.75 seconds.
Flow<> climb(vandoContext &, std::shared_ptr<const Climb> way)
{
	bool rises = way->rises();
	double value = way->startValue;
	for (int level = way->startLevel;;) {
		double full = way->levelValue(level), target = level == way->toLevel ? way->toValue : rises ? full : 0;
		double share = full > 0 ? std::abs(target - value) / full : 0;
		auto show = [way, level](double now) { way->show(now, level); };
		// std::clamp needs minTime to be no larger than maxTime.
		co_await g_t::tween(show, value, target, std::clamp(share, way->minTime, way->maxTime));
		level += rises ? 1 : -1;
		// Asked after the wait, in which the bar may have gone.
		if (!way->bar || (rises ? level > way->toLevel : level < way->toLevel))
			co_return;
		// Nothing is tweened at the highest level. With a maxLevel of 10, the listener gets 0, the
		// full value of level 9 and level 10, and "final" fills the bar.
		if (rises && level >= way->maxLevel) {
			if (way->update)
				way->update(0, way->levelValue(way->maxLevel - 1), way->maxLevel);
			co_return;
		}
		// A rising bar enters the next level empty, a falling one enters it full.
		value = rises ? 0 : way->levelValue(level);
	}
}

} // namespace

Tab tabBarChangeAction(const BarChange &info, LevelUpdate update, std::function<void()> finished)
{
	auto way = std::make_shared<Climb>(Climb{info, std::move(update), std::move(finished)});
	way->toLevel = std::min(info.toLevel, info.maxLevel);
	bool stays = way->toLevel == way->startLevel && way->toValue == way->startValue;
	// With nothing to move, the Tab is a mere delay: neither update nor finished is called.
	if (!info.bar || stays || (way->rises() && way->startLevel >= way->maxLevel))
		return g_t::delay();
	return Tab{
		{"s1", [way](vandoContext &c) { c.call("climb", flow([way](vandoContext &inner) { return climb(inner, way); })); }},
		{"final", [way] {
			 if (!way->bar)
				 return;
			 way->bar->setPercent(way->toLevel >= way->maxLevel ? 100 : way->percentOf(way->toValue, way->toLevel));
			 if (way->finished)
				 way->finished();
		 }}};
}

void playBarChangeAction(const BarChange &info, LevelUpdate update, std::function<void()> finished, const std::string &key)
{
	gUIContext->stop(key);
	gUIContext->call(key, tabBarChangeAction(info, std::move(update), std::move(finished)));
}

void stopBarChangeAction(const std::string &key)
{
	if (gUIContext) // it ended before, and the bar with it
		gUIContext->stop(key);
}

// --- a number

static void showNumber(const LabelRoll &info, double number)
{
	if (!info.labNode)
		return;
	info.labNode->as<RolledNumber>()->curRealNum = number;
	if (info.showNumFunc)
		info.showNumFunc(number);
	else
		info.labNode->setString(info.isIndentation ? ZadaDConvertNumberWithIndentation(number) : numberText(number));
}

Tab tabLabelNumRollAction(const LabelRoll &info)
{
	if (!info.labNode)
		return g_t::delay();
	return Tab{{"s1",
				[info](vandoContext &c) {
					// Numbers are rounded up and shown only when they pass the last one: 3.2 and
					// 3.9 both give 4, and the label is set once. As last starts at 0, a number of
					// zero or less appears only through "final".
					auto roll = [info, &c, last = 0.0](double number) mutable {
						if (!info.labNode)
							c.stop(); // nobody waits for what isn't seen
						else if (double whole = std::ceil(number); whole > last)
							showNumber(info, last = whole);
					};
					c.call("tween", g_t::tween(roll, info.num, info.numTo, info.rollTime));
				}},
			   {"final", [info] {
					showNumber(info, info.numTo);
					if (info.finishFunc)
						info.finishFunc();
				}}};
}

void playLabelAddAction(const LabelRoll &info, const std::string &key)
{
	gUIContext->stop(key);
	gUIContext->call(key, tabLabelNumRollAction(info));
}

void stopLabelAddAction(const std::string &key)
{
	gUIContext->stop(key);
}

// --- a press

void playButtonAction(const Ref<Node> &node, TouchPhase phase, const PressAction &options)
{
	if (!node || phase == TouchPhase::moved)
		return;
	double rest = options.defaultScale != 0 ? options.defaultScale : 1;
	// Height to width as the node has it now, so that an uneven scale survives: -1 by 0.8 gives
	// 0.8, and with a rest of -1 it is set to -1 by 0.8 again.
	double upright =
		node->getScaleX() != 0 ? node->getScaleY() / std::abs(node->getScaleX()) : 1; // a mirrored one isn't turned over
	double height = std::abs(rest) * upright;
	// A new press starts from the size at rest, and a cancelled one snaps back to it. A release
	// springs back from the pressed size below.
	if (phase != TouchPhase::ended)
		node->setScale(rest, height);
	if (phase == TouchPhase::cancelled)
		return;
	if (options.callBack && phase == TouchPhase::ended)
		options.callBack();
	// The callback may have removed the node.
	if (!node || !node->getParent())
		return;
	if (phase == TouchPhase::ended) {
		node->run(scaleTo(options.upTime, rest, height));
		return;
	}
	// A scaleValue of 1.15 gives 0.85 just as 0.85 does, so either makes the node smaller.
	double pressed = 1 - std::abs(1 - options.scaleValue);
	node->run(sequence({scaleTo(options.downTime, rest * pressed, height * pressed), call([done = options.callBack] {
							if (done)
								done();
						})}));
}

} // namespace game::UIUtil
