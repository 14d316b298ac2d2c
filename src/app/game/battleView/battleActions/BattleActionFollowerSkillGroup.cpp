/*
 * Lets a follower attack. The unit looked up by target is the one that owns the follower, not the
 * one that is struck; followerIndex picks from its queue.
 */
#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionFollowerSkillGroup : BattleActionGroupBase {
	void play() override
	{
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"]))
			unit->followerQueue->followerAttack(actParam["followerIndex"].toInt());
	}
};

const BattleActionClass<BattleActionFollowerSkillGroup> battleActionFollowerSkillGroupEntry{"BattleActionFollowerSkillGroup"};

} // namespace

} // namespace game
