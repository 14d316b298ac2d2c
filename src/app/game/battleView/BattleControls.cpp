#include "app/game/battleView/BattleControls.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/StopBattleView.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/widget/Button.h"

namespace game {

BattleControls::BattleControls(BattleView &view)
	: view_(view), inputBlockGemBoard_(view.child("inputBlockGemBoard")), inputBlockAutoBattle_(view.child("inputBlockAutoBattle")),
	  inputBlockGame_(view.child("inputBlockGame"))
{
	for (auto &block : {inputBlockGemBoard_, inputBlockAutoBattle_, inputBlockGame_})
		block->setVisible(false);
	view.child<engine::Button>("Button_close")->setClickCallback([this] { showStopBattleView(); });
	view.child<engine::Button>("btnCancelSelect")->setClickCallback([this] { view_.casting->clearEnemySelected(); });
}

void BattleControls::showStopBattleView()
{
	if (!gBattleMgr->getIsGameOver())
		gUIMgr->showBox<StopBattleView>();
}

} // namespace game
