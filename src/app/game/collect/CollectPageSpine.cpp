#include "app/game/collect/CollectPageSpine.h"

#include "app/common/helpers/animations.h"
#include "engine/layout/Timeline.h"

#include <cmath>

namespace game {

namespace {

constexpr int rows = 14;
constexpr double loop = 4; // seconds, then it glints

const char *clickEffect(int type)
{
	constexpr const char *effects[] = {"effect_ui_collect_flag_glod_click", "effect_ui_collect_flag_rice_click",
									   "effect_ui_collect_flag_soldier_click"};
	return effects[std::clamp(type, 1, 3) - 1];
}

} // namespace

void CollectPageSpine::setContent(CollectPageContent &content)
{
	content_ = &content;
	content.setPattern("collect_flag_" + std::to_string(type_));
	cloth_ = make<MeshNode>();
	cloth_->setTexture(content.texture());
	node.addChild(cloth_);
	wave(0);
}

void CollectPageSpine::startIdle()
{
	stopAnimation();
	node.setVisible(true);
	time_ = 0.7 * type_; // neighbours don't wave in step
	waving_ = node.schedule([this](double seconds) {
		if (node.isShown()) // else another screen covers it
			wave(seconds);
	});
}

void CollectPageSpine::stopAnimation()
{
	if (waving_)
		node.unschedule(std::exchange(waving_, 0));
}

double CollectPageSpine::shiftAt(double down) const
{
	return (5 + 9 * gust_) * std::pow(down, 1.3) * std::sin(time_ * (1.7 + 0.12 * type_) - down * 2.8);
}

void CollectPageSpine::wave(double seconds)
{
	if (int(time_ / loop) != int((time_ + seconds) / loop))
		glint();
	time_ += seconds;
	gust_ *= std::exp(-2.2 * seconds);

	content_->draw();
	auto [width, height] = CollectPageContent::size;
	MeshNode::Mesh mesh{.strip = true};
	for (int row = 0; row <= rows; row++) {
		double down = double(row) / rows, x = shiftAt(down);
		auto light = uint8_t(std::clamp(232 + 5 * (shiftAt(down + 0.06) - x) * 2, 190.0, 255.0));
		for (double side : {-0.5, 0.5}) {
			mesh.positions.push_back({x + side * width, -down * height});
			mesh.texture.push_back({side + 0.5, 1 - down});
			mesh.colors.push_back({light, light, light, 255});
		}
	}
	cloth_->setMesh(std::move(mesh));
}

void CollectPageSpine::glint()
{
	Ref<Node> target = effects_ ? effects_->find("nodeIdleAni") : nullptr;
	auto manager = layout_ ? layout_->find<AnimationManager>("_animationManager") : nullptr;
	Ref<Timeline> shine =
		manager && target ? manager->getAnimation("effect_ui_collect_flag_idle0" + std::to_string(type_)) : nullptr;
	if (!shine)
		return;
	target->stopAllActions();
	target->setVisible(true);
	shine->play();
	target->run(shine);
}

void CollectPageSpine::showCollectSuc()
{
	gust_ = 1;
	Ref<Node> place = effects_ ? effects_->find("nodeSwayAni") : nullptr;
	if (!place)
		return;
	place->removeAllChildren(); // a new tap begins it again
	ZadaDPlayCreatorAnim(*this, {.layout = clickEffect(type_), .addToObj = place, .isAutoRemove = true});
}

} // namespace game
