/*
 * Shows how a battle ended, with word, sound and film over a darkening mask, then closes by
 * itself. Input only shortens this: a click on the mask closes the panel once canClose_ is set.
 */
#include "app/game/battleView/result/BattleResultView.h"

#include "app/game/commonView/effects/resultGround.h"
#include "app/game/gameFlow/sdk/soundAux.h"

#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

namespace game {

const Screen<BattleResultView> battleResultViewScreen{"BattleResultView"};

BattleResultView::BattleResultView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	child<Button>("btnMaskView")->setClickCallback([this] {
		if (canClose_)
			closePanel();
	});
}

void BattleResultView::onInit(const Args &args)
{
	bool isWin = args.resultTag == BattleResultEnum::WIN;
	// Raids on an alliance boss have their own grading for word and film, while the sound goes by
	// isWin alone.
	Outcome outcome = args.battleType == BattleTypeEnum::ALLIANCE_BOSS ? outcomeOfRaid(args.resultTag)
					  : isWin                                          ? Outcome::victory
																	   : Outcome::defeat;
	showResultWord(child<Label>("banner"), outcome);
	soundAux->playName(isWin ? "sound_battle_victory_show" : "sound_battle_defeat_show");
	showResultFilm(*this, outcome != Outcome::defeat);
	auto mask = child("mask");
	mask->setOpacity(0);
	mask->run(fadeTo(0.5, darkness));
	// Clicks in the first second do nothing, so a tap left over from the battle can't skip the
	// result. Without a click it closes after 2.5 s.
	node.after(1, [this] { canClose_ = true; });
	node.after(2.5, [this] { closePanel(); });
}

} // namespace game
