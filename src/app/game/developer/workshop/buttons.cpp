#include "app/game/developer/panel/cheatButtons.h"

namespace game::developer {

// What other groups don't open.
const CheatGroup workshop{CheatGroup::programmers, 45, "战斗工坊", [] {
							  return std::vector<CheatButton>{{"英雄战斗数据", opensTip("resetBattleDataView")},
															  {"画线引导编辑", opens("TinySaveDogGuidePathLineEditor")},
															  {"Perlin noise", opens("perlinNoiseView")}};
						  }};

} // namespace game::developer
