#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/helpers/animations.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"

namespace game {

namespace {

// The heroes rise again, each in a light; what that brings them follows as this action's children.
struct BattleActionRebirth : BattleAction {
	Flow<> tabBattleActionDetail(Context &) override
	{
		gBattleMgr->battleState.setRebirthTimes(actParam["rebirthTimes"].toInt(1));
		soundAux->playName("sound_battle_revive");
		for (auto &hero : battleView->heroView->getUnitsList()) {
			auto light = ZadaDPlayCreatorAnim(
				*battleView,
				{.layout = "effect_skill01_hero_10045_hit", .addToObj = Ref<Node>(&hero->node), .isAutoRemove = true});
			if (light.node)
				light.node->setLocalZOrder(100);
		}
		co_await g_t::delay(0.2);
	}
};

const BattleActionClass<BattleActionRebirth> battleActionRebirthEntry{"BattleActionRebirth"};

} // namespace

} // namespace game
