/*
 * Heals a target: its hit points change, their display follows, and the text comes last. An effect
 * without hpChange still shows its text.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionEffectCure : BattleAction {
	void play() override
	{
		Value effect = actParam["effect"];
		auto unit = battleView->getCharNodeByInfo(actParam["target"]);
		if (!unit || !effect)
			return;
		if (effect["hpChange"]) {
			unit->change_HP(effect["hpChange"].toWhole());
			unit->updateView_HP(true);
		}
		// The same flag that effectAttacked sets, so the text is that of a cure however this node
		// was reached.
		effect.set("isEffectCure", true);
		unit->playEffectLabel(effect);
	}
};

const BattleActionClass<BattleActionEffectCure> battleActionEffectCureEntry{"BattleActionEffectCure"};

} // namespace

} // namespace game
