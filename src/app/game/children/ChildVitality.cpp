/*
 * Keeps a row of leaves in step with a number, counting leaves from 1. show sets the row at once;
 * playFall starts from show and then takes leaves away by timers, whose handles wait in falling_.
 */
#include "app/game/children/ChildVitality.h"

#include "app/common/helpers/animations.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"
#include "engine/layout/Container.h"
#include "engine/node/Actions.h"

namespace game {

constexpr double faint = 60, full = 255;

ChildVitality::ChildVitality(Node &row) : View(row)
{
	// The layout must bring one leaf to copy: a maximum of 5 adds four clones.
	Ref<Node> leaf = row.getChildren().front();
	while (int(row.getChildren().size()) < ChildCtrl::getMaxVitality())
		row.addChild(leaf->clone());
	forceDoLayout(row);
	UIUtil::createSpriteResourceTip(Ref<Node>(&row), {}, {.title = 790031, .desc = 790032});
}

void ChildVitality::show(int vitality, bool hasFallen)
{
	// Falls still pending would hide leaves of the new state later on.
	for (auto fall : std::exchange(falling_, {}))
		node.unschedule(fall);
	for (int i = 1; i <= int(node.getChildren().size()); i++) {
		Ref<Node> leaf = childOf<Node>(*leafAt(i), "spEnergyIcon");
		leaf->stopAllActions();
		// With vitality 3, leaves 1 to 3 are full, leaf 4 is faint and the rest are hidden.
		leaf->setVisible(i <= vitality + 1);
		leaf->setOpacity(i <= vitality ? full : faint);
	}
	if (hasFallen)
		playBroken(vitality + 1);
}

double ChildVitality::playFall(int from, int to, std::function<void()> last)
{
	constexpr double apart = 0.1, breaks = 0.3;
	show(from);
	// From 5 to 2, leaves 5, 4 and 3 go at 0, 0.1 and 0.2 seconds, and the result is 0.5. If
	// given, last replaces the hiding and breaking of leaf 3, so the caller must show the final
	// state there. If nothing falls, last is not called.
	for (int leaf = from; leaf > to; leaf--)
		falling_.push_back(node.after(apart * (from - leaf), [this, leaf, last = leaf == to + 1 ? last : nullptr] {
			if (last)
				return last();
			if (Ref<Node> cell = leafAt(leaf))
				childOf<Node>(*cell, "spEnergyIcon")->setVisible(false);
			playBroken(leaf);
		}));
	return apart * (from - to - 1) + breaks;
}

Ref<Node> ChildVitality::leafAt(int point) const
{
	return point >= 1 && point <= int(node.getChildren().size()) ? node.getChildren()[size_t(point) - 1] : nullptr;
}

void ChildVitality::playBroken(int leaf)
{
	if (Ref<Node> cell = leafAt(leaf))
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_child_leafBroken",
									 .addToObj = childOf<Node>(*cell, "nodeAni_leafBroken"),
									 .isAutoRemove = true});
}

} // namespace game
