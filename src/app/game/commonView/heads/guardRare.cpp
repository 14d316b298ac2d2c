/*
 * Fills the rarity label and the looping shine of a troop from its base config row, replacing
 * whatever shine the node held before.
 */
#include "app/game/commonView/heads/guardRare.h"

#include "app/common/helpers/animations.h"
#include "app/common/read/guardRead.h"
#include "engine/text/Label.h"

namespace game {

void showGuardRare(const View &on, int64_t troopsID)
{
	Value row = GuardRead::getGuardBaseCfg(troopsID), effect = row["rareEffects"]; // [kind, scale]
	int rare = row["attributeRare"].toInt();
	on.child<Label>("labRare")->setString(rare ? std::to_string(rare) : "");
	constexpr const char *kinds[] = {"effect_collection_shinetips", "effect_ui_guard_expIcon"};
	Ref<Node> place = on.child("nodeRareAni");
	place->removeAllChildren();
	// A negative kind becomes a huge size_t and fails the upper bound, so kind - 1 stays a valid
	// index.
	if (size_t kind = size_t(effect.at(1).toInt()); kind >= 1 && kind <= std::size(kinds))
		if (Ref<Node> shine = ZadaDPlayCreatorAnim(on, {.layout = kinds[kind - 1], .addToObj = place, .loop = true}).node)
			shine->setScale(effect.at(2).toReal(1));
}

} // namespace game
