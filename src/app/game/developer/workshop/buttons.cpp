#include "app/common/ui/UIMgr.h"
#include "app/game/developer/panel/cheatButtons.h"

namespace game::developer {

// Over the game of lines, if that is open: the panel hides it.
static void editGuideLine()
{
	gUIMgr->closeByName("cheatView");
	gUIMgr->showTip("TinySaveDogGuidePathLineEditor");
}

// What other groups don't open.
const CheatGroup workshop{CheatGroup::programmers, 45, "战斗工坊", [] {
							  return std::vector<CheatButton>{{"英雄战斗数据", opensTip("resetBattleDataView")},
															  {"画线引导编辑", does(editGuideLine)},
															  {"Perlin noise", opens("perlinNoiseView")}};
						  }};

} // namespace game::developer
