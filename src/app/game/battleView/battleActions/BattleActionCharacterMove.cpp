/*
 * Sorts the children of a move into three lists and plays these one after another, each in an
 * order of its own. setupSubPerformOrder fills the lists, so it has to run before tabBattleAction,
 * which plays them in place of the children as they stand in the node.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/read/skillRead.h"

namespace game {

namespace {

// The enemies' skills come one after another; their normal attacks follow close upon each other; then all the rest.
struct BattleActionCharacterMove : BattleAction {
	void setupSubPerformOrder() override
	{
		for (const Value &child : actionData["subActions"].items()) {
			const Value &param = child["actParam"];
			bool isUse = child["actType"] == int(BattleDef::ActType::USE_SKILL_GROUP);
			// What an attacker casts goes to the skills whatever its type; the test for a normal
			// attack is reached only for the other side.
			if (param["caster"]["battleSide"] == BattleDef::BattleSide::ATTACKER)
				skills_.push(child);
			else if (isUse)
				(skillRead::getSkillActiveIsNormalAttack(param["skillGroupID"].toInt()) ? normalAttacks_ : skills_).push(child);
			else
				others_.push(child);
		}
	}
	Flow<> tabBattleActionDetail(Context &c) override
	{
		Tab inserted = tabInsertion("CHARACTER_MOVE", Value::table({{"actParam", actParam}}));
		co_await c.call("s4", inserted);
		co_await g_t::delay(0);
	}
	Flow<> tabBattleAction(Context &c) override
	{
		co_await callDetail(c);
		co_await c.call("s4", tabSubActions_Sequence(skills_));
		// The delay lies between starts, not between an end and a start: three attacks begin at 0,
		// 0.9 and 1.8.
		co_await c.call("s6", tabSubActions_SeqDelay(normalAttacks_, 0.9));
		co_await c.call("s8", tabSubActions_Parallel(others_));
	}
	Value skills_ = Value::list(), normalAttacks_ = Value::list(), others_ = Value::list();
};

const BattleActionClass<BattleActionCharacterMove> battleActionCharacterMoveEntry{"BattleActionCharacterMove"};

} // namespace

} // namespace game
