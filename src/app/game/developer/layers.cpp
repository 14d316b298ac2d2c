#include "app/common/helpers/shaking.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/testPanel.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/node/ParallaxNode.h"
#include "engine/node/Touch.h"

// A land in seven layers, which moves as the device is tilted; on a desktop a finger pushes it.
namespace game::developer {

class testLayeredScene : public testPanel {
public:
	explicit testLayeredScene(Node &layout) : testPanel(layout), parallax_(make<ParallaxNode>())
	{
		Size room = director().screen().realSize;
		auto map = child("mapLayer");
		map->addChild(parallax_, 0, "parallaxNode");
		parallax_->setContentSize(room);
		constexpr Point ratios[] = {{0.49, 0.9}, {0.64, 0.92}, {0.65, 0.94}, {0.99, 0.94}, {0.995, 1}, {0.995, 1}, {0.995, 1}};
		for (int i = 0; i < 7; i++) {
			Ref<Node> layer = child("layer" + std::to_string(i + 1));
			layer->removeFromParent(false);
			Point ratio = ratios[i];
			parallax_->addChild(layer, i + 1, ratio, {room.width * (1 - ratio.x), room.height * (1 - ratio.y)});
		}
		ZadaDAddShakeOffsetHandl(
			*this, [this](const Tilt &tilt) { onAccelerator(tilt); }, "testLayeredScene");
		director().touches().listen(*map, {.began =
											   [this](const Touch &touch) {
												   last_ = touch.current;
												   return device().isDesktop();
											   },
										   .moved = [this](const Touch &touch) { onTouche(touch); }});
		node.schedule([this](double) { onTick(); });
	}

private:
	void push(Point by, Point most)
	{
		target_ = {std::clamp(target_.x + by.x, -most.x, most.x), std::clamp(target_.y + by.y, -most.y, most.y)};
	}
	void onAccelerator(const Tilt &tilt) // every second sample: it looks 60 times a second, and this scene wants 30
	{
		isOdd_ = !isOdd_;
		if (isOdd_ && !device().isDesktop())
			push({tilt.x / 1000, tilt.y / 1000}, {15, 5});
	}
	void onTouche(const Touch &touch)
	{
		push((touch.current - last_) * 0.1, {10, 3});
		last_ = touch.current;
	}
	void onTick() { parallax_->setPosition(parallax_->getPosition() + (target_ - parallax_->getPosition()) * 0.2); }

	Ref<ParallaxNode> parallax_;
	Point target_, last_;
	bool isOdd_ = false;
};

const Screen<testLayeredScene> screen{"testLayeredScene"};

} // namespace game::developer
