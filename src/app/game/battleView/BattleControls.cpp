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
	view.child<Button>("Button_close")->setClickCallback([this] { showStopBattleView(); });
	view.child<Button>("btnCancelSelect")->setClickCallback([this] { view_.casting->clearEnemySelected(); });
	view.child<Button>("btnExplain")->setClickCallback([] { gUIMgr->showBox("RestrainView"); });
	view.child<Button>("btnHelp")->setClickCallback([this] { onClickHelpCallback_.call(); });
}

void BattleControls::showStopBattleView()
{
	if (!gBattleMgr->getIsGameOver())
		gUIMgr->showBox<StopBattleView>();
}

void BattleControls::setupButtonHelp(const Value &data)
{
	if (!data.isTable())
		return;
	auto button = view_.child<Button>("btnHelp");
	button->setVisible(data["btnHelpVisible"].toBool());
	if (const Value &picture = data["iconButtonHelpSpriteFrame"])
		button->loadTextures(picture.toText());
	onClickHelpCallback_ = data["onClickHelpCallback"];
}

} // namespace game
