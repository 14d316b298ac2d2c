#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"

namespace game {

namespace {

// The battle goes on while the unit falls; only the end of the round waits for it.
struct BattleActionHeroDead : BattleAction {
	void play() override
	{
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"])) {
			unit->setIsDead(true);
			GameBattle::current()->startTaskOnBattleRoundDummy("tab_play_hero_dead", unit->tabPlayDeadAnim());
		}
	}
};

const BattleActionClass<BattleActionHeroDead> battleActionHeroDeadEntry{"BattleActionHeroDead"};

} // namespace

} // namespace game
