/*
 * Builds the units of a wave, then plays its opening up to the moment the player may act.
 * onBattleBegin() stores the boss to warn of and tabDefenderTeamEnter() loads the units; the flow
 * behind tabActualWaveBegan() relies on both, so they come first. That flow takes the wave number
 * from view_.battleCount, not from a parameter, so the view's count has to be current by then. The
 * notice and the boss warning are panels of their own, and the flow waits until they close.
 */
#include "app/game/battleView/BattleWaves.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleUtil.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/boxes/BattleNoticeView.h"
#include "app/game/battleView/boxes/BossAppearView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/text/Label.h"
#include "server/BattleEnum.h"

namespace game {

void BattleWaves::onBattleBegin(int battleCount)
{
	// Anything but a list of at least two entries becomes an empty Value, which actualWaveBegan()
	// tests to skip the warning. The assignment also clears the chief of the wave before.
	Value chief = gBattleMgr->getWaveAlarmChief(battleCount);
	alarmChief_ = chief.isList() && chief.size() > 1 ? chief : Value();
	updateBattleCountView();
}

void BattleWaves::updateBattleCountView()
{
	// The number shown comes from view_.battleCount, so that must be set before onBattleBegin() is
	// called.
	Value text = i18nt(130068, {{"Wave1", view_.battleCount}, {"Wave2", gBattleMgr->getWaveCount()}});
	setLocalString(view_.child<Label>("txtWaveCount"), text);
}

Tab BattleWaves::tabDefenderTeamEnter(int battleCount)
{
	return Tab{{"s1", [=, this](Context &c) {
					view_.enemyView->setTeamData(view_.defenderTeams);
					view_.enemyView->loadEnemys(battleCount);
					// Heroes are loaded with wave 1 alone and stay for the later ones; only the
					// enemies are loaded anew each time. The check for an empty list guards the
					// access to attackerTeams[0].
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
	int wave = view_.battleCount;
	view_.gemBoardView->setBoardMaskVisible(false);
	// Wave 1 short-circuits, so updateFieldEnvironment() runs from wave 2 on. It has to come
	// before the board tab is made below, which asks the scene for its board opacity.
	bool isFieldKnown = wave == 1 || view_.scene->updateFieldEnvironment(true); // without one of its own it stays where it is
	std::vector<Tab> together;
	if (isFieldKnown && view_.scene->isSceneMoveForwardEnabled)
		together.push_back(view_.scene->tabMoveForward());
	together.push_back(GameBattle::current()->gemClient->tabLoadBoard(actParam["allGemList"], actParam["gem"], actParam["gem2"],
																	  view_.scene->getChessBoardOpacity()));
	if (flag_isNeedPlayWaveNotice_)
		together.push_back(tabWaveNotice());
	// Movement, board and notice run side by side, and the longest of them decides when the boss
	// warning may start.
	co_await c.call("s4", g_t::joinWithArray(together));
	if (alarmChief_)
		co_await c.call("s6", tabBossAppear());
	co_await c.call("s7_b1", BattleUtil::tabFlowControlWait(BattleDef::FlowControl::Before_WaveBegan_UnitJoinIn, wave));
	view_.heroView->showHeros();
	co_await c.call("s8", view_.enemyView->tabShowEnemysJoinIn(gBattleMgr->getDefenderEnterType(wave)));
	if (int plotID = gBattleMgr->getSectionWavePlot(wave); plotID > 0) {
		co_await c.call("s10", gGameGuide->tabGenderPlot(c, plotID));
		co_await g_t::delay(0.2);
	}
	// Marked after the notice, the warning and the story, so the time they take does not count as
	// battle time.
	if (wave == 1)
		gBattleMgr->markBattleStartTimestamp();
	view_.autoBattle->resetBattleHintInterval();
	// Input opens only here, when units and board are in place; listeners of the message below
	// therefore find the player already able to act.
	view_.onWaitInput();
	send("MESSAGE_BATTLE_WAVEBEGAN_SHOWDONE");
}

// The battle waits for what it announces, so that keeps its pace. Only its content: the screen itself must close also when the
// battle is left, and its clock stands still.
static void keepPace(const basePanel &view)
{
	auto clock = GameBattle::current()->getScheduler();
	view.node.childByName("ccsView")->setTiming(clock->getVandoScheduler(), clock->getActionManager());
}

Tab BattleWaves::tabWaveNotice() const
{
	// Other battle types get an empty tab, so their waves begin without a notice.
	int battleType = gBattleMgr->getBattleType();
	if (battleType != BattleTypeEnum::PVE_CHAPTER && battleType != BattleTypeEnum::ACTIVITY_CHAPTER &&
		battleType != BattleTypeEnum::MYTH_BOSS)
		return {};
	BattleNoticeView::Args notice{.number = view_.battleCount, .numberMax = gBattleMgr->getWaveCount(), .battleType = battleType};
	return flow([notice](Context &c) -> Flow<> {
		// When no panel comes back, there is nothing to wait for and the flow ends at once, so the
		// wave is not held up.
		if (auto view = gUIMgr->show<BattleNoticeView>(notice)) {
			keepPace(*view);
			co_await c.call("close", view->tabWaitClose());
		}
	});
}

Tab BattleWaves::tabBossAppear() const
{
	return flow([alarmChief = alarmChief_](Context &c) -> Flow<> {
		BossAppearView::Args args{alarmChief};
		if (auto view = gUIMgr->showBox<BossAppearView>(args)) {
			keepPace(*view);
			co_await c.call("close", view->tabWaitClose());
		}
		co_await g_t::delay(0.01);
	});
}

Tab BattleWaves::tabChangeCharacterPositionOfTeam(const std::string &battleSide, const Value &changeList)
{
	// Any side other than DEFENDER is taken to be the heroes'.
	if (battleSide == BattleDef::BattleSide::DEFENDER)
		return view_.enemyView->tabChangeCharacterPosition(changeList);
	return view_.heroView->tabChangeCharacterPosition(changeList);
}

} // namespace game
