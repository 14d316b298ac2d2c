/*
 * Runs the USE_SKILL_GROUP insertion with this action's parameters and waits for it, so whatever
 * is inserted there holds this action up until it is done.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

namespace {

struct BattleActionUseSkillGroup : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		Tab inserted = tabInsertion("USE_SKILL_GROUP", Value::table({{"actParam", actParam}}));
		co_await c.call("s4", inserted);
	}
};

const BattleActionClass<BattleActionUseSkillGroup> battleActionUseSkillGroupEntry{"BattleActionUseSkillGroup"};

} // namespace

} // namespace game
