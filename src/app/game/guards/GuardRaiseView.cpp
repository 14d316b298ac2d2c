#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/guards/GuardGrowUp.h"
#include "app/game/guards/GuardRaiseView.h"
#include "engine/text/Label.h"

namespace game {

GuardRaiseView::GuardRaiseView(Node &layout) : touchPanel(layout) { child("btnBlock")->setVisible(false); }

void GuardRaiseView::setTroop(const GuardTroop &troop)
{
	troop_ = troop;
	setLocalString(child<Label>("labGuardName"), i18nt(GuardRead::getGuardBaseCfg(troop.troopsID)["troopName"]));
	guards::showTroop(*this, troop.troopsID);
	preview(0);
}

void GuardRaiseView::preview(int64_t exp)
{
	exp = std::min(exp, room());
	guards::Growth then = guards::grownBy(troop_.troopsID, {troop_.level, troop_.levelExp}, exp);
	guards::showLevel(*this, troop_.troopsID, then.level);
	guards::showExp(*this, troop_.troopsID, then);
	guards::showAttributes(*this, troop_.troopsID, troop_.level, then.level);
	int levels = then.level - troop_.level;
	child<Label>("labAddLevel")->setString(levels > 0 ? "+" + std::to_string(levels) : "");
	child<Label>("labAddExp")->setString(exp > 0 ? "+" + std::to_string(exp) : "");
}

bool GuardRaiseView::canGrow() const
{
	if (room())
		return true;
	soundAux->playClickError();
	ZadaDShowMsgTip(i18nt(383021));
	return false;
}

void GuardRaiseView::celebrate(const Value &content)
{
	constexpr double seen = 0.6;
	child("btnBlock")->setVisible(true);
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_guard_cardGet", .addToObj = child("nodeGuardGetAni"), .isAutoRemove = true});
	soundAux->playName("sound_guard_particleFly");
	GuardGrowUp::Args grown{troop_.troopsID, content["oldLevel"].toInt(), content["level"].toInt()};
	node.after(seen, [this, grown] {
		child("btnBlock")->setVisible(false);
		if (grown.newLevel <= grown.oldLevel)
			return;
		soundAux->playName("sound_guard_expFull");
		gUIMgr->showBox<GuardGrowUp>(grown);
	});
}

} // namespace game
