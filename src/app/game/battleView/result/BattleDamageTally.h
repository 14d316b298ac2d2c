#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

class BattleView;

// What the enemies have taken in the whole battle: the battle screen's "nodeCumulativeDamage". It is seen where a battle is
// fought for it, against myths.
class BattleDamageTally : public View {
public:
	using View::View;
	void init(int battleType);
	void accumulateDamage(const Value &target, int64_t damage); // above 0
	// Counts a blow that is shown now, by its effect's record. Who can't fall loses no more health, and it counts all the same.
	static void countBlow(const BattleView &view, const Value &target, const Value &effect);
	static void roll(Label &number, int64_t from, int64_t to); // swelling
	int64_t getCumulativeDamage() const { return cumulativeDamage_; }

private:
	int64_t cumulativeDamage_ = 0;
};

} // namespace game
