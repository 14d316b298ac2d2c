#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionHeroCostMana : BattleAction {
	void play() override
	{
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"])) {
			unit->change_MP(actParam["effect"]["realCostMana"].toWhole());
			unit->updateView_MP(true);
		}
	}
};

const BattleActionClass<BattleActionHeroCostMana> battleActionHeroCostManaEntry{"BattleActionHeroCostMana"};

} // namespace

} // namespace game
