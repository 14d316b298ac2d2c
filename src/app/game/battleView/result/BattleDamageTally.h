#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

namespace game {

// What the enemies have taken in the whole battle: the battle screen's "nodeCumulativeDamage". It is seen where a battle is
// fought for it, against myths.
class BattleDamageTally : public View {
public:
	using View::View;
	void init(int battleType);
	void accumulateDamage(const Value &target, int64_t damage); // above 0
	int64_t getCumulativeDamage() const { return cumulativeDamage_; }

private:
	int64_t cumulativeDamage_ = 0;
};

} // namespace game
