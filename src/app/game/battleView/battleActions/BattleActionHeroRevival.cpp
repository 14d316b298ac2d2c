#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"

namespace game {

namespace {

// Whom his death itself calls back is still falling: he would stand up and then be hidden by the end of his fall.
Flow<> untilAllHaveFallen(Context &)
{
	Ref<GameBattle> battle = GameBattle::current();
	auto isAnyFalling = [&] {
		auto tasks = battle->getSub("roundDummy");
		return tasks ? tasks->hasSub("tab_play_hero_dead") : battle->hasSub("tab_play_hero_dead");
	};
	while (isAnyFalling())
		co_await g_t::delay(0);
}

struct BattleActionHeroRevival : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		Value effect = actParam["effect"];
		if (auto unit = battleView->getCharNodeByInfo(actParam["target"])) {
			unit->doRevival();
			if (effect["healthCurrent"]) // at once: the next blow may come before he stands
				unit->changeTo_HP(effect["healthCurrent"].toWhole());
			co_await c.call("fallen", flow(untilAllHaveFallen));
			if (!unit || unit->isDead) // once more
				co_return;
			unit->playRevivalAnim();
			unit->updateView_HP(true);
			if (effect) {
				effect.set("isEffectCure", true);
				unit->playEffectLabel(effect);
			}
		}
		co_await g_t::delay(1.5);
	}
};

const BattleActionClass<BattleActionHeroRevival> battleActionHeroRevivalEntry{"BattleActionHeroRevival"};

} // namespace

} // namespace game
