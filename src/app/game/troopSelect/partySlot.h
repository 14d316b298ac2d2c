#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"

namespace game {

class PartyDraft;

// A place for a guard or an item: with what lies there, or free, or closed. Layouts: partySlot.
class partySlot : public View {
public:
	struct Content {
		ItemInfo thing; // id 0: nothing
		std::string text = {};
		bool isClosed = false, isSelected = false;
		bool canAdd = true; // there is something for it: a free place says so by a plus
	};
	using View::View;
	void show(const Content &content);

	Ref<Button> button = child<Button>("btnSlot");
};

// The places item1 to item4 of a screen, as the party has them.
void showPartyItems(const View &on, const PartyDraft &draft, bool isSelecting);

// How hard the party hits with each element's gems, in attack1 to attack5. Numbers that have risen roll up.
void showPartyAttacks(const View &on, const PartyDraft &draft);

} // namespace game
