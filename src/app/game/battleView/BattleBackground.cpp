/*
 * Makes the layers of a landscape drift with the tilt of the device. The constructor moves them
 * from the layout into a ParallaxNode; from then on tilts shift only target_, through push(), and
 * a scheduled step lets the node follow it smoothly.
 */
#include "app/game/battleView/BattleBackground.h"

#include "app/common/helpers/shaking.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/node/ParallaxNode.h"

namespace game {

BattleBackground::BattleBackground(Node &layout) : View(layout), parallax_(make<ParallaxNode>())
{
	constexpr Point ratios[] = {{0.49, 0.9}, {0.64, 0.92}, {0.65, 0.94}, {0.99, 0.94}, {0.995, 1}, {0.995, 1}, {0.995, 1}};
	Size room = director().screen().realSize;
	child("mapLayer")->addChild(parallax_, 0, "parallaxNode");
	parallax_->setContentSize(room);
	int number = 0;
	for (Point ratio : ratios) {
		Ref<Node> layer = child("layer" + std::to_string(++number));
		Point stands = layer->getPosition();
		layer->removeFromParent(false);
		parallax_->addChild(layer, number, ratio, stands);
	}
	// every second sample: they come 60 times a second, and 30 are enough
	auto tilted = [this](const Tilt &tilt) {
		isOdd_ = !isOdd_;
		if (isOdd_ && !device().isDesktop())
			push({tilt.x / 1000, tilt.y / 1000});
	};
	ZadaDAddShakeOffsetHandl(*this, tilted, "BattleBackground");
	// Each step closes a fifth of the gap: 10 points away it moves 2, then 1.6, slowing down as it
	// arrives.
	node.schedule(
		[this](double) { parallax_->setPosition(parallax_->getPosition() + (target_ - parallax_->getPosition()) * 0.2); });
}

BattleBackground::~BattleBackground() = default;

void BattleBackground::push(Point by, Point most)
{
	// Limits the sum and not the single push: from 14, a push by 3 ends at 15 with the default
	// limit.
	target_ = {std::clamp(target_.x + by.x, -most.x, most.x), std::clamp(target_.y + by.y, -most.y, most.y)};
}

} // namespace game
