/*
 * Shows that a talent buff has gone off, on its caster and not on a target. For a buff of another
 * show type, or a caster without a node, play() does nothing.
 */
#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

#include "app/common/read/skillRead.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionBuffTriggerGroup : BattleActionGroupBase {
	void play() override
	{
		int buffID = actParam["buffID"].toInt();
		auto unit = battleView->getCharNodeByInfo(actParam["caster"]);
		if (unit && skillRead::getSkillBuffShowType(buffID) == BattleDef::BuffShowType::TalentBuffTrigger)
			unit->playTalentBuffTrigger(buffID);
	}
};

const BattleActionClass<BattleActionBuffTriggerGroup> battleActionBuffTriggerGroupEntry{"BattleActionBuffTriggerGroup"};

} // namespace

} // namespace game
