#include "app/game/developer/panel/cheatButtons.h"

// The titan event's doors, whatever the calendar says.
namespace game::developer {

const CheatGroup titan{CheatGroup::testers, 61, "神话泰坦", [] {
						   return std::vector<CheatButton>{{"神话泰坦预告", opens("MythTitanNoticeView")},
														   {"神话泰坦信息", opens("MythTitanEntranceView")}};
					   }};

} // namespace game::developer
