#include "app/game/developer/panel/cheatButtons.h"

namespace game::developer {

const CheatGroup scenes{CheatGroup::programmers, 45, "战斗工坊", [] {
							return std::vector<CheatButton>{{"测试消除攻击", opensTip("testGemAttack")},
															{"战斗场景多分辨率适配", opensTip("testBattle3DAdaptation")},
															{"测试战斗前进效果", opensTip("testBattleSceneMoveForward")},
															{"英雄战斗数据", opensTip("resetBattleDataView")},
															{"画线引导编辑", opens("TinySaveDogGuidePathLineEditor")},
															{"Perlin noise", opens("perlinNoiseView")}};
						}};

} // namespace game::developer
