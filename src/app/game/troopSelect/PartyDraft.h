#pragma once

#include "app/common/Hero.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"

namespace game {

struct GuardTroop;
using GuardTroopPtr = std::shared_ptr<const GuardTroop>;

// Parties while the player edits them: the working copy that a team choice shares with its pickers, and what the rules of
// the fight say to it. It knows no nodes and saves nothing. What changes it says so with MESSAGE_HERO_PARTY_GROUPCHANGE.
class PartyDraft {
public:
	virtual ~PartyDraft() = default;
	virtual Value team() const { return HeroPartyCtrl::getBattleParty(party()); }                    // as a battle would have it
	virtual int countOf(int64_t itemID) const { return HeroPartyCtrl::getHeroPartyItemNum(itemID); } // how many come along

	virtual int elementOfTroop(int64_t uid) const; // 0: there is none

	int partyType = HeroPartyCtrl::PartyType::CUSTOMIZE;
	Value parties = Value::table(); // by number
	int group = 1;                  // the number of the one that is shown
	int place = 1;                  // the one in it that is being filled
	int sectionID = 0;              // the stage for which they are chosen, if there is one
	Value limit;                    // a row of array_limit, or nothing
	Value filterHeroList;           // heroes who are barred: {hero id: a number that the reason may need}
	int ruleType = 0;               // why they are: 1 fallen, 3 has fought, 5 fights elsewhere, 6 not suggested

	Value party() const { return parties[group]; }
	void revert(const Value &saved) { parties.set(group, saved.clone()); }

	// Who and what stands at a place, from 1; 0: nobody, nothing.
	int hero(int at) const { return int(idAt(heroes, at)); }
	int64_t troop(int at) const { return idAt(troops, at); }
	int64_t item(int at) const { return idAt(items, at); }
	bool isHeroPlaceClosed(int at) const { return limit["heroSlots"].at(at) == -1; }
	// Who is given for this fight, and stays; 0: nobody.
	int lentHero(int at) const { return std::max(0, limit["heroSlots"].at(at).toInt()); }
	bool isItemPlaceClosed(int at) const { return limit["itemSlots"].at(at) == -1; }
	int placeOfHero(int heroID) const { return placeOf(heroes, heroID); } // 0: not in the party
	int placeOfTroop(int64_t uid) const { return placeOf(troops, uid); }
	int placeOfItem(int64_t itemID) const { return placeOf(items, itemID); }
	int heroCount() const { return int(party()[heroes.list].size()); }
	int freeHeroPlace() const; // 0: the party is full

	virtual void choose(const Hero &hero); // for the present place; if that was free, the next free one follows
	void setHero(int at, int heroID);      // 0: the place gets free. A guard of another element leaves
	void setTroop(int at, int64_t uid);    // one from another place changes with the one here
	void setItem(int at, int64_t itemID);
	void prepare(); // sends home who is barred, calls who is lent, and packs what a party takes along without a choice
	void fill(std::vector<HeroPtr> own);                     // with the best team of those who may fight
	bool hasRoomFor(const std::vector<HeroPtr> &best) const; // one of them could come along, too
	virtual bool hasGuardFor(int at) const;                  // of his element, and he stands nowhere yet
	bool hasMoreItems() const;                               // another one could be taken along
	void post(const std::vector<GuardTroopPtr> &best);       // these beside the heroes of their element, in the same way

	// Why something can't be chosen for the present place. A refusal without a text is silent.
	struct Verdict {
		bool isRefused = false;
		Value text = {};
		const char *icon = "";
	};
	Verdict judge(const Hero &hero) const;
	virtual Verdict judge(const GuardTroop &troop) const;
	Verdict judgeItem(int64_t itemID) const;
	bool isRecommended(const Hero &hero) const;

private:
	struct List {
		const char *list, *id;
	};
	static constexpr List heroes{"heroInfos", "heroID"}, troops{"troopInfos", "troopUID"}, items{"itemInfos", "itemID"};
	int64_t idAt(const List &list, int at) const;
	int placeOf(const List &list, int64_t id) const;
	void put(const List &list, int at, int64_t id);
	void placeLent();
	bool isAllowed(const Hero &hero) const;
};

} // namespace game
