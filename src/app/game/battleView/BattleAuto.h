#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/battleView/BattleDef.h"
#include "engine/node/View.h"

namespace game {

class BattleView;
class GemNode;

// Plays for the player when he likes, as fast as he likes, and shows him a useful move when he hesitates.
//
// Its moves take the ways of the player's own: gems go to the gem controller as inputs, heroes join the queue of casts. So
// they obey the same rules, and nothing here speaks to these.
class BattleAuto {
public:
	explicit BattleAuto(BattleView &view);
	void init(int battleType); // both switches as the player left them in battles of this kind
	void cleanStateOnBattleEnd();

	// --- auto battle
	void switchAutoBattleState();
	void setAutoBattleStateDisabled();
	void setAutoBattleEnable(bool enable); // leaves the remembered state
	bool getIsAutoBattleEnable() const { return isAutoBattleEnable_; }
	bool isPaused() const;                // it is its turn, and waits for the player to close a box over the battle
	void replayOpCmd(const Value &opCmd); // {opType, opParam} of a swap, a tap or a hero's skill

	// --- speed
	void switchSpeedUpBattleState();
	void setAutoBattleSpeedUpEnable(bool enable);

	// --- hints: on unless a tutorial leads
	void setBattleHintEnable(bool enable);
	void resetBattleHintInterval() { battleHintInterval_ = BattleDef::kBattleHintInterval_First; } // his round begins

private:
	void start(const char *name, Flow<> (BattleAuto::*run)(Context &), void (BattleAuto::*ended)());
	Flow<> tabStartAutoBattle(Context &c);
	Flow<> tabAutoBattle(Context &c);
	Flow<> tabStartBttleHint(Context &c);
	Flow<> tabBattleHint(Context &c);
	void hideAutoBlock();
	void showGemHint();
	bool showSkillHint();
	void endHint();
	bool isHesitating() const;

	BattleView &view_;
	int autoBattleState_ = BattleDef::AutoBattleState::Disabled, speedUpBattleState_ = BattleDef::SpeedUpBattleState::Disabled;
	bool isAutoBattleEnable_ = false;
	double battleHintInterval_ = BattleDef::kBattleHintInterval_First;
	std::vector<ViewRef<GemNode>> hinted_;
};

} // namespace game
