#pragma once

#include "app/game/battleView/BattleDef.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"

namespace game {

class BattleChar;
class BattleView;

// The things that the player has brought along: up to four buttons below the heroes. A tap on one tells what it does and
// marks whom it may be used on; then one of those is tapped, or the button that leaves the choice to chance.
//
// The rules are ahead of the pictures. So they say for whom a thing does anything, and it is counted and paid for once they have
// taken it. Until it has been seen, its button has an hourglass and waits: nobody uses a second one for want of a sign.
class BattleItems {
public:
	explicit BattleItems(BattleView &view);
	void loadItems();
	void updateItem(int itemID);
	void onTaken(int itemID);   // by the rules
	void onRefused(int itemID); // or not
	void onShown(int itemID);   // what it does has been seen

	void showUseItemView(int itemID);
	void hideUseItemView();
	bool isChoosing() const { return useItemView_->isVisible(); } // whom to use it on

	Ref<Node> getItemButtonByID(int itemID) const; // nothing when it isn't carried, or all of it is used
	Ref<Node> getHealingButton() const;            // of something that gives a hero health; nothing when none is left
	std::vector<ViewRef<BattleChar>> getHealingTargets() const; // whom that helps
	Ref<Node> getBtnUseTarget(const BattleChar &unit) const;    // while it is chosen whom to use a thing on

private:
	struct Slot {
		Value data; // {itemID, num, infoType}: the battle's own record
		Ref<Node> node;
		bool isOnItsWay = false; // used, and not seen yet
	};
	Slot *slotOf(int itemID);
	const Slot *healingSlot() const;
	bool canUse() const;
	void onClick_itemBtn(int itemID);
	std::vector<ViewRef<BattleChar>> targets(int itemID) const;
	void addTarget(BattleChar &unit, bool isFit);
	void reqUse(ViewRef<BattleChar> unit); // nobody: one by chance

	BattleView &view_;
	Ref<Node> useItemView_, marks_;
	std::vector<Slot> slots_;
	int itemID_ = 0; // that is about to be used
};

} // namespace game
