#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/troopSelect/PartyDraft.h"

namespace game {

// Base of the sheets from which the places of a party are filled. The party stays in sight above them, and its places can
// be tapped. They change the draft that they share with the team choice and say at the end with
// MESSAGE_CHAPTER_CHANGEPARTY_HERO_OVER {isChange} whether it is to be kept.
class partyPicker : public basePanel {
public:
	struct Args {
		std::shared_ptr<PartyDraft> draft;
	};
	explicit partyPicker(Node &layout);
	void onInit(const Args &args);

protected:
	virtual void showList() = 0;
	virtual int whyNotConfirmed() const { return 0; }       // a text
	bool refuses(const PartyDraft::Verdict &verdict) const; // and tells the player why
	void fillList(const Cells &cells, Size cellSize);

	void keep(bool changes); // and close
	void onNavigateBack() override;

	void onMessageListener() override;

	std::shared_ptr<PartyDraft> draft;

private:
	void confirm();
	void onRestore() override { closePanel(); } // what wasn't confirmed is dropped
	void onDestroy(bool cleanup, bool byExit) override;

	Value saved_;                                // the party as it was
	bool isChange_ = false, isFirstList_ = true; // which comes in one after another
};

// Chooses heroes: the player's own, the strongest, rarest or most learned first. Who can't go tells why.
class HeroChangeView : public partyPicker {
public:
	explicit HeroChangeView(Node &layout);
	void jumpToHeroItem(int heroID); // the list shows him; whoever isn't in it is passed over

protected:
	virtual std::vector<HeroPtr> candidates() const; // another player's, for who advises him
	void showList() override;
	void forgetOrder() { order_.clear(); } // the next list is sorted anew

private:
	int whyNotConfirmed() const override;
	void choose(const Hero &hero);
	void sortBy(int key);

	int sortKey_ = 0;          // gHeroSortType
	int toldKey_ = 0;          // the one that the party's places know
	int shownPlace_ = 0;       // of the party, whose hero has been brought into view
	std::map<int, int> order_; // where each hero stands: a choice moves nobody
	std::vector<int> shown_;   // heroIDs of the chosen element, in that order
	commonTableUI elements_;
};

// Chooses the guard who stands beside a hero.
class heroPartyPrinceChangeView : public partyPicker {
public:
	using partyPicker::partyPicker;

protected:
	virtual std::vector<GuardTroopPtr> candidates() const;

	virtual void choose(int64_t troopUID);
	void showList() override;
};

// Chooses what the party takes along.
class ItemEditView : public partyPicker {
public:
	explicit ItemEditView(Node &layout);
	Ref<Node> getListTargetItem(int index = 1) const; // a cell of the list; null: there is none
	Ref<Node> getTargetItemByItemID(int64_t itemID) const;

protected:
	virtual std::vector<int64_t> candidates() const;  // what the bag has
	virtual int64_t shownCount(int64_t itemID) const; // how many there are of it; 0: no number stands there

private:
	void showList() override;
};

} // namespace game
