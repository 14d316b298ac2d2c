#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// A child of the player's: born to a partner, taught through four phases, then a captain of the royal guard.
struct Child {
	int64_t uniqueID = 0;
	std::string name;
	int sex = 0, rarity = 1, faction = 0, character = 0;
	int64_t partnerID = 0; // the other parent
	int partnerSex = 0, phase = 1, level = 1;
	int64_t exp = 0;               // since this level began
	std::vector<int> talent;       // physique, wisdom, command
	int imageID = 0, troopsID = 0; // the troop that it was born to lead; 0: a roll decides
	int vitality = 0;              // when the server told it: ask the controller
	int64_t vitalityTime = 0;
	FIELDS(uniqueID, name, sex, rarity, faction, character, partnerID, partnerSex, phase, level, exp, talent, imageID, troopsID,
		   vitality, vitalityTime)
};
using ChildPtr = std::shared_ptr<const Child>;

// The player's children. They fill the places 1 to getChildCount(); the rules by which they grow stand in childRead.
//
// Messages that tell of a child bring its record, {child}:
//	MESSAGE_PRINCE_TRAINCHILD {child, styleData [{type, value}], isGift, isUpLev, oldLevels {uniqueID: level}}
//	MESSAGE_PRINCE_VITALITY_RECOVER {child, isReduce} or, after lessons for all, {isOneKey, oldVitality {uniqueID: points}}
//	MESSAGE_PRINCE_QUICK_TRAIN {changedChildren, changedChildrenOldData {uniqueID: child}, miracleData {uniqueID: miracle}}
//	MESSAGE_PRINCE_TROOPS_AWARD {troopsID, rarity}
// MESSAGE_PRINCE_TRAINCHILD_RET follows any answer to a lesson or to the call for a troop.
class ChildCtrl : public CtrlBase {
public:
	struct childState {
		enum Number { useTrain = 1, useGift, useTroops };
	};

	// --- places
	int getChildCount() const { return int(data_.childs.size()); }
	ChildPtr getChildByIdx(int index) const; // null: nobody
	ChildPtr getChild(int64_t uniqueID) const;
	int getChildIndex(int64_t uniqueID) const; // 0: none of them
	int getBagUnlockNum() const { return data_.bagUnlockNum; }
	static int getMaxChildCount();
	bool isUnlock(int index) const { return index <= data_.bagUnlockNum; }
	bool isEmpty(int index) const { return index > getChildCount(); }
	int64_t getUnlockDiamond() const;                        // for the next place
	int64_t getNextBirth() const { return data_.nextBirth; } // by the server's clock, when there is a place; 0: nobody knows

	// --- how far one is
	static int getChildState(const Child &child);
	static int64_t getExpNeed(const Child &child) { return getExpNeed(child.level); }
	static int64_t getExpNeed(int level); // for the next one; 0 at the highest
	static int getMaxLevel();
	int getVitality(const Child &child) const; // now
	static int getMaxVitality();
	int64_t getTotalRecoverTime() const;           // when, by the server's clock, all are as lively as can be; 0: they are
	static Value getCDLogicID(const Child &child); // the cooldown until the next point
	int getWaitingCount(int index = 0) const;      // what can be done with a child, or with all: for red dots
	void setIsCheckView();                         // the player has seen how lively they are

	// --- lessons
	static int64_t getVitalityRecoverItem();
	static int64_t getQuickGrowCostItemCount(const Child &child); // for a whole level; 0: free
	bool quickLvMaxFree() const;                                  // the next one is, once a day
	bool quickGrowIsChecked() const;                              // lessons cost things instead of vitality
	void setGrowIsChecked(bool on);
	bool canQuickTrain() const;
	bool isShowCheckRapidBox() const; // whether to ask before lessons for all
	void setNotShowRapidBox();        // not again today

	// --- talents and troops
	static Value getTroopBase(const Child &child, int troopsType);         // the row of guard_base in the child's element
	static bool isTroopCanCommand(const Child &child, const Value &troop); // one of childRead::getCommandTroops()
	static int getChildRecommendation(const Child &child);                 // the talent that a gift helps most
	static int getGiftIndex(const Child &child, int gear) { return child.phase * 1000 + gear; }

	void reqTrainChild(int64_t uniqueID, bool isQuick);
	void reqRecoverVitality(int64_t uniqueID);
	void reqQuickTrain();
	void reqPhaseGift(int64_t uniqueID, int giftRow);
	void reqNameChild(int64_t uniqueID, const std::string &name);
	void setBirthSeen(int64_t uniqueID); // or it is told again at the next login
	void reqUnlockBagIndex();
	void reqLeadTroops(int64_t uniqueID);

	std::vector<std::string> vitality_debug_log; // for developers: what the server told, and what the client had thought

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &content);
	ChildPtr keep(const Value &record);
	int64_t nextVitalityTime(const Child &child) const; // 0: it is full
	void waitForVitality(int64_t uniqueID);
	void celebrateBirth(const Value &child);

	struct Data {
		std::vector<ChildPtr> childs;
		int bagUnlockNum = 0;
		int64_t quickFreeTime = 0, nextBirth = 0;
		bool isChecked = false;
	} data_;
};

} // namespace game
