/*
 * Gives testers a short group: two buttons that open test views, and a switch named by its key.
 */
#include "app/game/developer/panel/cheatButtons.h"

namespace game::developer {

const CheatGroup group{CheatGroup::testers, 1, "常用", [] {
						   return std::vector<CheatButton>{{"测试cheat", opensTip("testSystemCheat")},
														   {"测试活动显示", opensBox("testActivityView")},
														   simpleSwitchButton("切正式开关", "cheat_switch_white_env-bool")};
					   }};

} // namespace game::developer
