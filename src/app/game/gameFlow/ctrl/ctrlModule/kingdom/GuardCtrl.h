#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// A troop of the royal guard: its kind (guard_base), and the child who leads it, if one does.
struct GuardTroop {
	int64_t uniqueID = 0;
	int troopsID = 0, level = 1;
	int64_t levelExp = 0; // since this level began
	std::string sirName;
	int imageID = 0;
	bool isRecruit = false; // nobody's child leads it
	FIELDS(uniqueID, troopsID, level, levelExp, sirName, imageID, isRecruit)
};
using GuardTroopPtr = std::shared_ptr<const GuardTroop>;

// The player's royal guard. MESSAGE_GUARD_TROOPS_SYNC says that it has changed; MESSAGE_GUARD_MERGE_LEVEL_UP and
// MESSAGE_GUARD_TRAIN_LEVEL_UP bring a troop's new record as {content}, with its oldLevel.
class GuardCtrl : public CtrlBase {
public:
	std::vector<GuardTroopPtr> getTroopsList() const;
	GuardTroopPtr getTroopsItemByID(int64_t uniqueID) const; // null: the player hasn't got it
	int getTroopsSpareNum() const;                           // how many more may come

	void reqLevelUpTroopsByMerge(int64_t uniqueID, const std::vector<int64_t> &mergeList); // annexes these
	void reqLevelUpTroopsByItem(int64_t uniqueID, int64_t exp);                            // bought with feats

	bool canShowCheckTipForCallIn(int64_t uniqueID) const;   // it is worth a question before it is annexed
	void setShowCheckTipTimeForCallIn(int64_t uniqueID = 0); // today no more for one like it, or for any
	// Before troops come out of a thing of the bag. True: the player is asked first, since there is no place for them.
	bool onTroopsItemUse(const Owner &owner, int64_t useNum, std::function<void()> callFun) const;

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &content);
	void raise(const char *name, const Value &asked, const char *message);
	std::map<int64_t, GuardTroopPtr> troops_;
	int maxNum_ = 0;
};

} // namespace game
