/*
 * Hands a buff's changed template values to the buff group of its target.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/battleView/units/BattleEnemyView.h"

namespace game {

namespace {

struct BattleActionBuffParameterUpdate : BattleAction {
	void play() override
	{
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"]))
			unit->buffGroup->updateBuffParam(actParam["buffID"].toInt(), actParam["templateInfo"]);
		// The column lies in actParam itself here, not in templateInfo as in BattleActionBuffAdd.
		// It needs no unit, and 0 leaves the weak point where it is.
		if (int column = actParam["weakPointPos"].toInt())
			battleView->enemyView->updateWeakPointPosOfTarget(actParam["target"], column);
	}
};

const BattleActionClass<BattleActionBuffParameterUpdate> battleActionBuffParameterUpdateEntry{"BattleActionBuffParameterUpdate"};

} // namespace

} // namespace game
