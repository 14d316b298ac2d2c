/*
 * Fits the layout's texts to the kind of battle and wires two buttons: one closes the panel, the
 * other closes it and starts the flight. The texts are chosen in the constructor, so they show the
 * state at opening.
 */
#include "app/game/battleView/boxes/StopBattleView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

namespace game {

const Screen<StopBattleView> stopBattleViewScreen{"StopBattleView"};

StopBattleView::StopBattleView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setBlurBGEnable(false);
	auto battle = gBattleMgr->battleView();
	// Without a battle view or a time limit, or with auto battle on, the title stays as the layout
	// has it.
	if (battle && gBattleMgr->getIsTimeLimit() && !battle->autoBattle->getIsAutoBattleEnable())
		setLocalString(child<Label>("txtTitle"), i18nt("battle_goes_on"));
	int kind = gBattleMgr->getBattleType();
	if (kind == BattleTypeEnum::MYTH_BOSS || kind == BattleTypeEnum::ALLIANCE_BOSS)
		setLocalString(child<Label>("labFleeText"), i18nt("leave_boss"));
	if (kind == BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER)
		setLocalString(child<Label>("labFleeText"), i18nt("leave_challenge"));
	if (kind == BattleTypeEnum::COMPETITION) {
		setLocalString(child<Label>("labFleeText"), i18nt(490056));
		// Only the height shrinks: a box 400 high becomes 360.
		Size box = child("nodeMain")->getContentSize();
		child("nodeMain")->setContentSize(box.width, box.height - 40);
	}
	child<Button>("btnGiveUp")->setClickCallback([this] { onBtnGiveUp(); });
	child<Button>("btnContinue")->setClickCallback([this] { closePanel(); });
}

void StopBattleView::onBtnGiveUp()
{
	closePanel();
	// There may be no current battle; then closing the panel is all that happens.
	if (auto battle = GameBattle::current())
		battle->startFleeBattle();
}

} // namespace game
