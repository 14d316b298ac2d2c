#pragma once

#include "app/game/battleView/BattleDef.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"

namespace game {

class BattleChar;
class BattleView;

// The things that the player has brought along: up to four buttons below the heroes. A tap on one tells what it does and
// marks whom it may be used on; then one of those is tapped, or the button that leaves the choice to chance.
class BattleItems {
public:
	explicit BattleItems(BattleView &view);
	void loadItems();
	void updateItem(int itemID);

	void showUseItemView(int itemID);
	void hideUseItemView();
	bool isChoosing() const { return useItemView_->isVisible(); } // whom to use it on

	Ref<Node> getItemButtonByID(int itemID) const;           // nothing when it isn't carried, or all of it is used
	Ref<Node> getHealingButton() const;                      // of something that gives a hero health; nothing when none is left
	Ref<Node> getBtnUseTarget(const BattleChar &unit) const; // while it is chosen whom to use a thing on

private:
	struct Slot {
		Value data; // {itemID, num, infoType}: the battle's own record
		Ref<Node> node;
	};
	bool canUse() const;
	void onClick_itemBtn(const Slot &slot);
	std::vector<ViewRef<BattleChar>> targets() const;
	void addTarget(BattleChar &unit, bool isFit);
	void reqUse(ViewRef<BattleChar> unit); // nobody: one by chance

	BattleView &view_;
	Ref<Node> useItemView_, marks_;
	std::vector<Slot> slots_;
	int itemID_ = 0; // that is about to be used
};

} // namespace game
