#pragma once

#include "app/common/Hero.h"
#include "app/common/ItemInfo.h"
#include "app/constdef/heroDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "server/PlayerEnum.h"

namespace game {

// In what the player's heroes grow beside their levels (HeroGrowthEnum): quality, skill, broken limits and talent.
class heroQualityUpCtrl : public CtrlBase {
public:
	struct Step {
		// READY; CANNOT: the player hasn't enough; FORBID: something else comes first; INVALID: none is left.
		int state = gQualityUpHeroState::INVALID;
		int level = 0; // that it reaches
		std::vector<ItemInfo> price = {};
	};
	Step stepOf(const Hero &hero, int kind) const;
	bool canGrow(const Hero &hero, int kind) const { return stepOf(hero, kind).state == gQualityUpHeroState::READY; }
	bool isSavedFor(const Hero &hero) const;  // he lacks nothing but gold for his next quality
	void reqGrow(const Hero &hero, int kind); // one step; then a message as MESSAGE_HERO_QUALITYUP
};

bool isMissing(const ItemInfo &need); // the player hasn't enough of it

} // namespace game
