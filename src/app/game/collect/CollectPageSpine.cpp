#include "app/game/collect/CollectPageSpine.h"

#include "app/common/helpers/animations.h"
#include "engine/layout/Timeline.h"

namespace game {

using engine::Skeleton;

namespace {

enum Track { idle, flutter };

struct Cloth {
	const char *figure, *click;
};
const Cloth &clothOf(int type)
{
	static constexpr Cloth cloths[] = {{"spineEffect/action_ui_collect_flag_gold", "effect_ui_collect_flag_glod_click"},
									   {"spineEffect/action_ui_collect_flag", "effect_ui_collect_flag_rice_click"},
									   {"spineEffect/action_ui_collect_flag_army", "effect_ui_collect_flag_soldier_click"}};
	return cloths[std::clamp(type, 1, 3) - 1];
}

} // namespace

std::string CollectPageSpine::getFile() const
{
	return clothOf(type_).figure + std::string(".skel");
}

void CollectPageSpine::setCollectType(int type)
{
	type_ = type;
	flag_ = make<Skeleton>(getFile(), clothOf(type).figure + std::string(".atlas"));
	node.addChild(flag_);
	flag_->setHandler(Skeleton::EventKind::start, *this, [this](const Skeleton::Event &event) {
		if (Ref<Node> shine = effects_ && event.track == idle ? effects_->find("nodeIdleAni") : nullptr)
			shine->setVisible(false);
	});
	flag_->setHandler(Skeleton::EventKind::complete, *this, [this](const Skeleton::Event &event) {
		if (event.track == idle)
			glint();
		else
			isFluttering_ = false;
	});
}

void CollectPageSpine::setTarget(const Ref<Node> &effects)
{
	effects_ = effects;
	for (const char *unused : {"nodeChangeAni", "nodeSwayAni2"})
		childOf<Node>(*effects, unused)->setVisible(false);
	for (const char *part : {"nodeIdleAni", "nodeSwayAni", "nodeSwayAni2"})
		childOf<Node>(*effects, part)->setCascadeOpacityEnabledEx(true);
}

void CollectPageSpine::startIdle()
{
	stopAnimation();
	node.setVisible(true);
	flag_->setAnimation(idle, "idle", true);
	flag_->advance(0.7 * type_); // neighbours don't wave in step
}

void CollectPageSpine::stopAnimation()
{
	flag_->clearTrack(idle);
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
	if (!std::exchange(isFluttering_, true)) // fast taps let it swing on
		flag_->setAnimation(flutter, "click", false);
	Ref<Node> place = effects_ ? effects_->find("nodeSwayAni") : nullptr;
	if (!place)
		return;
	place->removeAllChildren(); // a new tap begins it again
	ZadaDPlayCreatorAnim(*this, {.layout = clothOf(type_).click, .addToObj = place, .isAutoRemove = true});
}

} // namespace game
