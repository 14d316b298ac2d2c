#include "app/game/developer/panel/cheatButtons.h"

// Boxes that open by themselves seldom or never: the question for a rating, a server merge; and the former look of the income.
namespace game::developer {

const CheatGroup service{CheatGroup::testers, 60, "Service boxes", [] {
							 return std::vector<CheatButton>{{"Rate the game", opensBox("CommentView")},
															 {"Merge notice", opensBox("consolidateServersNotice")},
															 {"Merge present", opensBox("consolidateServersReward")},
															 {"Account is merged", cheats("mergeAccount")},
															 {"Community", opens("CommunityMainView")},
															 {"Income as it was", opens("testCollect")}};
						 }};

} // namespace game::developer
