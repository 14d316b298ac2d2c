#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/battleView/BattleDef.h"

#include <deque>
#include <optional>

namespace game {

class BattleView;

// Which heroes may cast, in what order they do, and at whom: the player's chosen enemy.
//
// Casts leave one at a time: a hero whose cast is on its way to the rules keeps all others waiting until they have answered.
class BattleCasting {
public:
	explicit BattleCasting(BattleView &view) : view_(view) {}

	// --- the queue of casts
	bool isHeroCanUseSkill() const; // the board is at rest, and no cast is on its way
	void setCasterUniqueID(std::optional<int> uniqueID) { casterUniqueID_ = uniqueID; }
	bool checkAttackerMPFull(int posIndex) const; // whoever stands there
	bool isInQueueOfAttackerUseSkill(int uniqueID) const;
	void addToUseSkillQueue(int uniqueID);
	void clearQueue() { queueOfAttackerUseSkill_.clear(); } // its wave is over: nobody has seen the next one's enemies yet

	// --- the target
	void selectEnemy(std::optional<int> uniqueID);
	void implicitlySelectEnemy(int uniqueID) { selectEnemyUniqueID_ = uniqueID; } // without a mark
	void selectEnemyByPosIdx(int index);                                          // who stands there; nobody: nothing changes
	void clearEnemySelected() { selectEnemy({}); }
	void clearIfEnemySelected(int uniqueID);
	bool checkIsEnemySelected(int uniqueID) const { return selectEnemyUniqueID_ == uniqueID; }
	Value getSelectedEnemyIDInfo() const;                                         // nothing when nobody is chosen
	bool checkIsCharProtected(const std::string &battleSide, int uniqueID) const; // another one taunts

	// --- rounds until enemies strike: {target, counters {skill group id as text: rounds}}
	void onBattleAction_CDCounterReset(const Value &record);

private:
	Flow<> tabContinuousAttackerUserSkill(Context &c);

	BattleView &view_;
	std::deque<int> queueOfAttackerUseSkill_;
	bool isContinuousAttackerUserSkill_ = false;
	std::optional<int> casterUniqueID_, selectEnemyUniqueID_;
};

} // namespace game
