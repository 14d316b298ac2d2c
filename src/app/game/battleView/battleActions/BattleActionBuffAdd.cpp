/*
 * Shows a buff that has just been laid on a target, in the way that its show type asks for.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/read/skillRead.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/battleView/units/BattleEnemyView.h"

namespace game {

namespace {

struct BattleActionBuffAdd : BattleAction {
	void play() override
	{
		// Stands before the lookup of the unit, so the weak point moves even if no unit is found;
		// column 0 means that there is none to move.
		if (int column = actParam["templateInfo"]["weakPointPos"].toInt())
			battleView->enemyView->updateWeakPointPosOfTarget(actParam["target"], column);
		auto unit = battleView->getCharNodeByInfo(actParam["target"]);
		if (!unit)
			return;
		int buffID = actParam["buffID"].toInt();
		switch (skillRead::getSkillBuffShowType(buffID)) {
		// Falls through on purpose: a Normal buff gets the alert and also the entry in the group,
		// a Partial one the entry alone.
		case BattleDef::BuffShowType::Normal: unit->playEffectLabelWithBuffAlert(buffID); [[fallthrough]];
		case BattleDef::BuffShowType::Partial: unit->buffGroup->addBuff(actParam); break;
		case BattleDef::BuffShowType::Special: unit->showBuffSpecial(buffID); break;
		default: break;
		}
	}
};

const BattleActionClass<BattleActionBuffAdd> battleActionBuffAddEntry{"BattleActionBuffAdd"};

} // namespace

} // namespace game
