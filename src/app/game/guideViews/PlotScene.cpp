/*
 * Draws a story's background: one sprite for the place, inside a camera node that is enlarged and
 * shifted. Changing a visible place first ends what the last change left half done; then, unless a
 * shader does the turning, a copy of the old picture is laid over the new one and leaves. A
 * picture may still be loading, so the copy waits until the new one can be drawn or patience runs
 * out. Camera moves start from wherever the last one was cut off.
 */
#include "app/game/guideViews/PlotScene.h"

#include "app/common/ui/backgrounds.h"
#include "app/common/ui/movement.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/constdef/GuideDef.h"
#include "engine/draw/ListedFrame.h"
#include "engine/draw/Pictures.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

using GuideDef::CameraEffectType, GuideDef::PlotBgEffectType;

ViewRef<PlotScene> PlotScene::create()
{
	return loadLayout("plotScene")->as<PlotScene>();
}

// The camera comes nearer by enlarging all that it sees about a point inside, so the picture's edges never show.
PlotScene::PlotScene(Node &layout) : View(layout)
{
	camera_->setAnchorHonoured(false);
	camera_->setAnchorPoint({0.5, 0.5});
	onResize();
}

void PlotScene::onResize()
{
	camera_->setContentSize(node.getContentSize());
}

// --- places

void PlotScene::runWhenPainted(Node &on, const Ref<Action> &action, double patience) const
{
	if (isPainted(place_->getSpriteFrame())) {
		on.run(action);
		return;
	}
	// The callback has to end its own schedule, but the handle exists only once schedule() has
	// returned, so both share it.
	auto waiting = std::make_shared<Scheduler::Handle>();
	*waiting = on.schedule([=, &on, picture = place_->getSpriteFrame()](double passed) mutable {
		if ((patience -= passed) > 0 && !isPainted(picture))
			return;
		on.unschedule(*waiting);
		on.run(action);
	});
}

void PlotScene::settle() // what still turned into the place has done so
{
	if (Ref<Node> former = camera_->childByName("former"))
		former->removeFromParent();
	place_->stopAllActions();
	place_->setProgramState(nullptr);
	// A slide may have been cut off halfway, so the sprite goes back to its place in the layout.
	place_->as<Aligned>()->align();
}

void PlotScene::showPlaceOf(const PlotScene &other)
{
	place_->setSpriteFrame(other.place_->getSpriteFrame(), false);
	place_->setVisible(other.place_->isVisible());
}

void PlotScene::showPlace(const std::string &picture, int effect)
{
	constexpr double fadeSeconds = 0.4, slideSeconds = 0.5;
	Ref<SpriteFrame> next = director().pictures().frameSoon(picture);
	if (!place_->isVisible()) {
		place_->setVisible(true);
		place_->setSpriteFrame(next, false);
		return;
	}
	if (effect != PlotBgEffectType::None && (isMovementCalm() || !isPainted(next))) // the others would have to wait for it
		effect = PlotBgEffectType::FadeInOut;
	settle();
	if (const char *const *shader = GuideDef::ShaderBgEffect.find(effect))
		return UIUtil::bgTransitions(place_, picture, *shader);
	// The copy covers the sprite, which can therefore take the new picture at once, even before
	// that is painted.
	Ref<Node> former = place_->clone();
	camera_->addChild(former, place_->getLocalZOrder() + 1, "former");
	place_->setSpriteFrame(next, false);
	Ref<Action> leaves = effect == PlotBgEffectType::None ? removeSelf() : sequence({fadeOut(fadeSeconds), removeSelf()});
	if (effect == PlotBgEffectType::MoveInOut) {
		// In a view 1000 wide with home at 500, the new place starts at 1500 and the copy leaves
		// for -500, both at the same pace.
		Point home = place_->getPosition(), way{node.getContentSize().width, 0};
		leaves = sequence({eased(moveTo(slideSeconds, home - way), "inOutSine"), removeSelf()});
		place_->setPosition(home + way);
		place_->run(eased(moveTo(slideSeconds, home), "inOutSine"));
	}
	runWhenPainted(*former, leaves);
}

// --- the camera

static Ref<Action> wanderTo(double seconds, double x) // the point about which it enlarges: so it moves to the side
{
	return change(seconds, [x](Node &camera) -> Progress {
		return [&camera, x, from = camera.getAnchorPoint().x](double part) {
			camera.setAnchorPoint({from + (x - from) * part, 0.5});
		};
	});
}

void PlotScene::moveCamera(int effect, bool isFadingIn)
{
	constexpr double slow = 8, quick = 0.6, nearer = 1.08;
	constexpr double shakes = 0.3, hidesEdges = 1.03, fades = 0.3;
	camera_->stopAllActions();
	auto enlargeTo = [](double seconds, double scale) { return eased(scaleTo(seconds, scale), "inOutSine"); };
	if (effect == CameraEffectType::Shaking && !isMovementCalm()) {
		// Enlarged by 1.03 about its middle, a picture 1000 wide reaches 15 beyond each side, more
		// than the 8 of the shaking.
		Ref<Action> shake = call([=, this] {
			camera_->setScale(std::max(camera_->getScale(), hidesEdges));
			node.as<AnimShaker>()->run(shakes, {.diff_max = 8});
		});
		runWhenPainted(*camera_, sequence({delay(isFadingIn ? fades : 0), shake, delay(shakes), enlargeTo(quick, 1)}));
		return;
	}
	// Normal size comes first, in no time if it is there already: at scale 1 the point of
	// enlarging can jump unseen.
	std::vector<Ref<Action>> way{enlargeTo(camera_->getScale() == 1 ? 0 : quick, 1)};
	if (effect == CameraEffectType::ZoomIn)
		way.insert(way.end(), {wanderTo(0, 0.5), enlargeTo(slow, nearer)});
	else if (effect == CameraEffectType::MoveLeft || effect == CameraEffectType::MoveRight) {
		// MoveLeft at scale 1.08 and 1000 wide: about 750 the left edge lies at -60, about 250 at
		// -20, so the picture drifts 40 to the right.
		double from = effect == CameraEffectType::MoveLeft ? 0.75 : 0.25;
		way.insert(way.end(), {wanderTo(0, from), enlargeTo(quick, nearer), wanderTo(slow, 1 - from)});
	}
	camera_->run(sequence(isMovementCalm() ? std::vector{way.front()} : way));
}

} // namespace game
