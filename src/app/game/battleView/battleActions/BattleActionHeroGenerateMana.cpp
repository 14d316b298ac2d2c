#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionHeroGenerateMana : BattleAction {
	void play() override
	{
		const Value &effect = actParam["effect"];
		auto unit = battleView->getCharNodeByInfo(actParam["target"]);
		if (!unit)
			return;
		unit->change_MP(effect["realAddMana"].toWhole());
		unit->updateView_MP(true);
		if (effect["needPlayEffectLabel"])
			unit->playEffectLabel(effect);
	}
};

const BattleActionClass<BattleActionHeroGenerateMana> battleActionHeroGenerateManaEntry{"BattleActionHeroGenerateMana"};

} // namespace

} // namespace game
