#pragma once

#include "engine/base/Enum.h"

#include <string>

// Kinds of competitions, and the pictures that their screens choose by number.
namespace game::CompetitionConfig {

ENUM(Kind, competitionTrophy = 1, competitionGroup, competitionOutPost, competitionDuel);
using enum Kind::Number;

// Counted from 1; "" where there is none.
inline const char *cupIcon(int kind)
{
	return kind == competitionGroup ? "icon_grouping_01.png" : "icon_trophy_20.png";
}
inline std::string fieldSkillIcon(int skill)
{
	return skill >= 1 && skill <= 5 ? "skill_grouping_0" + std::to_string(skill) + ".png" : "";
}
inline const char *resourceIcon(int badge)
{
	return badge == 1 ? "icon_resource_10005_s.png" : badge == 2 ? "icon_grouping_04.png" : "";
}
inline const char *SexIcon(int sex)
{
	return sex == 1 ? "icon_public_gender_02.png" : sex == 2 ? "icon_public_gender_01.png" : "";
}
inline const char *HookIcon(bool isMet)
{
	return isMet ? "hook_public_05.png" : "fork_public_02.png";
}

} // namespace game::CompetitionConfig
