/*
 * Fills the defeat side of the reward screen: init sets the returned stamina and ties the four
 * buttons to one callback, hide takes a card out of the row, and showAni fades three cards in.
 */
#include "app/game/battleView/result/RewardDefeat.h"

#include "app/common/helpers/numberTexts.h"
#include "engine/layout/Container.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

constexpr std::pair<const char *, RewardDefeat::Way> ways[] = {{"btnAdjustTeam", RewardDefeat::Way::adjustTeam},
															   {"btnImproveQuality", RewardDefeat::Way::improveHeroes},
															   {"btnProduceItem", RewardDefeat::Way::produceItems},
															   {"btnPackage", RewardDefeat::Way::package}};

RewardDefeat::RewardDefeat(Node &layout) : View(layout) {}

void RewardDefeat::init(int64_t staminaBack, std::function<void(Way way)> chosen)
{
	child("nodeReturn")->setVisible(staminaBack > 0);
	child<Label>("numStamina")->setString("+" + numberText(double(staminaBack)));
	for (auto &[button, way] : ways)
		child<Button>(button)->setClickCallback([chosen, way = way] { chosen(way); });
}

void RewardDefeat::hide(const char *card)
{
	child(card)->setVisible(false);
	// Laid out again, so that the remaining cards close up over the hidden one.
	forceDoLayout(*child("rowWays"));
}

void RewardDefeat::showAni()
{
	// The cards start at 0, 0.1 and 0.2 seconds and fade for 0.3 each.
	double wait = 0;
	for (const char *card : {"bgAdjustTeam", "bgImproveQuality", "bgProduceItem"}) {
		Ref<Node> shown = child(card);
		shown->setCascadeOpacityEnabledEx(true);
		shown->setOpacity(0);
		shown->run(sequence({delay(wait), fadeIn(0.3)}));
		wait += 0.1;
	}
}

} // namespace game
