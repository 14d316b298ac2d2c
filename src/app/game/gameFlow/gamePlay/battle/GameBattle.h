#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/SchedulerObject.h"
#include "app/game/battleView/BattleServerProxy.h"
#include "app/game/gameFlow/gamePlay.h"

namespace battle {
class BattleConfig;
class BattleServer;
class BattleThread;
} // namespace battle

namespace game {

class BattlePlayer;
class BattleView;
class gemClient;

// Hosts one battle: the rules, the screen, the player of action trees, the controller of the gem board, and the
// contexts in which everything of the battle runs, on a clock that can be paused and sped up.
//
// The battle lasts until it is left; a wave from its beginning to its end. Tasks of a round are waited for before the
// round, and the wave, go on; temporary ones by nobody. Several tasks may run under one name.
class GameBattle : public Play {
public:
	STEPS(GameBattle, s1, update, event, final)
	GameBattle();
	~GameBattle() override;
	static Ref<GameBattle> current(); // null: no battle runs

	void BeginPlay(const Value &battleData) override; // what it fights is in gBattleMgr

	Ref<BattlePlayer> battlePlayer;
	Ref<game::gemClient> gemClient;
	BattleServerProxy battleServerProxy;

	// --- where tasks run. Those of the battle itself: call(name, tab)
	void callOnBattleWave(std::string_view name, const Tab &tab);
	Ref<vandoContext> getTabContextOfBattleWave() const { return getSub("wave"); } // null between waves
	void startTaskOnBattleRoundDummy(std::string_view name, const Tab &tab);
	Tab tabWaitAllTaskOnBattleRoundDummy();
	void startTemporaryTaskOnBattle(std::string_view name, const Tab &tab) { call(name, tab); }

	// --- waves, told by their actions
	Tab tabNextBattleWave(int battleCount);
	Tab tabFinishBattleWave();
	Tab tabFinishBattleActing();
	void processResBeforeBattle(int) {} // pictures come when they are asked for

	// --- the end
	void startFleeBattle();
	void doFleeBattleAndClearLogic(const Value &root); // the GAME_OVER that the flight has brought
	Tab tabSendRebirth();
	Tab tabSendOver();
	void forceLeaveBattle(); // after a time or round limit

	int getGemsUntilCast(int64_t manaSpeed) const;                    // of its element, for a hero without mana
	int64_t getManaOfRound(int64_t manaMax, int64_t manaSpeed) const; // what an enemy gains when its own round begins
	double getGemAttackFactorOfCombo(int combo) const;                // what so many matches in one move make of the gems' damage
	// Those for whom a thing would change anything, {battleSide, uniqueID}: the rules say so, who know more than is seen.
	Value getTargetsOfItem(int itemID) const;
	void sendOperation(int opType, const Value &opParam = Value::table());
	void setBattleTimeScale(double scale); // its videos keep step, and matches flash less in a fast one

private:
	void s1();
	void update(double seconds);
	void final();

	std::shared_ptr<const battle::BattleConfig> config_;
	std::unique_ptr<battle::BattleServer> rules_;
	std::shared_ptr<battle::BattleThread> thread_; // in place of the rules beside the game, when developers want it
	ViewRef<BattleView> battleView_;
	std::string music_; // what played before
};

} // namespace game
