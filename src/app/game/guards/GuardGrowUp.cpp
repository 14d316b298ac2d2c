/*
 * Celebrates a troop's new level with numbers, attributes, video, sound and animation, and tells
 * the power gained when the panel closes. onInit keeps its arguments in grown_, because
 * onExitPanel needs both levels again.
 */
#include "app/game/guards/GuardGrowUp.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/videos.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/guards/guardLooks.h"
#include "engine/text/Label.h"
#include "server/PlayerEnum.h"

namespace game {

const Screen<GuardGrowUp> guardGrowUpScreen{"GuardGrowUp"};

void GuardGrowUp::onInit(const Args &args)
{
	grown_ = args;
	guards::showTroop(*this, args.troopsID);
	guards::showLevel(*this, args.troopsID, args.newLevel);
	setLocalString(child<Label>("txtTitle"), i18nt(GuardRead::getGuardBaseCfg(args.troopsID)["troopName"]));
	child<Label>("numBefore")->setString(std::to_string(args.oldLevel));
	child<Label>("numAfter")->setString(std::to_string(args.newLevel));
	guards::showGrownAttributes(*this, args.troopsID, args.oldLevel, args.newLevel);
	showVideo(*child("nodeLight"), "vfx_ui_guard_upState");
	soundAux->playName("sound_guard_levelUp");
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_guard_growUp", .addToObj = child("nodeGrowAni"), .isAutoRemove = true});
}

void GuardGrowUp::onExitPanel()
{
	// Each level's row holds its whole power, not the step from the level before, so the gain is a
	// difference across all levels climbed.
	auto power = [this](int level) { return GuardRead::getGuardLevelUpSingleCfg(grown_.troopsID, level)["power"].toWhole(); };
	ctrl<KingdomPowerCtrl>().getPowerListAdd({KingdomPowerEnum::GUARD}); // the troops that it took in are gone: that is no gain
	// From a level with power 500 to one with 900 the tip shows 400. Without a gain there is no
	// tip.
	if (int64_t gain = power(grown_.newLevel) - power(grown_.oldLevel); gain > 0)
		ZadaDShowKingdomPowerValTip(gain);
}

} // namespace game
