#include "app/game/troopSelect/partySlot.h"

#include "app/common/read/gemRead.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/heads/guardRare.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/troopSelect/PartyDraft.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

namespace game {

void partySlot::show(const Content &content)
{
	bool isFree = !content.thing.id;
	child("CommonItemView")->setVisible(!isFree);
	if (!isFree)
		child("CommonItemView")->as<CommonItemView>()->init(content.thing);
	child("imgPublicAdd")->setVisible(isFree && !content.isClosed && content.canAdd);
	child("imgPublicLock")->setVisible(content.isClosed);
	child("nodeSelect")->setVisible(content.isSelected);
	child<Label>("labText")->setString(content.text);
	showGuardRare(*this, content.thing.type == ResourceTypeEnum::ROYALGUARD ? content.thing.id : 0);
}

void showPartyItems(const View &on, const PartyDraft &draft, bool isSelecting)
{
	bool hasMore = draft.hasMoreItems();
	for (int at = 1; at <= HeroPartyCtrl::itemPlaces; at++) {
		int64_t itemID = draft.item(at);
		int count = draft.countOf(itemID);
		auto *slot = on.child("item" + std::to_string(at))->as<partySlot>();
		slot->show({.thing = {{ResourceTypeEnum::ITEM, itemID, count}},
					.isClosed = draft.isItemPlaceClosed(at),
					.isSelected = isSelecting && draft.place == at,
					.canAdd = hasMore});
		Ref<Node> thing = slot->child("CommonItemView");
		thing->setColor(count ? Color{255, 255, 255} : Color{110, 110, 110}); // used up: none comes along now
		thing->setCascadeColorEnabledEx(true);
	}
}

void showPartyAttacks(const View &on, const PartyDraft &draft)
{
	constexpr int elements = 5;
	constexpr double seconds = 0.5;
	auto attacks = HeroPartyCtrl::getTeamAttacks(draft.team());
	for (int element = 1; element <= elements; element++) {
		Ref<Node> row = on.child("attack" + std::to_string(element));
		auto label = row->find<Label>("labAttack");
		auto score = ZadaDCreateScoreLabel(label, true);
		double shown = double(score->getNumber().value_or(int64_t(attacks[element])));
		bool hasRisen = attacks[element] > shown;
		score->runScoreAnimation(shown, attacks[element], hasRisen ? seconds : 0);
		auto gem = row->find<Sprite>("gem");
		gem->setSpriteFrame(gemRead::getGemIcon(element, 0, 0), false); // as on the board
		gem->setOpacity(attacks[element] ? 255 : 90);                   // nobody strikes with it
	}
}

} // namespace game
