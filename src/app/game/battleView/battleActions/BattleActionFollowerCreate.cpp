/*
 * Exchanges followers in a target's queue.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionFollowerCreate : BattleAction {
	void play() override
	{
		auto unit = battleView->getCharNodeByInfo(actParam["target"]);
		if (!unit || !actParam["newFollowerList"])
			return;
		// The old ones leave before the new ones join. Without newFollowerList the return above
		// skips both, so removeNum alone changes nothing.
		unit->followerQueue->dequeueFollowers(actParam["removeNum"].toInt());
		unit->followerQueue->enqueueFollowers(actParam["newFollowerList"]);
	}
};

const BattleActionClass<BattleActionFollowerCreate> battleActionFollowerCreateEntry{"BattleActionFollowerCreate"};

} // namespace

} // namespace game
