#pragma once

#include "server/CityEnum.h"

// The council: fifteen posts in five families of three, from the lowest to the highest.
namespace game::CouncilConfig {

ENUM(CouncilType, NOT = 0, MILITARY1, MILITARY2, MILITARY3, QUAESTOR1, QUAESTOR2, QUAESTOR3, AEDILE1, AEDILE2, AEDILE3, JUDGE1,
	 JUDGE2, JUDGE3, CONSUL1 = 13, CONSUL2, CONSUL3, ALL = 6, Already = 7); // these two are no posts, but pages of the overview
// 1 to 5; 0 without a post
constexpr int familyOf(int post)
{
	return (post + 2) / 3;
}

inline constexpr auto CouncilTitleName =
	lookup<int, int>({{1, 570005}, {2, 570006}, {3, 570007}, {4, 570008}, {5, 570009}}); // of families

// What the player can do with a minister now. Below UPGRADE the hero has no part in the council.
ENUM(HeroOptType, NOT_OWNED = MinisterStateEnum::UNLOCK, APPOINT = MinisterStateEnum::CAN_APPOINT, UPGRADE = 1, MAX, EXP_ING);

// The pages of the overview beside that of all, by their buttons.
struct PageBtn {
	int page = 0, text = 0;
};
inline constexpr auto CouncilPageBtn = lookup<std::string_view, PageBtn>(
	{{"nodeCamp01", {CouncilType::Already, 570037}}, {"nodeCamp02", {CouncilType::NOT, 570004}}});
inline constexpr int COUNCIL_MINISTER = 1;

ENUM(TaskRewardStatus, UNDONE = 0, CAN_RECEIVE, RECEIVED); // of a post's first reward

// The light on the badge of a minister who can be promoted, by the family of his post.
inline const char *effectOf(int post)
{
	constexpr const char *effects[] = {"effect_ui_council_position_01", "effect_ui_council_position_01",
									   "effect_ui_council_position_02", "effect_ui_council_position_03",
									   "effect_ui_council_position_04", "effect_ui_council_position_05"};
	return effects[familyOf(post)];
}

} // namespace game::CouncilConfig
