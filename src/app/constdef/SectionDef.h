#pragma once

#include "engine/base/Enum.h"

// Stages of a chapter, and whom and what a formation may take there.
namespace game::SectionDef {

ENUM(SectionType, NORMAL = 0, BOSS, ELITE, STRONGHOLD);
ENUM(Type, PROGRESS = 1, RESOURCE);
ENUM(MonAimType, NONE = 0, BOSS, ELITE);
ENUM(ItemLimitType, NONE = 0, ITEMTYPE, ITEMIDCANT, ITEMIDMUST, ITEMTYPECANT, ITEMRARECANT);
ENUM(GuardLimitType, NONE = 0, TROOPSTAR);
ENUM(ArrayHeroType, NONE = 0, HEROSTARCANT, HEROSTARMUST, HEROSTARUPCANT, HEROSTARUPMUST, HEROFACTIONCANT, HEROFACTIONMUST,
	 HEROQUACANT, HEROQUAMUST = 8, HEROIDCANT, HEROIDMUST);
ENUM(PartyLimitType, Hero = 1, Troops, Item);
ENUM(HeroRecommandType, NONE = 0, HEROFACTION = 2, HEROSEXUAL, HEROJOB, HEROIDMUST = 6);

// First value of a formation slot's setting; any other one fixes what the slot holds, which is the second.
ENUM(SlotConfigType, Prohibit = -1, Nomal);

} // namespace game::SectionDef
