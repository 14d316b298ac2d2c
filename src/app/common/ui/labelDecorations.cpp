/*
 * Fits text that is too long into a given width, either by cutting it or by moving it. Both views
 * sit on a label and get each new text through onSetString(). One converts the text to the width
 * and notes whether it was cut; the other passes the text on to the label, measures it and starts
 * its movement again.
 */
#include "app/common/ui/labelDecorations.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/textFitting.h"
#include "engine/node/Actions.h"

#include <cmath>

namespace game {

LabelOmission::LabelOmission(Node &label) : View(label), label_(dynamic_cast<Label &>(label))
{
	label_.setOverflow(Overflow::none); // it neither wraps nor gets smaller instead
	label_.setWrap(false);
	onSetString(label_.getString()); // it isn't the label's view yet
}

void LabelOmission::setLimitWidth(double width)
{
	width_ = width;
	label_.setString(label_.getString());
}

bool LabelOmission::onSetString(const std::string &text)
{
	double width = width_.value_or(std::floor(label_.getDimensions().width));
	// Without a width or a text nothing is converted, and isCut_ falls back to false.
	isCut_ = width > 0 && !text.empty() && ZadaDConvertOmissionText(label_, width, text).isCut;
	return width > 0 && !text.empty();
}

scrollLabel::scrollLabel(Node &label) : View(label), label_(dynamic_cast<Label &>(label)), home_(label.getPositionX())
{
	Rect box = label_.box();
	HAlign align = label_.getDefinition().hAlign;
	double side = align == HAlign::left ? 0 : align == HAlign::right ? 1 : 0.5;
	label_.setOverflow(Overflow::none);
	// Without fixed dimensions the content size follows the text, and scroll() needs that to see
	// how much is too wide.
	label_.setDimensions(0, 0);
	label_.setAnchorPoint({side, label_.getAnchorPoint().y}); // a text that fits stands as it is aligned
	home_ = box.x + side * box.width;
	label_.setPositionX(home_);
}

void scrollLabel::start(double width, double speed)
{
	width_ = width;
	speed_ = speed;
	scroll();
}

void scrollLabel::setScrollType(Type type)
{
	// The old type is compared after the new one is stored, so asking for the same type again
	// doesn't restart the movement.
	if (std::exchange(type_, type) != type)
		scroll();
}

bool scrollLabel::onSetString(const std::string &text)
{
	label_.setString(text); // goes to the label itself: see View::onSetString
	scroll();
	return true;
}

bool scrollLabel::startsAtRight() const
{
	HAlign align = label_.getDefinition().hAlign;
	return align == HAlign::right || (align != HAlign::left && VellDFIsRA());
}

void scrollLabel::scroll()
{
	constexpr double rest = 1;
	label_.stopAllActions();
	label_.setPositionX(home_);
	double way = label_.getContentSize().width - width_;
	if (way <= 0 || type_ == Repeat)
		return;
	double side = startsAtRight() ? 1 : -1, seconds = way / speed_;
	double anchor = label_.getAnchorPoint().x;
	// With a centred text of 400 in a window of 300, way is 100: read from the left, it starts at
	// home_ + 50 and ends at home_ - 50.
	label_.setPositionX(home_ + way * (side < 0 ? anchor : anchor - 1)); // where reading begins
	Point start = label_.getPosition();
	auto there = moveBy(seconds, {side * way, 0});
	if (type_ == RepeatReset)
		label_.run(forever(sequence({place(start), there})));
	else
		label_.run(forever(sequence({delay(rest), there, delay(rest), moveBy(seconds, {-side * way, 0})})));
}

scrollLabel &ZadaDCreateScrollLabel(const Ref<Label> &label, double width, double speed)
{
	scrollLabel *running = label->as<scrollLabel>();
	running->start(width, speed);
	return *running;
}

} // namespace game
