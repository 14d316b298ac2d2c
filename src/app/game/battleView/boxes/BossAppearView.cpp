/*
 * Builds the boss's figure and name from the alarm data, starts the show and closes the panel when
 * it ends. Closing always has a trigger: the animation's last frame or, if there is no animation,
 * a timer. The closing message goes out from onDestroy, so it is tied to the panel's end and not
 * to either trigger.
 */
#include "app/game/battleView/boxes/BossAppearView.h"

#include "app/common/gameMessageManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/monsterStateRead.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Log.h"
#include "engine/text/Label.h"

namespace game {

const Screen<BossAppearView> bossAppearViewScreen{"BossAppearView"};

BossAppearView::BossAppearView(Node &layout) : basePanel(layout, true)
{
	setIsHidePrePanel(false);
	setAutoClose(false);
	setCantNavigateBack();
}

void BossAppearView::onInit(const Args &args)
{
	// The list is read with at(), which counts from 1: 2 is the monster, 3 the title, 4 the scale
	// and place.
	const Value &chief = args.alarmChief;
	int monsterID = chief.at(2).toInt();
	if (!monsterID)
		reportOnce("boss " + chief.dump(), "a boss appears who is no monster: " + chief.dump());
	auto avatar = gameUnitViewsUtils::createAvatarBattleView(monsterStateRead::getMonsterAvatarID(monsterID));
	// The scale is in percent on top of 2.4: 150 gives 3.6, and a missing one counts as 100 and
	// gives 2.4.
	avatar->setExtraScale(2.4 * chief.at(4).at(1).toReal(100) / 100);
	avatar->enableMask(child("gradientMaskSprite"));
	avatar->playAnimSkill();
	child("avatarContainer")->addChild(avatar->getNode());
	avatar->getNode()->setPosition(chief.at(4).at(2).toReal(), chief.at(4).at(3).toReal());
	// A boss without a title's text keeps the label as the layout has it.
	if (chief.at(3).toInt() > 0)
		setLocalString(child<Label>("labHeroTitle"), i18nt(chief.at(3)), true);
	setLocalString(child<Label>("labHeroName"), i18nt(monsterStateRead::getName(monsterID)), true);
	child("nodeAni")->setCascadeOpacityEnabledEx(true); // he goes as the light does
	soundAux->playName("sound_battle_bossout");
	auto playing = ZadaDPlayCreatorAnim(*this, {.target = child("waveBossShow")});
	// Closing is put off with after(0), so that the panel isn't taken down from within its own
	// animation's callback.
	if (playing.action)
		playing.action->setLastFrameCallback(*this, [this] { node.after(0, [this] { closePanel(); }); });
	else
		node.after(1.5, [this] { closePanel(); });
}

void BossAppearView::onDestroy(bool, bool)
{
	send("MESSAGE_BATTLE_BA_BOSS_APPEAR_CLOSE");
}

} // namespace game
