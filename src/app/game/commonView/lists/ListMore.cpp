/*
 * Puts a text beyond one end of a list and calls a request function once the player has pulled the
 * list past that end and it springs back. The side comes from dragTipType or, without one, from
 * the direction the list grows in; place, pulled distance and wording follow from it. With a tip,
 * a pull is armed while the content moves and answered at the bounce.
 */
#include "app/game/commonView/lists/ListMore.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "engine/text/Label.h"

namespace game {

namespace {

constexpr double armedAt = 55; // points beyond the end

} // namespace

ListMore::ListMore(commonScrollView &of, std::function<void()> requestHandler, bool hasTip, std::optional<double> room,
				   std::optional<int> dragTipType)
	: ListPart(of), requestHandler_(std::move(requestHandler)), room_(room), dragTipType_(dragTipType)
{
	of.view().setBounceEnabled(true);
	if (!hasTip)
		return;
	labelTip_ = make<Label>("", 20);
	labelTip_->setTextColor({242, 205, 70});
	labelTip_->setAnchorPoint({0.5, 0});
	of.view().addChild(labelTip_);
}

void ListMore::setHasMore(bool hasMore)
{
	hasMore_ = hasMore;
	onRest();
}

double ListMore::tipRoom() const
{
	constexpr double line = 40, column = 50;
	return room_.value_or(list.isHorizontal() ? column : line);
}

// Room is kept only for a tip at the end the list grows to; one at the other end gets none.
double ListMore::roomAtEnd() const
{
	return labelTip_ && bounceAtEnd() == farEnd() ? tipRoom() : 0;
}

// Just beyond the last record, or before the first one, where a pull shows it.
void ListMore::onLayout()
{
	if (!labelTip_)
		return;
	auto record = list.span(bounceAtEnd() == farEnd() ? list.size() - 1 : 0);
	// In a vertical list with 40 points of room, a low end at 0 puts the label at -40, and a high
	// end at 1000 puts it at 1000.
	double at = isEndLow() ? record.low - tipRoom() : record.high;
	Size view = list.view().getContentSize();
	labelTip_->setPosition(list.isHorizontal() ? Point{at + tipRoom() / 2, view.height / 2} : Point{view.width / 2, at});
	labelTip_->setDimensions(list.isHorizontal() ? tipRoom() : 0, 0);
	onRest();
}

ScrollEvent ListMore::bounceAtEnd() const
{
	switch (dragTipType_.value_or(gScrollViewDragTipType::none)) {
	case gScrollViewDragTipType::top: return ScrollEvent::bouncedTop;
	case gScrollViewDragTipType::bottom: return ScrollEvent::bouncedBottom;
	case gScrollViewDragTipType::left: return ScrollEvent::bouncedLeft;
	case gScrollViewDragTipType::right: return ScrollEvent::bouncedRight;
	default: return farEnd();
	}
}

ScrollEvent ListMore::farEnd() const
{
	switch (list.options().nodeDirection) {
	case gScrollViewNodeDirection::top: return ScrollEvent::bouncedBottom;
	case gScrollViewNodeDirection::left: return ScrollEvent::bouncedRight;
	case gScrollViewNodeDirection::right: return ScrollEvent::bouncedLeft;
	default: return ScrollEvent::bouncedTop;
	}
}

bool ListMore::isEndLow() const
{
	return bounceAtEnd() == ScrollEvent::bouncedBottom || bounceAtEnd() == ScrollEvent::bouncedLeft;
}

// Positive once the view shows something past the end: an inner height of 1000 with shown.high at
// 1060 gives 60, enough to arm.
double ListMore::pulled() const
{
	auto shown = list.shown();
	Size inner = list.view().getInnerContainerSize();
	return isEndLow() ? -shown.low : shown.high - (list.isHorizontal() ? inner.width : inner.height);
}

void ListMore::onScroll(ScrollEvent event)
{
	if (event == ScrollEvent::containerMoved) {
		if (!labelTip_ || isArmed_ || pulled() <= armedAt)
			return;
		isArmed_ = true;
		if (hasMore_)
			setLocalString(labelTip_, i18nt("common_text_084"));
	} else if (event == bounceAtEnd()) {
		// Read and cleared in one go, so a pull asks at most once; without a tip each bounce at
		// this end counts as a pull.
		bool wasPulled = std::exchange(isArmed_, false) || !labelTip_, asks = hasMore_ && wasPulled;
		// This rewrites the label, so the horizontal text has to come after it.
		onRest();
		if (labelTip_ && asks && list.isHorizontal()) // until it has come to rest
			setLocalString(labelTip_, i18nt("向左拉取获得更多"));
		// Called last and from a copy, so the function stays alive even if it destroys this part.
		if (auto request = requestHandler_; asks && request)
			request();
	}
}

void ListMore::onRest()
{
	if (!labelTip_)
		return;
	if (list.size() == 0) { // there is no last record to stand beside
		Size view = list.view().getContentSize();
		labelTip_->setPosition(view.width / 2, view.height / 2);
	}
	const char *text = "common_text_085";
	if (hasMore_)
		text = bounceAtEnd() == ScrollEvent::bouncedBottom  ? "common_text_089"
			   : bounceAtEnd() == ScrollEvent::bouncedTop   ? "common_text_074"
			   : bounceAtEnd() == ScrollEvent::bouncedRight ? "向右边拉取获得更多"
															: "向左边拉取获得更多";
	// While more may come, an empty list shows no text.
	if (hasMore_ && list.size() == 0)
		labelTip_->setString("");
	else
		setLocalString(labelTip_, i18nt(text));
}

} // namespace game
