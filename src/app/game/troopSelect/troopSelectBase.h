#pragma once

#include "app/common/ItemInfo.h"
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
	const PartyDraft &getDraft() const { return *draft_; }
	int getSelectGroupID() const { return draft_->group; }

protected:
	struct Choice {
		Value title = {};          // the screen's; "Your party" without one
		int partyType = HeroPartyCtrl::PartyType::CUSTOMIZE;
		int selectGroupID = 0;     // 0: the one that fought last in battles of this kind
		int battleType = 0;        // BattleTypeEnum
		int arrayLimitID = 0;      // the fight's own rules, a row of array_limit; their party is one of its own
		Value filterHeroList = {}; // heroes who are barred, and why: see PartyDraft
		int ruleType = 0;
		std::vector<ItemInfo> cost = {};
		double powerSug = 0;       // the power that is advised
		double powerLimit = 0;     // and what the party must have
		std::string scene = {};    // the field's picture
		bool hasFight = true;      // else the parties are only kept for later
		bool stopScroll = false;   // only this party, none of the others
		bool hideItem = false;
		bool blockEdit = false;    // the party can only be looked at
		int selectHeroPos = 0;     // opens the choice of heroes for this place at once
	};
	void init(const Choice &choice);
	virtual void makewar(const Value &party) { (void)party; } // the party has a hero; one press at a time
	void unlock();                                            // the fight hasn't begun: the button works again
	void onMessageListener() override;
	void onShow(bool first) override;
	void onRestore() override;
	void onResize() override; // the field fills wide windows

private:
	void loadParties();
	void reload(); // the same page again
	void showAll();
	void showPlace(int at);
	void showThings();
	void showNumbers();
	void openPicker(const char *screen, int at);
	void onPickerClosed(bool isChange);
	void tapGuard(int at);
	void tapHero(int at);
	void turnPage(int by);
	void chooseStrongest();
	void save();
	void fight();
	int pageCount() const;
	bool isPicking() const { return bool(picker_); }

	Choice choice_;
	std::shared_ptr<PartyDraft> draft_ = std::make_shared<PartyDraft>();
	Value saved_; // all parties as they are kept
	ViewRef<basePanel> picker_;
};

} // namespace game
