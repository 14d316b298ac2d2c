/*
 * Draws a troop with the growth that a choice would bring, and plays what follows a real one.
 * setTroop stores the troop and draws it at rest; preview works out the level and experience after
 * a gain and lets showGrowth draw them, at once or step by step. shown_ links the steps, as it
 * holds what the bar shows at the moment. A level-up goes from flyToTroop to celebrate, with
 * btnBlock visible until the effects are over.
 */
#include "app/game/guards/GuardRaiseView.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/guards/GuardGrowUp.h"
#include "engine/text/Label.h"

namespace game {

GuardRaiseView::GuardRaiseView(Node &layout) : touchPanel(layout)
{
	child("btnBlock")->setVisible(false);
}

void GuardRaiseView::setTroop(const GuardTroop &troop)
{
	// Stored first, because preview and room read troop_ and not the argument.
	troop_ = troop;
	setLocalString(child<Label>("labGuardName"), i18nt(GuardRead::getGuardBaseCfg(troop.troopsID)["troopName"]));
	guards::showTroop(*this, troop.troopsID);
	preview(0);
}

void GuardRaiseView::onRestore()
{
	// Looked up by unique id, since levels may have changed or the troop may be gone; without it
	// there is nothing to raise and the panel closes.
	GuardTroopPtr now = ctrl<GuardCtrl>().getTroopsItemByID(troop_.uniqueID);
	if (!now)
		return closePanel();
	setTroop(*now);
	refill();
}

void GuardRaiseView::preview(int64_t exp, bool isRolling)
{
	constexpr double ofLevel = 0.2;
	// Surplus is cut off, so the label tells what really counts: with room for 120, a gain of 150
	// reads as 120.
	exp = std::min(exp, room());
	child<Label>("labAddExp")->setString(exp > 0 ? "+" + ZadaDConvertNumberWithIndentation(double(exp)) : "");
	guards::Growth then = guards::grownBy(troop_.troopsID, {troop_.level, troop_.levelExp}, exp);
	// A roll still under way would go on drawing its own older target over the new one.
	UIUtil::stopBarChangeAction(growing);
	if (!isRolling || then == shown_)
		return showGrowth(then);
	auto needOf = [id = troop_.troopsID](int level) {
		return double(GuardRead::getGuardLevelUpSingleCfg(id, level)["expNeed"].toWhole());
	};
	// The steps are rounded up to whole points, and the closing call draws the exact target.
	// needOf holds the troop's id by value because it is used after preview has returned.
	UIUtil::playBarChangeAction(
		{.bar = child<ProgressBar>("barThen"),
		 .startLevel = shown_.level,
		 .startValue = double(shown_.exp),
		 .toLevel = then.level,
		 .toValue = double(then.exp),
		 .levelValue = needOf,
		 .maxLevel = GuardRead::getGuardMaxLevel(troop_.troopsID),
		 .maxTime = ofLevel},
		[this](double value, double, int level) { showGrowth({level, int64_t(std::ceil(value))}); },
		[this, then] { showGrowth(then); }, growing);
}

void GuardRaiseView::showGrowth(const guards::Growth &then)
{
	// Stored at every step, so a roll that is cut short is continued from where the bar stood.
	shown_ = then;
	int levels = then.level - troop_.level;
	guards::showLevel(*this, troop_.troopsID, then.level);
	// A gain that just fills level 5, needing 300, gives level 6 with 0. With showsFilled_ it is
	// drawn as 300 of 300 on level 5, though the level label already says 6.
	bool isExact = showsFilled_ && levels > 0 && !then.exp;
	int64_t need = GuardRead::getGuardLevelUpSingleCfg(troop_.troopsID, then.level - 1)["expNeed"].toWhole();
	guards::Growth drawn = isExact ? guards::Growth{then.level - 1, need} : then;
	guards::showExp(*this, troop_.troopsID, drawn);
	// showExp has put the future share on this bar; it is copied to barThen before the present
	// share replaces it. With 60 of 300 there and 90 to come, barThen gets 50 percent and this bar
	// 20. Once the level drawn is another, the present share is 0.
	auto present = child<ProgressBar>("expProgressBar"); // what is there already lies over what would come
	child<ProgressBar>("barThen")->setPercent(present->getPercent());
	int64_t full = GuardRead::getGuardLevelUpSingleCfg(troop_.troopsID, troop_.level)["expNeed"].toWhole();
	if (drawn.level != troop_.level)
		present->setPercent(0);
	else if (full)
		present->setPercent(100.0 * double(troop_.levelExp) / double(full));
	guards::showAttributes(*this, troop_.troopsID, troop_.level, then.level);
	child<Label>("labAddLevel")->setString(levels > 0 ? "+" + std::to_string(levels) : "");
}

bool GuardRaiseView::canGrow() const
{
	if (room())
		return true;
	soundAux->playClickError();
	ZadaDShowMsgTip(i18nt(383021));
	return false;
}

void GuardRaiseView::flyToTroop(const Node &from)
{
	child("btnBlock")->setVisible(true);
	UIUtil::particleFlyAni(Ref<Node>(&node), from.toWorld({}), child("nodeGuardGetAni")->toWorld({}));
}

// The bar shines before a new level is shown.
void GuardRaiseView::celebrate(const Value &content, const char *fullSound)
{
	constexpr double pause = 0.33;
	ZadaDPlayCreatorAnim(*this,
						 {.layout = "effect_ui_guard_cardGet", .addToObj = child("nodeGuardGetAni"), .isAutoRemove = true});
	// Taken now, because the callers replace troop_ right after this returns, while the rest runs
	// later. fullSound is kept as a bare pointer, so it must outlive the pause, as a literal does.
	GuardGrowUp::Args grown{troop_.troopsID, content["oldLevel"].toInt(), content["level"].toInt()};
	node.after(pause, [this, grown, fullSound] {
		auto finish = [this, grown] {
			child("btnBlock")->setVisible(false);
			if (grown.newLevel > grown.oldLevel)
				gUIMgr->showBox<GuardGrowUp>(grown);
		};
		// Without a new level there is no bar effect to wait for, and btnBlock is hidden at once.
		if (grown.newLevel <= grown.oldLevel)
			return finish();
		if (fullSound)
			soundAux->playName(fullSound);
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_guard_expBar",
									 .addToObj = child("nodeExpAni"),
									 .isAutoRemove = true,
									 .onAutoRemoveHandle = finish});
	});
}

} // namespace game
