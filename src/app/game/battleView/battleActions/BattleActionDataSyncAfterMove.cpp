#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"

namespace game {

namespace {

// The data has been taken over when the tree arrived. A cast that is refused, as mana was lost meanwhile, ends here.
struct BattleActionDataSyncAfterMove : BattleAction {
	void play() override
	{
		if (actParam["refused"] && actParam["caster"])
			battleView->onSkillGroupFinal_Item(gBattleMgr->battleState.getBattleCount());
	}
};

const BattleActionClass<BattleActionDataSyncAfterMove> battleActionDataSyncAfterMoveEntry{"BattleActionDataSyncAfterMove"};

} // namespace

} // namespace game
