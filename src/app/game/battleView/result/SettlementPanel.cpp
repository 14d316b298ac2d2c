/*
 * Takes one choice of where to go and keeps the screen up until the battle is gone. selectJump
 * gives the target to gBattleMgr and sets isChosen_, which ends tabWaitSelectJump; a flow then
 * closes the panel once there is no current GameBattle.
 */
#include "app/game/battleView/result/SettlementPanel.h"

#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"

namespace game {

SettlementPanel::SettlementPanel(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
}

void SettlementPanel::selectJump(int jumpID, const Value &param)
{
	if (isChosen_)
		return;
	if (!ctrl<SystemJumpCtrl>().isUnlock(jumpID)) {
		ctrl<SystemJumpCtrl>().JumpTo(jumpID);
		return;
	}
	gBattleMgr->setBattleEndJumpData(jumpID, param);
	if (auto mask = node.find("btnMaskView"))
		mask->setVisible(true);
	// Set before the hook, so that a selectJump made from within it returns at once.
	isChosen_ = true;
	onJumpSelected();
	// The flow runs in gBattleMgr and tests its ViewRef, since the panel may be closed from
	// elsewhere first.
	gBattleMgr->call("settlement", flow([view = ViewRef<SettlementPanel>(this)](Context &) -> Flow<> {
						 while (GameBattle::current())
							 co_await g_t::delay(0);
						 if (view && !view->isClosed())
							 gUIMgr->close(view, true);
					 }));
}

Tab SettlementPanel::tabWaitSelectJump()
{
	return flow([view = ViewRef<SettlementPanel>(this)](Context &) -> Flow<> {
		while (view && !view->isChosen_)
			co_await g_t::delay(0);
	});
}

} // namespace game
