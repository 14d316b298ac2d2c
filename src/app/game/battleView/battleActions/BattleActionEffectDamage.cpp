/*
 * Applies a blow to its target, enters it in the tally of damage, and shows the number or the
 * dodge.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/result/BattleDamageTally.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionEffectDamage : BattleAction {
	void play() override
	{
		const Value &effect = actParam["effect"];
		auto unit = battleView->getCharNodeByInfo(actParam["target"]);
		if (!unit || !effect || actParam["playerFlag_effectDamagePlayed"]) // the gem that struck has shown it
			return;
		// Without a change of hit points there is nothing to refresh and nothing to count.
		if (effect["hpChange"]) {
			unit->change_HP(effect["hpChange"].toWhole());
			unit->updateView_HP(true);
			BattleDamageTally::countBlow(*battleView, actParam["target"], effect);
		}
		bool isDodged = effect["isDodge"].toBool() && effect["isHit"].toBool();
		// Without a dodge the text hangs on HP, not on hpChange: with HP 0 none is shown, though
		// the change above has been applied.
		if (isDodged || effect["HP"].toWhole() > 0)
			unit->playEffectLabel(effect);
		if (isDodged)
			unit->playDogeAnim();
	}
};

const BattleActionClass<BattleActionEffectDamage> battleActionEffectDamageEntry{"BattleActionEffectDamage"};

} // namespace

} // namespace game
