#include "app/game/commonView/reward/rewardGlow.h"

#include "app/common/helpers/animations.h"
#include "engine/draw/Particles.h"
#include "engine/node/Actions.h"

namespace game {


void rewardGlow::play()
{
	node.stopAllActions();
	for (const char *holder : {"nodeAniLight", "nodeAniLine", "nodeAniLoop"})
		child(holder)->setVisible(false);
	node.run(sequence({delay(0.03), call([this] { effect("effect_ui_common_reward_01", "nodeAniLight", false); }), delay(0.12),
					   call([this] {
						   effect("effect_ui_common_reward_02", "nodeAniLoop", true);
						   child("nodeAniLoop")->setOpacity(0);
						   child("nodeAniLoop")->run(fadeIn(0.7));
						   effect("effect_ui_common_reward_03", "nodeAniLine", false);
					   })}));

	Ref<Node> rain = child("nodeRain");
	for (auto &particles : rain->getChildren())
		static_cast<ParticleSystem &>(*particles).resetSystem();
}

void rewardGlow::effect(const char *layout, const char *holder, bool loops)
{
	Ref<Node> parent = child(holder);
	parent->setVisible(true);
	ZadaDPlayCreatorAnim(*this, {.layout = layout, .addToObj = parent, .addCheck = loops, .loop = loops, .isAutoRemove = !loops});
	parent->setCascadeOpacityEnabledEx(true);
}

} // namespace game
