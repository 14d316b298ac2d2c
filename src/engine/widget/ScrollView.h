#pragma once

#include "engine/layout/Panel.h"

#include <array>

namespace engine {

enum class ScrollEvent {
	dragBegan,
	containerMoved, // for every change of the content's position, also a jump's, and within that call
	dragEnded,
	autoScrollEnded, // the content has come to rest after a drag or a timed scroll, or has been stopped
	bouncedTop,      // the content springs back from beyond that end; only with bounce on
	bouncedBottom,
	bouncedLeft,
	bouncedRight,
	reachedTop, // by a drag, a coasting or a timed scroll
	reachedBottom,
	reachedLeft,
	reachedRight,
};

// A window on a larger content that the finger moves. Children added to the view go into the content.
//
// A drag along its axis takes the touch from the widget under the finger as soon as it is no tap any more, so an
// item of a list is either tapped or dragged. Who stops a list that glides taps on nothing either. Percentages: 0 shows the top
// or the left, 100 the bottom or the right. The content is never smaller than the view, and keeps its distance to the top when a
// size changes. The panel's background doesn't move with the content.
class ScrollView : public Panel {
public:
	enum Direction { none, vertical, horizontal, both };

	ScrollView();
	explicit ScrollView(Size size, Direction direction = vertical);
	const char *kind() const override { return "ScrollView"; }

	const Ref<Node> &getInnerContainer() const { return content_; }
	Size getInnerContainerSize() const { return content_->getContentSize(); }
	void setInnerContainerSize(Size size);
	Point getInnerContainerPosition() const { return content_->getPosition(); } // from the view's lower-left corner
	void setInnerContainerPosition(Point position) { content_->setPosition(position); }
	void addChild(const Ref<Node> &child, int z, std::string_view name = {}) override;
	using Node::addChild;
	void removeAllChildren() override;
	void setContentSize(Size size) override;
	using Node::setContentSize;

	void setDirection(Direction direction) { direction_ = direction; }
	Direction getDirection() const { return direction_; }
	void setBounceEnabled(bool bounce) { bounce_ = bounce; } // off unless set
	bool isBounceEnabled() const { return bounce_; }
	void setInertiaEnabled(bool inertia) { inertia_ = inertia; }
	bool isInertiaEnabled() const { return inertia_; }
	void setSoftEnds(bool soft) { softEnds_ = soft; } // true, as at first: content fades out towards a side where more follows
	bool hasSoftEnds() const { return softEnds_; }

	void jumpToTop() { jump({}, 0); }
	void jumpToBottom() { jump({}, 100); }
	void jumpToLeft() { jump(0, {}); }
	void jumpToRight() { jump(100, {}); }
	void jumpToPercentVertical(double percent) { jump({}, percent); }
	void jumpToPercentHorizontal(double percent) { jump(percent, {}); }
	void jumpToPercentBothDirection(Point percent) { jump(percent.x, percent.y); }
	// Evenly or slowing down; 0 seconds is a jump.
	void scrollToTop(double seconds, bool eased = true) { scroll({}, 0, seconds, eased); }
	void scrollToBottom(double seconds, bool eased = true) { scroll({}, 100, seconds, eased); }
	void scrollToLeft(double seconds, bool eased = true) { scroll(0, {}, seconds, eased); }
	void scrollToRight(double seconds, bool eased = true) { scroll(100, {}, seconds, eased); }
	void scrollToPercentVertical(double percent, double seconds, bool eased = true) { scroll({}, percent, seconds, eased); }
	void scrollToPercentHorizontal(double percent, double seconds, bool eased = true) { scroll(percent, {}, seconds, eased); }
	void scrollToPercentBothDirection(Point percent, double seconds, bool eased = true)
	{
		scroll(percent.x, percent.y, seconds, eased);
	}
	void stopScroll();
	double getScrolledPercentVertical() const;
	double getScrolledPercentHorizontal() const;
	bool isDragging() const { return dragging_; }
	bool isAutoScrolling() const { return timer_ != 0; }

	using EventCallback = std::function<void(ScrollView &, ScrollEvent)>;
	void addScrollEventListener(EventCallback callback) { callback_ = std::move(callback); } // one: the latest wins

protected:
	using Percent = std::optional<double>;
	void jump(Percent x, Percent y);
	void scroll(Percent x, Percent y, double seconds, bool eased);
	void scrollTo(Point position, double seconds, bool eased);
	virtual void tellScroll(ScrollEvent event);
	virtual void onContentChanged() {}      // see Node::onChildrenChanged
	virtual void letGo(Point velocity);     // after a drag, in points a second; the content goes on by itself
	virtual bool wheel(Point amount);       // in notches; whether it could move
	Point dragged() const { return drag_; } // how far the finger has gone since it landed

	void onTouch(TouchPhase phase, const Touch &touch) override;
	bool watchesTouches() const override { return true; }
	void onEnter() override;
	void onDispose() override;
	Ref<Node> makeClone() const override { return make<ScrollView>(); }
	void copyTo(Node &copy) const override;

public:
	Ref<Node> clone() const override;

private:
	class Content;
	struct Range {
		double low, high;
	};
	struct Axis { // of the moving content
		double velocity = 0;
		bool springing = false, bounced = false, atHigh = false; // bounced: its event is still to be sent
	};
	struct Sample {
		double time;
		Point finger;
	};
	bool goes(int axis) const { return (direction_ & (axis == 0 ? horizontal : vertical)) != 0; }
	Range range(int axis) const;
	Point atPercent(Percent x, Percent y) const;
	void resized(Size view, Size content);
	void startDrag(const Touch &touch, Point finger);
	void grab(Point finger);
	void drag(const Touch &touch);
	Point releaseVelocity() const;
	void coast(Point velocity);
	bool coastAxis(int axis, double &position, double seconds);
	void tick(double seconds);
	void stopTimer();
	void move(Point position); // for drags and running scrolls, not for jumps

	Ref<Node> content_;
	EventCallback callback_;
	Direction direction_ = vertical;
	bool bounce_ = false, inertia_ = true, softEnds_ = true, dragging_ = false, wheelHeard_ = false;
	Scheduler::Handle timer_ = 0;
	std::array<Axis, 2> axes_;
	struct Timed {
		Point from, to;
		double seconds = 0, elapsed = 0;
		bool eased = false;
	};
	std::optional<Timed> timed_;
	Point grabbed_, origin_, drag_; // where the finger and the content were when the drag began
	Point placed_;                  // where the content was put last; elsewhere: others have moved it
	std::vector<Sample> samples_;
};

} // namespace engine
