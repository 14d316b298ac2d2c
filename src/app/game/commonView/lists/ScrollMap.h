#pragma once

#include "app/game/commonView/lists/ScrollRect.h"
#include "engine/node/Touch.h"

#include <deque>

namespace game {

// A map that fingers pan and zoom, and that goes to a place when the game asks for it. Buttons on it work; a
// drag takes the finger from them.
//
//	auto map = child("nodeScroll")->as<ScrollMap>();
//	map->setMap(child("map"), {1000, 0});
//	map->setTouchEnabled(true);
//	map->scrollTo(place, 1, true, [this] { arrived(); });
class ScrollMap : public ScrollRect {
public:
	explicit ScrollMap(Node &view);

	// The usual way in: the node becomes the content. The margin of its picture, half at each side, is
	// seen only while the map is pulled beyond an edge.
	void setMap(const Ref<Node> &map, Point margin);
	void setTouchEnabled(bool enabled);
	bool isTouchEnabled() const { return listener_ != 0; }

	void setMinScale(double scale) { minScale_ = scale; } // at rest
	void setMaxScale(double scale) { maxScale_ = scale; }
	void setDragMinScale(double scale) { dragMinScale_ = scale; } // under the fingers
	void setDragMaxScale(double scale) { dragMaxScale_ = scale; }
	void setScaleEnabled(bool pinches) { scaleEnabled_ = pinches; }  // off, unless set
	void setScrollScale(bool zooms) { enabledScrollScale_ = zooms; } // whether scrollTo and the wheel may zoom
	static constexpr double SCROLL_SPEED = 13;
	void setScrollSpeed(double speed) { scrollSpeed_ = speed; } // of scrollTo: that one, unless set
	double getContainerScale() const { return contentContainer->getScale(); }
	void setContainerScale(double scale) { contentContainer->setScale(scale); } // moves nothing
	void zoomTo(double scale);                                                  // about the view's middle
	double computeMininumScale(std::optional<double> least = {}) const;         // at which the map still covers the view
	double getHorizontalElasticWidth() const override { return ScrollRect::getHorizontalElasticWidth() * getContainerScale(); }
	double getVerticalElasticHeight() const override { return ScrollRect::getVerticalElasticHeight() * getContainerScale(); }

	// Brings a point of the unscaled content to the middle. The callback comes when the map next arrives somewhere
	// by itself, so not from a jump; a finger on the map takes it back.
	void scrollTo(Point target, double scale, bool isAnimation = false, std::function<void()> callback = {});
	// The same to a node on the map, with the zoom as it is. Nothing happens when there is none of that name.
	void focusOn(std::string_view nodeName, bool isAnimation = false, std::function<void()> callback = {});
	void stop() override;

private:
	struct Sample {
		Point at;
		double time;
	};
	struct Finger {
		int id;
		Point began;
		std::deque<Sample> moves; // the latest few
		bool isDrag = false;
		Point at() const { return moves.empty() ? began : moves.back().at; }
	};
	bool onTouchBegan(const Touch &touch);
	void onTouchMoved(const Touch &touch);
	void onTouchEnded(const Touch &touch);
	bool onMouseScroll(Point cursor, Point amount);
	Point middle() const; // of the fingers
	void zoomAbout(Point inContent, double scale);
	void pinch();
	void settle(const Finger &first);
	void onUpdate(double seconds) override;
	bool isAtRest() const override;
	bool isFocusOnTarget() const;

	double minScale_ = 0.7, maxScale_ = 1.8, dragMinScale_ = 0.5, dragMaxScale_ = 2.1, scrollSpeed_ = SCROLL_SPEED;
	bool scaleEnabled_ = false, enabledScrollScale_ = true;
	TouchDispatcher::Id listener_ = 0;
	bool isWheelHeard_ = false;

	std::vector<Finger> fingers_; // at most two
	Point lastTouchPosition_;
	double touchStartScale_ = 1, touchStartDistance_ = 1;
	std::optional<Point> anchorPoint_; // the pinch's middle, unscaled in the content

	bool scrollLocation_ = false; // on its way to the target
	double targetScale_ = 1;
	Point targetOffset_;
	std::deque<std::function<void()>> arrivals_;
};

} // namespace game
