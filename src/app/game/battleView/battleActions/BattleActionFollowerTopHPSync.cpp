/*
 * Brings a target's followers up to date after losses. The removed ones leave first, so that topHp
 * goes to the one that is then on top.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionFollowerTopHPSync : BattleAction {
	void play() override
	{
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"])) {
			unit->followerQueue->dequeueFollowers(actParam["removeNum"].toInt());
			unit->followerQueue->followerTopHPSync(actParam["topHp"].toWhole());
		}
	}
};

const BattleActionClass<BattleActionFollowerTopHPSync> battleActionFollowerTopHPSyncEntry{"BattleActionFollowerTopHPSync"};

} // namespace

} // namespace game
