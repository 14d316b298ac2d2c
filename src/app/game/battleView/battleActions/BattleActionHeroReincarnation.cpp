/*
 * Lets the unit that the action's target names play its own reincarnation, and lasts until that
 * flow has ended. If no unit is found for the target, the action ends at once.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionHeroReincarnation : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"]))
			co_await c.call("s2", unit->tabAddReincarnation(actParam));
	}
};

const BattleActionClass<BattleActionHeroReincarnation> battleActionHeroReincarnationEntry{"BattleActionHeroReincarnation"};

} // namespace

} // namespace game
