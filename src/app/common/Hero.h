#pragma once

#include "engine/base/Fields.h"

namespace game {

// A hero with the strength it has now: the player's own, another player's, or one nobody has yet, as
// Hero::of(heroID) makes it from the template.
class Hero {
public:
	static Hero of(int heroID);

	int getHeroID() const { return heroID; }
	int getLevel() const { return level; }
	int getQuality() const { return quality; }
	int getRarity() const;
	int getElement() const;  // GemFactionTypeEnum
	int getAvatarID() const; // with its skin

	int64_t id = 0; // unique among its player's; 0: nobody's
	int heroID = 0, level = 1, quality = 1, skillLv = 1, breakLv = 0, talentLv = 0, skinID = 0, positionLv = 0;
	FIELDS(id, heroID, level, quality, skillLv, breakLv, talentLv, skinID, positionLv)
};

using HeroPtr = std::shared_ptr<const Hero>;

} // namespace game
