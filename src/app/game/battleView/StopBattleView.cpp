/*
 * Offers to give up the battle or to go on with it; both buttons close the panel, and giving up
 * then starts the flight.
 */
#include "app/game/battleView/StopBattleView.h"

#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<StopBattleView> screen{"StopBattleView"};

StopBattleView::StopBattleView(engine::Node &layout) : touchPanel(layout)
{
	child<engine::Button>("btnGiveUp")->setClickCallback([this] { onBtnGiveUp(); });
	child<engine::Button>("btnContinue")->setClickCallback([this] { closePanel(); });
}

void StopBattleView::onBtnGiveUp()
{
	// The battle is looked up at the click, and without one the panel just closes.
	closePanel();
	if (auto battle = GameBattle::current())
		battle->startFleeBattle();
}

} // namespace game
