/*
 * Passes a buff's new life on to its target's buff group. Only Normal and Partial buffs count, as
 * these are the ones that BattleActionBuffAdd enters in the group; the others have no entry from
 * there to update.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/read/skillRead.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionBuffLifeUpdate : BattleAction {
	void play() override
	{
		int showType = skillRead::getSkillBuffShowType(actParam["buffID"].toInt());
		auto unit = battleView->getCharNodeByInfo(actParam["target"]);
		if (unit && (showType == BattleDef::BuffShowType::Normal || showType == BattleDef::BuffShowType::Partial))
			unit->buffGroup->updateBuffLife(actParam);
	}
};

const BattleActionClass<BattleActionBuffLifeUpdate> battleActionBuffLifeUpdateEntry{"BattleActionBuffLifeUpdate"};

} // namespace

} // namespace game
