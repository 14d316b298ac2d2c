/*
 * Draws one troop as a card and collects the cards of a camp for the lists. guardCards pairs each
 * troop with its parties, and init takes such a record and sets the card back to a plain look.
 * showAsMaterial then adds the look for merging, so it has to follow init. Taps hand the stored
 * record to the callback of the list's owner.
 */
#include "app/game/guards/GuardTroopsItem.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

GuardTroopsItem::GuardTroopsItem(Node &card) : View(card)
{
	auto button = child<Button>("btnDetail");
	button->passDrags();
	button->setActionTarget(Ref<Node>(&card));
	button->setClickCallback([this] {
		if (tapped_)
			tapped_(record_);
	});
	child<Button>("btnShowDetail")->setClickCallback([this] {
		gUIMgr->showBox("GuardAttributeDetail", toRecord(*record_.troop));
	});
	// Lets the fade of runSwallowedAni reach the card's pictures and labels.
	card.setCascadeOpacityEnabledEx(true);
}

void GuardTroopsItem::init(const Record &record, int)
{
	record_ = record;
	// The card may have been faded out by runSwallowedAni; a reused one would stay invisible
	// without this.
	node.stopAllActions();
	node.setOpacity(255);
	guards::showTroop(*this, record.troop->troopsID);
	guards::showLevel(*this, record.troop->troopsID, record.troop->level);
	child("nodeTeamName")->setVisible(bool(record.parties));
	std::string groups;
	// Groups 1 and 3 give "1,3", and a PVP party adds its word after a slash. With PVP alone the
	// word stands without the leading text.
	for (int group : record.parties.groups)
		groups += (groups.empty() ? "" : ",") + std::to_string(group);
	if (record.parties.isPVP)
		groups += (groups.empty() ? "" : "/") + i18n(140275);
	child<Label>("labTeam")->setString((record.parties.groups.empty() && !groups.empty() ? "" : i18n(140285)) + groups);
	setPicked(false);
	child("btnShowDetail")->setVisible(false);
}

void GuardTroopsItem::showAsMaterial(bool isPicked)
{
	setPicked(isPicked);
	// Has to follow setPicked, which darkens by the pick alone and would light up a card that is
	// in a party.
	darken(isPicked || record_.parties);
	child("btnShowDetail")->setVisible(true);
}

void GuardTroopsItem::setPicked(bool isPicked)
{
	child("frameSelect")->setVisible(isPicked);
	darken(isPicked);
}

void GuardTroopsItem::darken(bool isDark)
{
	constexpr Color dark{120, 120, 120}, light{255, 255, 255};
	for (const char *part : {"bgGuard", "imgGuard", "frameGuard"})
		child(part)->setColor(isDark ? dark : light);
}

void GuardTroopsItem::runSwallowedAni()
{
	ZadaDPlayCreatorAnim(*this,
						 {.layout = "effect_ui_guard_cardDissolve", .addToObj = child("nodeTroopAni"), .isAutoRemove = true});
	// Over after 0.42 seconds, before the 0.6 of the flight end and the list is refilled.
	node.run(sequence({delay(0.1), fadeOut(0.32)}));
}

std::vector<GuardTroopsItem::Record> guardCards(int camp)
{
	std::vector<GuardTroopsItem::Record> cards;
	for (const GuardTroopPtr &troop : ctrl<GuardCtrl>().getTroopsList())
		if (!camp || GuardRead::getGuardBaseCfg(troop->troopsID)["camp"] == camp)
			cards.push_back({troop, guards::partiesOf(troop->uniqueID)});
	return cards;
}

} // namespace game
