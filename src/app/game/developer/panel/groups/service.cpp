#include "app/common/ConfigManager.h"
#include "app/game/developer/panel/cheatButtons.h"

// Boxes that open by themselves seldom or never: the question for a rating, a server merge; and the former look of the income.
namespace game::developer {

const CheatGroup service{
	CheatGroup::testers, 60, "Service boxes", [] {
		return std::vector<CheatButton>{
			{"Rate the game", opensBox("CommentView")},
			{"Merge notice", opensBox("consolidateServersNotice")},
			{"Merge present", opensBox("consolidateServersReward")},
			{"Account is merged", cheats("mergeAccount")},
			{"Day box",
			 opens("CheckInRewardPreView", UIType::Box,
				   Value::table({{"row", gConfig->getServerConfig("daily_checkin_accumulate", 1, true)}, {"state", 1}}))},
			{"Community", opens("CommunityMainView")},
			{"Income as it was", opens("testCollect")}};
	}};

} // namespace game::developer
