/*
 * Numbers the kinds and sources of heroes, items and guards in a formation.
 */
#pragma once

#include "engine/base/Enum.h"

// Formations: what stands in a slot and whose it is.
namespace game::heroPartyDef {

ENUM(PartyType, HERO = 1, MONSTER);
ENUM(PartyAttackType, TROPHY = 1, GROUP);
ENUM(PartyConditionType, ELEMENT = 1, RARITY, SATR, MUST, CANT);
ENUM(HeroDataSources, HERO = 1, MONSTER);
ENUM(ItemDataSources, HAS = 1, FORCE);
ENUM(UnitCfgType, Hero = 1, Monster, Boss);
// The same source can have another number elsewhere: ForceConfig is 3 here but 2 in ItemInfoType,
// where OtherPlayer is missing.
ENUM(UnitInfoType, SelfPlayer = 1, OtherPlayer, ForceConfig);
ENUM(ItemCfgType, Item = 1);
ENUM(ItemInfoType, SelfPlayer = 1, ForceConfig);
ENUM(GuardCfgType, Guard = 1);
ENUM(GuardInfoType, SelfPlayer = 1, OtherPlayer);
ENUM(PartyChangeType, Name = 1, Hero, Troop, Item);

} // namespace game::heroPartyDef
