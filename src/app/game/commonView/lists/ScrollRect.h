#pragma once

#include "app/constdef/ScrollRectDef.h"
#include "engine/node/View.h"

namespace game {

// Moves a large content within its node, the view: elastic or stopped at the edges, coasting after a drag,
// springing back. It clips nothing and knows no fingers; ScrollMap has those.
//
// The offset is the content's point at the view's lower-left corner, in points of the screen.
class ScrollRect : public View {
public:
	explicit ScrollRect(Node &view);

	void addContentView(const Ref<Node> &content) { contentContainer->addChild(content); }
	void setContainerSize(Size size); // unscaled
	Size getContainerSize() const { return contentContainer->getContentSize(); }

	void setMovementType(int type)
	{
		movementType_ = type <= gMovementType::Elastic ? gMovementType::Elastic : gMovementType::Clamped;
	}
	int getMovementType() const { return movementType_; }
	void setElasticity(double seconds) { elasticity_ = std::max(0.0, seconds); } // in which it springs back
	double getElasticity() const { return elasticity_; }
	// the speed left after a second; 0: no coasting
	void setScrollDecelerationRate(double rate) { decelerationRate_ = std::max(0.0, rate); }
	double getScrollDecelerationRate() const { return decelerationRate_; }
	bool hasInertia() const { return decelerationRate_ > 0; }
	void setScrollHorizontal(bool on) { scrollHorizontal_ = on; }
	void setScrollVertical(bool on) { scrollVertical_ = on; }
	void setHorizontalElasticWidth(double width) { elastic_.x = width; } // how far it can be pulled beyond an edge
	void setVerticalElasticHeight(double height) { elastic_.y = height; }
	virtual double getHorizontalElasticWidth() const { return elastic_.x; }
	virtual double getVerticalElasticHeight() const { return elastic_.y; }

	void setScrollOffset(Point offset);
	Point getScrollOffset() const { return scrollOffset_; }
	void setScrollContentCallback(std::function<void(Node &content)> callback) { moved_ = std::move(callback); }
	virtual void stop(); // where it is

	const Ref<Node> contentContainer = make<Node>(); // its scale is the zoom

protected:
	void onResize() override; // what stood in the view's middle stays there, as far as the edges let it
	void computeOffsetBounds() { highBounds_ = highBoundsAt(contentContainer->getScale()); }
	Point highBoundsAt(double scale) const; // the low ones are 0
	Point draggedOffset(Point way) const;   // since the drag's start
	void beginDrag(Point finger);
	void letGo(Point velocity);
	void startUpdate();
	virtual void onUpdate(double seconds);
	virtual bool isAtRest() const;
	double speed() const { return (velocity_ + springBackVelocity_).length(); } // of what glides by itself

	Point startPosition_, touchStartPosition_; // the offset and the finger, when the drag began
	Point scrollOffset_, highBounds_, velocity_, springBackVelocity_;
	bool scrollHorizontal_ = true, scrollVertical_ = true;

private:
	void applyScrollInertia(double seconds);
	void springBack(double seconds);

	int movementType_ = gMovementType::Elastic;
	double elasticity_ = 0.1, decelerationRate_ = 0.135;
	Point elastic_{500, 600};
	Size viewSize_;
	Scheduler::Handle update_ = 0;
	std::function<void(Node &)> moved_;
};

} // namespace game
