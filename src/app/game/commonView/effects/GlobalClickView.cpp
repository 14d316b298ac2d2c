/*
 * Plays an effect at the place of a touch, and a looping one on request. A touch is first noted by
 * onTouchBegan and decided a moment later in an action, once buttons have had their chance to
 * claim it. Both effects go through play, which makes each animation at its first use and
 * afterwards only moves, shows and restarts it.
 */
#include "app/game/commonView/effects/GlobalClickView.h"

#include "app/common/ui/ClickEffectMgr.h"
#include "app/constdef/GlobalVal.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

namespace game {

namespace {

constexpr int pending = 10001; // the action that decides about the last touch

void play(const Owner &owner, PlayingAnim &anim, Node &layer, const CreatorAnim &look, double scale, double opacity, Point world)
{
	// Scale, opacity and the callback are set just once, with the node. The callback hides a
	// one-shot effect after its last frame; a looping one stays until stopLoopEffect.
	if (!anim.node) {
		anim = ZadaDPlayCreatorAnim(owner, look);
		if (!anim.action)
			return;
		anim.node->setCascadeOpacityEnabledEx(true);
		anim.node->setScale(scale);
		anim.node->setOpacity(opacity);
		if (!look.loop)
			anim.action->setLastFrameCallback(owner, [node = anim.node.get()] { node->setVisible(false); });
	}
	anim.node->setPosition(layer.toNode(world));
	anim.node->setVisible(true);
	anim.action->play(look.loop);
}

} // namespace

GlobalClickView::GlobalClickView(Node &layer) : View(layer)
{
	// Returning false leaves the touch unclaimed, so whatever lies below still gets it.
	director().touches().listen(layer, {.began = [this](const Touch &touch) {
									onTouchBegan(touch.start);
									return false;
								}});
}

// Whoever is touched below hears of it after this; so it is decided when actions run next.
void GlobalClickView::onTouchBegan(Point world)
{
	if (!gGlobalVal->gIsGlobalClickEffect || gClickEffectMgr->getIsPanelClickEffect())
		return;
	// Only the latest touch counts: an undecided one before it is dropped.
	node.stopActionByTag(pending);
	node.run(sequence({delay(0), call([this, world] {
						   if (!director().touches().buttons.pressed && !gGlobalVal->gIsButtonClickFlag)
							   createClickEffect(world);
					   })}),
			 pending);
}

void GlobalClickView::createClickEffect(Point world)
{
	play(*this, click_, node,
		 {.layout = "nodeGlobalClick",
		  .addToObj = Ref<Node>(&node),
		  .animName = "effect_ui_collect_flag_glod_click",
		  .speed = 3.6},
		 0.5, 153, world);
}

void GlobalClickView::createLoopEffect(Point world)
{
	play(*this, loop_, node,
		 {.layout = "nodeGlobalLoop",
		  .addToObj = Ref<Node>(&node),
		  .animName = "effect_ui_collect_flag_soldier_click",
		  .speed = 4,
		  .loop = true},
		 0.45, 255, world);
}

// Hidden, not removed, so the next touch can use the same node again.
void GlobalClickView::stopClickEffect()
{
	if (click_.node)
		click_.node->setVisible(false);
}

void GlobalClickView::stopLoopEffect()
{
	if (loop_.node)
		loop_.node->setVisible(false);
}

} // namespace game
