#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionHeroBecomeGhost : BattleAction {
	void play() override
	{
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"]))
			unit->becomeGhost();
	}
};

const BattleActionClass<BattleActionHeroBecomeGhost> battleActionHeroBecomeGhostEntry{"BattleActionHeroBecomeGhost"};

} // namespace

} // namespace game
