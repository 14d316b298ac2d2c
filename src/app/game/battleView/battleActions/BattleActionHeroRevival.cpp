#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionHeroRevival : BattleAction {
	Flow<> tabBattleActionDetail(Context &) override
	{
		Value effect = actParam["effect"];
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"])) {
			unit->doRevival();
			unit->playRevivalAnim();
			if (effect["healthCurrent"]) {
				unit->changeTo_HP(effect["healthCurrent"].toWhole());
				unit->updateView_HP(true);
			}
			if (effect) {
				effect.set("isEffectCure", true);
				unit->playEffectLabel(effect);
			}
		}
		co_await g_t::delay(1.5);
	}
};

const BattleActionClass<BattleActionHeroRevival> entry{"BattleActionHeroRevival"};

} // namespace

} // namespace game
