#pragma once

#include "engine/base/Enum.h"

// Finer switches inside the systems, which unlock on their own.
namespace game::FunctionDef {

ENUM(FunctionID, BattleSpeed2 = 2, BattleSpeed3, MapS2, MainFoldLeft, MainFoldRight, PackageTab_D, PackageTab_W, PackageTab_P,
	 PackageTab_M = 10, HeroLevelUpSkip, HeroQualityUp, HeroLevelUp, KingdomPowerPage1, KingdomPowerPage2);

} // namespace game::FunctionDef
