#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/SchedulerObject.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "app/game/gameFlow/gamePlay.h"

namespace game {

class DuelBattleView;

// One duel: the player's heroes strike a rival in turn, until his last segment is empty or the player leaves.
//
//	gGamePlay->startBattle_Duel(Value::table({{"duelID", id}}));
//
// With chapterID and sectionID, those of a campaign's outpost, the player then returns there. It owns the order of things and
// speaks with the server; what is seen is DuelBattleView's. It runs on a clock of its own, a little faster than the game's.
class DuelBattle : public Play {
public:
	STEPS(DuelBattle, s1, event, final)
	static Ref<DuelBattle> current(); // null: none runs
	void BeginPlay(const Value &data) override;
	void StopPlay(const Value &data) override;

	// --- the player's wishes. Those that come while nobody waits for them are passed over.
	void fight() { wish(Wish::FIGHT, heroID_); }
	void chooseHero(int heroID) { wish(Wish::CHOOSE, heroID); }
	void reviveHero(int heroID) { wish(Wish::REVIVE, heroID); }
	void leaveBattle(); // at any time
	void skipBattle();  // all who can, strike at once
	void switchAutoFight();
	bool isAutoFight() const { return isAuto_; }
	void sortHeroes(bool weakestFirst) { isWeakestFirst_ = weakestFirst; } // in which they strike
	bool isWeakestFirst() const { return isWeakestFirst_; }

	int duelID() const { return duelID_; }
	int heroID() const { return heroID_; } // who strikes next; 0: nobody can
	void showHeroChoice() const;
	void playAside(const Tab &show); // while the duel goes on; ends the one before it

private:
	enum class Wish { NONE, FIGHT, CHOOSE, REVIVE };
	void s1();
	void final();

	void wish(Wish what, int heroID);
	Flow<> play(Context &c, Value data);
	Flow<> rounds(Context &c);
	Flow<> strike(Context &c);
	Tab nextRival() const; // he comes, if another one holds the segment now
	Tab chestSeen();
	Flow<> skip(Context &c);
	Flow<bool> revive(Context &c, int heroID);
	Flow<Value> ask(Context &c, std::string message, std::function<void()> send, int mostTimes = 0); // 0: until it is answered
	void showDefeat();
	void closeOthers() const;
	void listenToEnds();

	int duelID_ = 0, heroID_ = 0, wishedHero_ = 0;
	Wish wish_ = Wish::NONE;
	bool isWaiting_ = false, isAuto_ = false, isSkipping_ = false, hasSkipped_ = false, hasLeft_ = false, isStopped_ = false,
		 isReplaced_ = false;
	bool isWeakestFirst_ = false;
	Value data_, rewards_; // how it was started; what the last blow or skip has brought
	battle::DuelPower onEnter_, beforeSkip_;
	ViewRef<DuelBattleView> view_;
};

} // namespace game
