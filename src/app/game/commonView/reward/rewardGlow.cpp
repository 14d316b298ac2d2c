/*
 * Starts the light and the springing crest of a reward popup. showBanner() sets the title and
 * starts play() on the popup's nodeGlow. play() hides three holders, has effect() fill and show
 * them again on a short timeline, and restarts the particles.
 */
#include "app/game/commonView/reward/rewardGlow.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "engine/draw/Particles.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

void rewardGlow::play()
{
	// Ends the timeline of an earlier play(), whose waiting calls would otherwise add their
	// effects to the new ones.
	node.stopAllActions();
	for (const char *holder : {"nodeAniLight", "nodeAniLine", "nodeAniLoop"})
		child(holder)->setVisible(false);
	node.run(sequence(
		{delay(0.03), call([this] { effect("effect_ui_common_reward_01", "nodeAniLight", false); }), delay(0.12), call([this] {
			 effect("effect_ui_common_reward_02", "nodeAniLoop", true);
			 child("nodeAniLoop")->setOpacity(0);
			 child("nodeAniLoop")->run(fadeIn(0.7));
			 effect("effect_ui_common_reward_03", "nodeAniLine", false);
		 })}));

	Ref<Node> rain = child("nodeRain");
	for (auto &particles : rain->getChildren())
		static_cast<ParticleSystem &>(*particles).resetSystem();
}

void showBanner(View &popup, const Value &title)
{
	setLocalString(popup.child<Label>("txtTitle"), title, true);
	popup.child("nodeGlow")->as<rewardGlow>()->play();
	Ref<Node> banner = popup.child("nodeBanner");
	banner->stopAllActions();
	banner->setScale(0.3);
	banner->run(eased(scaleTo(0.35, 1), "EaseBackOut"));
}

void rewardGlow::effect(const char *layout, const char *holder, bool loops)
{
	Ref<Node> parent = child(holder);
	parent->setVisible(true);
	ZadaDPlayCreatorAnim(*this, {.layout = layout, .addToObj = parent, .addCheck = loops, .loop = loops, .isAutoRemove = !loops});
	// play() fades nodeAniLoop itself, so the holder has to pass its opacity on to the effect
	// inside.
	parent->setCascadeOpacityEnabledEx(true);
}

} // namespace game
