#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionHeroGhostOver : BattleAction {
	void play() override
	{
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"]))
			unit->ghostOver();
	}
};

const BattleActionClass<BattleActionHeroGhostOver> battleActionHeroGhostOverEntry{"BattleActionHeroGhostOver"};

} // namespace

} // namespace game
