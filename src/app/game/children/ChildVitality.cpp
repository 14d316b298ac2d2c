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
	Ref<Node> leaf = row.getChildren().front();
	while (int(row.getChildren().size()) < ChildCtrl::getMaxVitality())
		row.addChild(leaf->clone());
	forceDoLayout(row);
	UIUtil::createSpriteResourceTip(Ref<Node>(&row), {}, {.title = 790031, .desc = 790032});
}

void ChildVitality::show(int vitality, bool hasFallen)
{
	for (int i = 1; i <= int(node.getChildren().size()); i++) {
		Ref<Node> leaf = childOf<Node>(*node.getChildren()[size_t(i) - 1], "spEnergyIcon");
		leaf->stopAllActions();
		leaf->setVisible(i <= vitality + 1);
		leaf->setOpacity(i <= vitality ? full : faint);
	}
	if (hasFallen)
		playBroken(vitality + 1, 0);
}

void ChildVitality::playFall(int from, int to)
{
	constexpr double apart = 0.1;
	show(to);
	for (int leaf = from; leaf > to; leaf--)
		playBroken(leaf, apart * (from - leaf));
}

void ChildVitality::playBroken(int leaf, double delay)
{
	if (leaf < 1 || leaf > int(node.getChildren().size()))
		return;
	Ref<Node> cell = node.getChildren()[size_t(leaf) - 1];
	cell->after(delay, [this, cell] {
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_child_leafBroken",
									 .addToObj = childOf<Node>(*cell, "nodeAni_leafBroken"),
									 .isAutoRemove = true});
	});
}

} // namespace game
