/*
 * Takes a buff off its target. The group and the special display are both told, without asking for
 * the show type, so either way of showing it is covered.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionBuffDestroy : BattleAction {
	void play() override
	{
		int buffID = actParam["buffID"].toInt();
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"])) {
			unit->buffGroup->removeBuff(buffID);
			unit->hideBuffSpecial(buffID);
		}
	}
};

const BattleActionClass<BattleActionBuffDestroy> battleActionBuffDestroyEntry{"BattleActionBuffDestroy"};

} // namespace

} // namespace game
