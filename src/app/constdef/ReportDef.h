#pragma once

#include "engine/base/Enum.h"

// What a reward is, and the kingdom's reports.
namespace game {

// The same numbers as ResourceTypeEnum, which has more kinds.
ENUM(RewardType, GOLD = 1, FOOD, CRYSTAL, PLAYER_EXP, PVE_STA, PVP_STA, BOSS_STA, HONOR, FEAT, PVE_COIN, PRISONER = 95, PARTNER,
	 CHILD, HERO = 98, ITEM, HERO_INSTANCE = 200);

ENUM(gReportQualityType, DAILY = 1, MAJOR, URGENT);
inline constexpr auto gReportQualityTypeIcon =
	lookup<int, const char *>({{1, "icon_report_02.png"}, {2, "icon_report_03.png"}, {3, "icon_report_04.png"}});
ENUM(gReportChoiceType, choiceA = 1, choiceB);
ENUM(gReportItemType, cost = 1, reward);

namespace ReportDef {
ENUM(TimesStateType, NOTENOUGH = 1, FULL, NORMAL, MAXLIMIT);
}

} // namespace game
