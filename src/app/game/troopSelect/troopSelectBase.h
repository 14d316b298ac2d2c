#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "app/game/troopSelect/PartyDraft.h"

namespace game {

// Base of every team choice: the party on its field with guards and items, its other parties to the sides, and the button
// to the fight. docs/teams.md tells how to use it.
//
// A screen says with init() what is fought, and in makewar() how the fight begins. Places are filled in the sheets of
// partyPickers.h; what is confirmed there is kept, on the server or, for a fight with limits of its own, on the device.
class troopSelectBase : public topBarPanel {
public:
	explicit troopSelectBase(Node &layout);
	int getSelectGroupID() const { return draft_->group; }
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "fill": the button, while somebody else could come along

protected:
	struct Choice {
		Value title = {}; // the screen's; without one "Your party", or "Party for this fight" where that has rules of its own
		int partyType = HeroPartyCtrl::PartyType::CUSTOMIZE;
		int selectGroupID = 0;     // 0: the one that fought last in battles of this kind
		int battleType = 0;        // BattleTypeEnum
		int arrayLimitID = 0;      // the fight's own rules, a row of array_limit; their party is one of its own
		Value filterHeroList = {}; // heroes who are barred, and why: see PartyDraft
		int ruleType = 0;
		std::vector<ItemInfo> cost = {};
		Value battle = {};       // as the server is asked for it: one that broke off costs nothing
		double powerSug = 0;     // the power that is advised
		double powerLimit = 0;   // and what the party must have
		std::string scene = {};  // the field's picture
		bool hasFight = true;    // else the parties are only kept for later
		bool stopScroll = false; // only this party, none of the others
		bool hideItem = false;
		bool blockEdit = false; // the party can only be looked at
		int selectHeroPos = 0;  // opens the choice of heroes for this place at once
	};
	void init(const Choice &choice);
	virtual void makewar(const Value &party) { (void)party; } // the party has a hero; one press at a time
	void unlock();                                            // the fight hasn't begun: the button works again
	void onMessageListener() override;
	void onShow(bool first) override;
	void onRestore() override;
	void onResize() override; // the field fills wide windows

	// --- for who puts together a party of another player's heroes
	enum class Sheet { heroes, guards, items };
	virtual const char *sheetOf(Sheet kind) const; // the screen from which places are filled
	virtual HeroPtr heroOf(int heroID) const;      // null: nobody knows him
	virtual GuardTroopPtr troopOf(int64_t uid) const;
	virtual std::vector<HeroPtr> strongest() const; // the first ones first
	virtual std::vector<GuardTroopPtr> strongestGuards() const;
	virtual void loadParties();
	virtual void save();
	virtual void fight();
	virtual void showAll();
	void reload(); // the same page again
	bool isPicking() const { return bool(picker_); }

	std::shared_ptr<PartyDraft> draft_ = std::make_shared<PartyDraft>();
	Value saved_; // all parties as they are kept

private:
	void showPlace(int at, bool hasMoreHeroes);
	void showThings();
	void showNumbers();
	void showCost();
	void openPicker(Sheet kind, int at);
	void onPickerClosed(bool isChange);
	void tapGuard(int at);
	void tapHero(int at);
	void turnPage(int by);
	void chooseStrongest();
	int pageCount() const;
	std::vector<ItemInfo> cost() const; // now
	bool canPay() const;
	bool isPicking(Sheet kind) const { return isPicking() && sheet_ == kind; }

	Choice choice_;
	Color powerColor_; // of a team that is strong enough
	ViewRef<basePanel> picker_;
	Sheet sheet_ = Sheet::heroes; // which one it is
	bool isPowerSort_ = false;    // it sorts heroes by power, and the places tell theirs
};

} // namespace game
