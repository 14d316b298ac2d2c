/*
 * Fills in the wave's banner, then leaves everything to one animation, whose last step closes the
 * panel. Nobody has to close it, and the back key can't.
 */
#include "app/game/battleView/boxes/BattleNoticeView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/BattleEnum.h"

namespace game {

const Screen<BattleNoticeView> battleNoticeViewScreen{"BattleNoticeView"};

BattleNoticeView::BattleNoticeView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	setSwallowTouches(false);
}

void BattleNoticeView::onInit(const Args &args)
{
	soundAux->playName("sound_battle_round");
	// Wave 2 of 3 shows "2/3"; wave 3 of 3, or any number beyond, counts as the last and hides the
	// count.
	bool isLast = args.number >= args.numberMax;
	child<Label>("lab_content")->setVisible(!isLast);
	child<Label>("lab_content")->setString(std::to_string(args.number) + "/" + std::to_string(args.numberMax));
	setLocalString(child<Label>("imgWave"), i18nt(!isLast                                        ? 991031
												  : args.battleType == BattleTypeEnum::MYTH_BOSS ? 991033
																								 : 991032));
	if (isLast)
		child<Sprite>("imgBG")->setSpriteFrame("bg_combat_19.png", false);
	auto notice = child("img_type");
	notice->setOpacity(0);
	notice->setScale(1.3);
	// Both run at once: it shrinks from 1.3 to its size in 0.2 seconds, while the fades and the
	// pause take 0.1 + 1.2 + 0.1 = 1.4 seconds before it closes.
	notice->run(together(
		{sequence({fadeIn(0.1), delay(1.2), fadeOut(0.1), call([this] { closePanel(); })}), eased(scaleTo(0.2, 1), "outBack")}));
}

} // namespace game
