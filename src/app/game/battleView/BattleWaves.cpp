#include "app/game/battleView/BattleWaves.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattleEnemyView.h"
#include "app/game/battleView/BattleHeroView.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/GemBoardView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/node/Actions.h"

namespace game {

static Value waveText(int wave)
{
	return i18nt(130068, {{"Wave1", wave}, {"Wave2", gBattleMgr->getWaveCount()}});
}

void BattleWaves::updateBattleCountView() { setLocalString(view_.child<engine::Label>("txtWaveCount"), waveText(view_.battleCount)); }

Tab BattleWaves::tabDefenderTeamEnter(int battleCount)
{
	return Tab{{"s1", [=, this](Context &c) {
					view_.enemyView->setTeamData(view_.defenderTeams);
					view_.enemyView->loadEnemys(battleCount);
					for (auto &enemy : view_.enemyView->getUnitsList())
						enemy->node.setVisible(false);
					if (battleCount == 1 && !view_.attackerTeams.empty()) {
						view_.heroView->setTeamData(view_.attackerTeams[0]);
						view_.heroView->loadHeros();
						view_.heroView->showHeros();
					}
					c.call("s2", g_t::delay(0));
				}}};
}

Tab BattleWaves::tabActualWaveBegan(const Value &actParam)
{
	return flow([=, this](Context &c) { return actualWaveBegan(c, actParam); });
}

Flow<> BattleWaves::actualWaveBegan(Context &c, Value actParam)
{
	auto &gems = *GameBattle::current()->gemClient;
	int wave = view_.battleCount;
	view_.gemBoardView->setBoardMaskVisible(false);
	std::vector<Tab> together{gems.tabLoadBoard(actParam["allGemList"], actParam["gem"], actParam["gem2"]), tabWaveNotice()};
	if (wave > 1) {
		view_.scene->updateFieldEnvironment();
		together.push_back(view_.scene->tabMoveForward());
	}
	co_await c.call("show", g_t::joinWithArray(together));
	co_await c.call("joinIn", view_.enemyView->tabShowEnemysJoinIn(gBattleMgr->getDefenderEnterType(wave)));
	if (wave == 1)
		gBattleMgr->markBattleStartTimestamp();
	view_.onWaitInput();
	send("MESSAGE_BATTLE_WAVEBEGAN_SHOWDONE");
}

Tab BattleWaves::tabWaveNotice()
{
	return flow([this](Context &) -> Flow<> {
		auto notice = view_.child("nodeWaveNotice");
		setLocalString(*notice->find<engine::Label>("txtWaveNotice"), waveText(view_.battleCount));
		notice->setVisible(true);
		notice->setOpacity(0);
		notice->setScale(1.4);
		notice->run(engine::sequence({engine::together({engine::fadeIn(0.15), engine::eased(engine::scaleTo(0.2, 1), "outBack")}),
									  engine::delay(0.7), engine::fadeOut(0.2), engine::hide()}));
		co_await g_t::delay(0.8);
	});
}

Tab BattleWaves::tabChangeCharacterPositionOfTeam(const std::string &battleSide, const Value &changeList)
{
	if (battleSide == BattleDef::BattleSide::DEFENDER)
		return view_.enemyView->tabChangeCharacterPosition(changeList);
	return view_.heroView->tabChangeCharacterPosition(changeList);
}

} // namespace game
