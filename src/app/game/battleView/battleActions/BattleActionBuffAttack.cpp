/*
 * Plays what a buff does to its targets. Only actionAttacked is replaced, so the wait for each
 * target stays that of the base; the effects are then marked by the base's effectAttacked, with no
 * test for a miss or a reflex.
 */
#include "app/game/battleView/battleActions/BattleActionAttackBase.h"

#include "app/common/read/skillRead.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

// A buff hurts or heals: its icon stands beside the number.
struct BattleActionBuffAttack : BattleActionAttackBase {
	void actionAttacked(const Value &attacked) override
	{
		int buffID = actParam["buffID"].toInt(), showType = skillRead::getSkillBuffShowType(buffID);
		auto unit = battleView->getCharNodeByInfo(attacked["actParam"]["target"]);
		if (unit && showType != BattleDef::BuffShowType::None && harms(attacked))
			unit->playOnHurt(0, 0.1);
		// Only a Normal buff passes its icon on; for the others effectAttacked sets neither isBuff
		// nor buffIcon.
		std::string icon = showType == BattleDef::BuffShowType::Normal ? skillRead::getSkillBuffIconRes(buffID) : "";
		for (const Value &hit : attacked["subActions"].items())
			if (hit["actType"] == int(BattleDef::ActType::EFFECT_HIT))
				for (const Value &effectNode : hit["subActions"].items())
					effectAttacked(effectNode, icon);
	}

	static bool harms(const Value &attacked) // who is healed doesn't cry out
	{
		// One cure among the children of any hit is enough for false, even beside damage; without
		// any effect the answer is true.
		for (const Value &hit : attacked["subActions"].items())
			for (const Value &effectNode : hit["subActions"].items())
				if (effectNode["actType"] == int(BattleDef::ActType::EFFECT_CURE))
					return false;
		return true;
	}
};

const BattleActionClass<BattleActionBuffAttack> battleActionBuffAttackEntry{"BattleActionBuffAttack"};

} // namespace

} // namespace game
