#include "app/common/helpers/drawing.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/settings.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/timeTrigger.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/overlays.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/update/GameFileMgr.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/RenderTexture.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

// What programmers look at and try in the running game.
namespace game::developer {

namespace {

void showMemory()
{
	ZadaDShowMsgTip(format("MEMORY USED: %d M", {gResMgr->showMemoryUsage()}));
}

void freeMemory()
{
	gResMgr->call("cheat-freeRes", gResMgr->tabFreeRes());
	showMemory();
}

// Twenty files, written one after another beside the game.
void writeFiles()
{
	for (int i = 1; i <= 20; i++) {
		std::string path = files().writablePath() + "output/testAync" + std::to_string(i) + ".txt", greeting;
		for (int j = 0; j < 5; j++)
			greeting += "Hello, World!";
		gUIContext->call("t1_asyncWrite" + std::to_string(i),
						 flow([path, text = greeting + std::to_string(i)](Context &c) -> Flow<> {
							 log("fileWritePath = " + path);
							 bool isWritten = co_await c.call("write", gGameFileMgr->tabWriteFileAsync({path, text}));
							 if (isWritten)
								 log("----异步写入成功");
						 }));
	}
}

// How a typewriter would show a text with styles: each frame keeps all tags, so that the styles stay balanced.
void typeRichText()
{
	for (const std::string &frame :
		 ZadaDGetPrintRichTextList("我是%{sgold03}异名%{/sgold03} 这是....%%%%%..%%%{sgold03}富文本打字机%{/sgold03}效果color"))
		log(frame);
}

const CheatGroup information{CheatGroup::programmers, 20, "程序信息", [] {
								 return std::vector<CheatButton>{
									 {"打印当前内存占用", does(showMemory)},
									 {"释放内存", does(freeMemory)},
									 {"tab节点树", opensTip("testTabMachineTreeGraph")},
									 {"场景节点树", opensTip("testSceneTreeGraph")},
									 {"作弊界面开关", does([] { ZadaDConfigSet("System:CheatViewFlag-bool", true); })},
									 stateButton("报错Alert", ofSetting("Game:ReleaseAlertWindow-bool"), "开启", "关闭"),
									 {"时间戳转换", opensBox("testConvertTime")},
									 {"异步写入", does(writeFiles)},
									 {"富文本打字", does(typeRichText)}};
							 }};

// --- tests

void loadScreenBesideSign()
{
	gUIContext->call("t1", flow([](Context &) -> Flow<> {
						 gLoadingMgr->showLoading({.tag = "Res"});
						 co_await g_t::delay(0.1);
						 gUIMgr->showTip("SectionInfoView", Value::table({{"sectionID", 902010004}}));
						 co_await g_t::delay(0.1);
						 gLoadingMgr->closeLoading("Res");
					 }));
}

// A toast at a moment of the server's time; a second press puts it off.
void triggerAtTime()
{
	static timeTrigger::Handle waiting = 0;
	gTimeTrigger->unregister(waiting);
	int64_t moment = ctrl<TimeCtrl>().getServerTime() + 5;
	waiting = gTimeTrigger->register_(*gUIContext, double(moment), [moment] { ZadaDShowMsgTip(std::to_string(moment)); });
}

void pinScreenShots(Button &button)
{
	static int shots = 0;
	Node *area = button.getParent();
	while (area->getParent() && area->getName() != "nodeOrder")
		area = area->getParent();
	for (int i = 0; i < 10; i++) {
		Ref<RenderTexture> shot = ZadaDCreateBlurScreenShot();
		shots++;
		shot->setScale(0.1);
		shot->setAnchorPoint({0, 0});
		shot->setPosition(50 * shots % 500, 50 * shots % 1140);
		area->addChild(shot, 10, "screen" + std::to_string(shots));
	}
}

const CheatGroup tests{CheatGroup::programmers, 30, "测试", [] {
						   return std::vector<CheatButton>{{"测试ui异步加载", does(loadScreenBesideSign)},
														   {"测试停止心跳", does([] { ctrl<LinkCtrl>().stopAllSubs(); })},
														   {"测试切换到后台", does([] { gUIContext->onEnterBackground(); })},
														   {"测试切换到前台", does([] { gUIContext->onEnterForeground(); })},
														   {"测试奔溃3", does([] { ZadaDShowMsgTip("请杀端"); })},
														   {"spine测试", opensTip("testSpine")},
														   {"spine挂点特效测试", opensTip("testSpineAttachEffect")},
														   {"SpineUIEfx测试", opensTip("testSpineUIEfx")},
														   {"layout", opensTip("testCreatorLayout")},
														   {"测试动画锚点", opensTip("testActionAnchor")},
														   {"测试视频Mask", opensTip("testVideoMaskView")},
														   {"测试视频替换", opensTip("testVideoReplace")},
														   {"测试截图", pinScreenShots},
														   {"TimeTrigger", does(triggerAtTime)},
														   {"测试背包问题", opens("TestKnapsackProblem")},
														   {"测试路径线条(testPathLine)", opens("TestPathLine")},
														   {"测试简单的绳子模拟", opens("TestTinyRopeCut")}};
					   }};

const CheatGroup modules{CheatGroup::programmers, 40, "功能模块测试", [] {
							 return std::vector<CheatButton>{{"测试序章引导", does([] {
																  if (auto panel = gUIMgr->getByName("cheatView"))
																	  panel->closePanel();
																  send("MESSAGE_GUIDE_CHECK_ALL_GUIDE");
															  })},
															 {"活动配置", opensTip("ActivityCheatView")}};
						 }};

} // namespace

} // namespace game::developer
