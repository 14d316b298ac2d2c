#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/BattleWaves.h"

namespace game {

namespace {

struct BattleActionHeroPositionChange : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		if (actParam["battleSide"] && actParam["changeList"])
			co_await c.call("s2", battleView->waves->tabChangeCharacterPositionOfTeam(actParam["battleSide"].toText(),
																					  actParam["changeList"]));
	}
};

const BattleActionClass<BattleActionHeroPositionChange> battleActionHeroPositionChangeEntry{"BattleActionHeroPositionChange"};

} // namespace

} // namespace game
