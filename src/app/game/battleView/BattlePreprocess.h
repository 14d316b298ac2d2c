#pragma once

#include "app/game/battleView/BattleDef.h"
#include "engine/node/View.h"

namespace game {

class BattleView;

// Looks through each action tree when it arrives, long before it is played, and brings the battle's logical state up to
// date: waves, game over, who is dead, buffs, whether the board is busy. It leaves flags in nodes for their playback.
class BattlePreprocess {
public:
	void setBattleView(const ViewRef<BattleView> &view) { battleView_ = view; }
	void preprocess(const Value &actionData); // the whole tree

private:
	void handle(const Value &node, int kind, const Value &param);
	void onSkillAttack(const Value &node);
	void onHeroDead(const Value &target);

	ViewRef<BattleView> battleView_;
	bool flag_GEM_FILL_AFTER_DESTRUCT_ = false; // for the next elimination, in this tree or a later one
};

} // namespace game
