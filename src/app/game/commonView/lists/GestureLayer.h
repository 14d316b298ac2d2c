#pragma once

#include "engine/widget/Widget.h"

#include "engine/node/View.h"

namespace game {

// Hears swipes over a screen's content without taking the touches from it.
//
//	createGestureLayer(*child("nodePages"), {.swipLeftHandler = [this] { showPage(page - 1); }, .swipRightHandler = ...});
//
// What lies under the finger comes first: no swipe begins on a list that scrolls that way or on another widget,
// and a press on a button is no swipe. The handlers are named after the side where the next page comes from: a finger
// that moves right calls swipLeftHandler, one that moves up swipDownHandler.
class GestureLayer : public View {
public:
	enum Direction { HORIZONTAL = 1, VERTICAL };
	struct Config {
		std::optional<Size> size = {}; // of the layer; the target's unless given
		std::optional<double> positionX = {}, positionY = {};
		Ref<Node> searchParent = {}; // what may own touches stands below it; the target unless given
		NodeList ignoreNodes = {};   // these don't, but what is in them may
		Direction direction = HORIZONTAL;
		double least = 100; // so far the finger has to go
		std::function<void()> swipLeftHandler = {}, swipRightHandler = {}, swipUpHandler = {}, swipDownHandler = {};
	};
	// On a button over which one may swipe: button->as<GestureLayer::Passable>().
	struct Passable : View {
		using View::View;
	};

	explicit GestureLayer(Node &widget);
	void set(Config config) { config_ = std::move(config); } // at any time

private:
	Widget &widget() const { return static_cast<Widget &>(node); }
	void onTouchBegan();
	void onTouchEnded();
	Ref<Node> findOwner(Point world);
	bool owns(Node &hit);
	void swipe(const char *name, const std::function<void()> &handler);

	Config config_;
	std::optional<Point> start_; // of a touch that may become a swipe
	Ref<Node> startButton_;
	bool isCheckBlock_ = false; // over a list that scrolls the other way the finger must go straight
};

ViewRef<GestureLayer> createGestureLayer(Node &target, GestureLayer::Config config = {});

} // namespace game
