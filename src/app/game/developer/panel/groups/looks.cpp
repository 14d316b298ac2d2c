/*
 * Fills two groups for testers, one for figures, effects, sound and video, the other for swapping
 * skins. Nearly all buttons just open a test screen by name.
 */
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"

// What is seen and heard, and the skins of it. Finer art that comes on demand has its switches in downloads/controls.cpp.
namespace game::developer {

const CheatGroup resources{CheatGroup::testers, 4, "资源", [] {
							   return std::vector<CheatButton>{{"资源模组", opensBox("testResModuleView")},
															   {"人物形象", opensTip("testAvatar")},
															   {"测试所有特效", opensTip("testEffect")},
															   {"测试所有Spine", opensTip("testSpineAnimation")},
															   {"sound音效控制", opensTip("testAudioControl")},
															   {"sound音效", opensTip("testAudio")},
															   {"sound视频", opensTip("testVideo")},
															   {"人物形象剧情位置", does([] {
																	// The controller's presence stands for being logged
																	// in; without it the screen is not opened and a tip
																	// asks for the login.
																	if (hasCtrl<guideCtrl>())
																		gUIMgr->show("testPlotAvatarView");
																	else
																		ZadaDShowMsgTip("请先登录");
																})}};
						   }};

const CheatGroup skins{CheatGroup::testers, 5, "换皮", [] {
						   return std::vector<CheatButton>{{"spine替换皮肤测试", opensTip("testSpineReplaceGW")},
														   {"主页面换皮", opensTip("testMainSkin")},
														   {"珠子皮肤切换", opensTip("testGemSkin")}};
					   }};

} // namespace game::developer
