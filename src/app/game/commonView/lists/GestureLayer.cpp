/*
 * Recognises swipes on a layer over a node without swallowing the touches. When a touch begins,
 * findOwner() and owns() tell whether a widget under searchParent claims it; start_ is set only if
 * none does or the claimant is a button. When it ends, the way is split along and across the
 * configured direction, and swipe() calls the handler if it was long enough. Ending or cancelling
 * clears the start, so no touch is measured from a former one.
 */
#include "app/game/commonView/lists/GestureLayer.h"

#include "app/common/helpers/lookup.h"
#include "app/common/util/nodes.h"
#include "engine/base/Log.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

namespace {

constexpr double blockWay = 20;

} // namespace

GestureLayer::GestureLayer(Node &on) : View(on)
{
	widget().setTouchEnabled(true);
	widget().setSwallowTouches(false);
	widget().addTouchEventListener([this](Widget &, TouchPhase phase) {
		if (phase == TouchPhase::began)
			onTouchBegan();
		else if (phase == TouchPhase::ended)
			onTouchEnded();
		if (phase == TouchPhase::ended || phase == TouchPhase::cancelled) {
			start_.reset();
			startButton_ = nullptr;
		}
	});
}

void GestureLayer::onTouchBegan()
{
	Point at = widget().getTouchBeganPosition();
	// Must come before findOwner(), which may set it through owns().
	isCheckBlock_ = false;
	Ref<Node> owner = findOwner(at);
	bool isButton = owner && dynamic_cast<Button *>(owner.get());
	if (!owner || isButton)
		start_ = at;
	if (isButton)
		startButton_ = owner;
}

void GestureLayer::onTouchEnded()
{
	if (!start_)
		return;
	Point end = widget().getTouchEndPosition(), way = end - *start_;
	Ref<Node> owner = findOwner(end);
	// Beginning and ending on the same button is left to that button, however long the way.
	if (startButton_ && owner == startButton_)
		return;
	bool isHorizontal = config_.direction == HORIZONTAL;
	double along = isHorizontal ? way.x : way.y, across = isHorizontal ? way.y : way.x;
	// Where a list scrolls the other way, 20 or more across counts as dragging that list: a
	// horizontal swipe of 80 by 25 is dropped, one of 80 by 19 is not.
	if ((isCheckBlock_ && std::abs(across) >= blockWay) || std::abs(along) < config_.least)
		return;
	// A way toward greater x calls the handler named Left, one toward greater y the one named
	// Down.
	if (isHorizontal)
		along > 0 ? swipe("Left", config_.swipLeftHandler) : swipe("Right", config_.swipRightHandler);
	else
		along > 0 ? swipe("Down", config_.swipDownHandler) : swipe("Up", config_.swipUpHandler);
}

void GestureLayer::swipe(const char *name, const std::function<void()> &handler)
{
	log(std::string("GestureLayer_Swipe_") + name);
	// The copy keeps the function alive if the handler ends or reconfigures this layer.
	if (auto call = handler)
		call();
}

// Of all widgets there the last one in the tree's order.
Ref<Node> GestureLayer::findOwner(Point world)
{
	Ref<Node> owner;
	if (!config_.searchParent)
		return owner;
	for (auto &each : ZadaDGetAllChildrenRecursive(*config_.searchParent)) {
		auto hit = dynamic_cast<Widget *>(each.get());
		auto &ignored = config_.ignoreNodes;
		if (!hit || hit == &node || !hit->isVisible() || !hit->isTouchEnabled() ||
			std::find(ignored.begin(), ignored.end(), each) != ignored.end())
			continue;
		if (util::hitTest(each, world) && owns(*hit))
			owner = each;
	}
	return owner;
}

bool GestureLayer::owns(Node &hit)
{
	std::string_view kind = hit.kind();
	if (kind == "Button")
		return !hit.has<Passable>();
	if (kind != "ScrollView")
		return true;
	auto direction = static_cast<ScrollView &>(hit).getDirection();
	bool isSame = direction == (config_.direction == HORIZONTAL ? ScrollView::horizontal : ScrollView::vertical);
	// The list doesn't claim the touch, but from now on the way across is checked.
	if (direction != ScrollView::none && direction != ScrollView::both && !isSame)
		isCheckBlock_ = true;
	return direction == ScrollView::both || isSame;
}

ViewRef<GestureLayer> createGestureLayer(Node &target, GestureLayer::Config config)
{
	auto widget = make<Widget>();
	Size size = config.size.value_or(target.getContentSize());
	widget->setContentSize(size);
	widget->setAnchorPoint({0.5, 0.5});
	// By default the layer covers its target: 200 by 100 puts its middle at 100, 50.
	widget->setPosition(config.positionX.value_or(size.width / 2), config.positionY.value_or(size.height / 2));
	target.addChild(widget, 0, "gestureLayer");
	// Without a searchParent, findOwner() finds nothing and even a drag of a list would be a
	// swipe.
	if (!config.searchParent)
		config.searchParent = Ref<Node>(&target);
	auto layer = widget->as<GestureLayer>();
	layer->set(std::move(config));
	return layer;
}

} // namespace game
