#pragma once

#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

// Base of attacks: one blow at several targets. Each child is what befalls one of them; it is held back until the
// presentation reaches the hit.
class BattleActionAttackBase : public BattleAction {
protected:
	Flow<> tabAction(Context &c) override;
	virtual void actionAttacked(const Value &attacked); // notices, and which effects show a text
	void effectAttacked(const Value &effectNode, const std::string &buffIcon = {});

private:
	Flow<> tabAttack(Context &c, Value attacked);
};

// Base of what befalls one target: its parts play one after another.
class BattleActionAttackedBase : public BattleAction {
protected:
	void setupSubPerformOrder() override { subPerformOrderType = BattleDef::PerformOrderType::SEQUENCE; }
};

} // namespace game
