/*
 * Fills two groups of buttons on the developer panel, each from a lambda that returns its list.
 * Many buttons only open a screen by its name; the others run the functions above the lists, which
 * work on the game's global managers. What must outlast a press, namely the handle of the pending
 * time trigger and the two picture counters, is kept in gGlobalVal->gCheatFlag under string keys.
 * The picture buttons take a shot, draw a number from their counter and hand both to pin, which
 * hangs the shot into the node tree above the pressed button.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/drawing.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/timeTrigger.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/constdef/JobDef.h"
#include "app/game/developer/panel/TestExpiredCtrl.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/RenderTexture.h"
#include "engine/node/Director.h"

// What programmers try in the running game: its flows, pictures of the screen, and screens that show one thing each.
namespace game::developer {

namespace {

// The flow runs on gUIContext and not on the panel. It shows the sign, opens the screen 0.1 later
// and takes the sign away another 0.1 after that, so the screen loads while the sign is up.
// showLoading and closeLoading must name the same tag, "Res".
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
	constexpr const char *key = "panelTimeTrigger";
	// The handle of the last press is kept as a plain number and has to be turned back into a
	// Handle. Dropping it before the new one is registered leaves one toast pending: pressed at
	// server time 1000 and again at 1003, only the toast for 1008 remains.
	gTimeTrigger->unregister(timeTrigger::Handle(gGlobalVal->gCheatFlag[key].toWhole()));
	int64_t moment = ctrl<TimeCtrl>().getServerTime() + 5;
	gGlobalVal->gCheatFlag.set(
		key, gTimeTrigger->register_(*gUIContext, double(moment), [moment] { ZadaDShowMsgTip(std::to_string(moment)); }));
}

// The step names tie this together. s1 starts the job under the name s2 and names "ret" for its
// result, s2_event hears what is sent meanwhile, and s3 reads "ret" from the context. Renaming one
// means renaming the others.
void runJob()
{
	Value args = Value::table({{"myValue", 1}});
	gUIContext->call("myJobTest", Tab{{"s1", [args](Context &c) { c.call("s2", JobMgr::tabJob("MyJob", args), {"ret"}); }},
									  {"s2_event",
									   [](Context &, const Value &message) {
										   // False leaves messages of other kinds unhandled here;
										   // true marks the job's own as dealt with.
										   if (message["event"] != JobDef::JOB_EVENT)
											   return false;
										   log("MyJob tells: " + message.dump());
										   return true;
									   }},
									  {"s3", [](Context &c) {
										   log("MyJob: " + c.v["ret"].dump());
										   log("My Job ended!");
									   }}});
}

// --- pictures of the screen, small, pinned to the tab until the panel closes

int nextShot(const char *counter) // counts on as long as the client runs
{
	// The raised number is stored before it is returned, so two shots of one counter don't share a
	// number, even within one loop.
	int number = gGlobalVal->gCheatFlag[counter].toInt() + 1;
	gGlobalVal->gCheatFlag.set(counter, number);
	return number;
}

void pin(Button &button, const Ref<RenderTexture> &shot, int number, Point at)
{
	Node *area = button.getParent();
	// Climbs to the nearest ancestor called "nodeOrder". Where none has that name it stops at the
	// topmost node, so area is null only for a button without a parent.
	while (area && area->getParent() && area->getName() != "nodeOrder")
		area = area->getParent();
	if (!area)
		return;
	// At a tenth of its size a 2048 picture covers about 205 units. With the anchor at 0, 0 the
	// given point is the picture's corner and not its middle.
	shot->setScale(0.1);
	shot->setAnchorPoint({0, 0});
	shot->setPosition(at);
	area->addChild(shot, 10, "screen" + std::to_string(number));
}

void pinScreenShots(Button &button)
{
	for (int i = 0; i < 10; i++) {
		int number = nextShot("panelShots");
		// Multiplication comes before the remainder: shot 12 gives 600, so x is 600 % 500 = 100
		// and y is 600. x starts over after ten shots while y runs on to 1140, so the next ten
		// don't cover the first.
		pin(button, ZadaDCreateBlurScreenShot(), number, {double(50 * number % 500), double(50 * number % 1140)});
	}
}

void pinLargeShot(Button &button)
{
	constexpr int size = 2048;
	Ref<RenderTexture> screen = ZadaDCreateScreenShot({.sampleScale = 1, .blurRadius = 10, .isBlur = true});
	auto large = make<RenderTexture>(size, size);
	// The position must be set before drawOnce, which draws the shot into the large texture where
	// it stands, here at 1024, 1024.
	screen->setPosition(size / 2, size / 2);
	large->drawOnce(screen);
	pin(button, large, nextShot("panelLargeShots"), {double(randomWhole(0, 640)), double(randomWhole(0, 1136))});
}

// ---

void closePanelAndCheckGuides()
{
	// The panel goes first, so it is no longer open when the guides are checked. It may be closed
	// already, hence the test.
	if (auto panel = gUIMgr->getByName("cheatView"))
		panel->closePanel();
	send("MESSAGE_GUIDE_CHECK_ALL_GUIDE");
}

const CheatGroup tests{CheatGroup::programmers, 30, "测试", [] {
						   // does() wraps functions that take nothing. The two picture functions
						   // stand bare because they need the pressed button itself, to find where
						   // to pin.
						   return std::vector<CheatButton>{{"测试ui异步加载", does(loadScreenBesideSign)},
														   {"测试停止心跳", does([] { ctrl<LinkCtrl>().stopAllSubs(); })},
														   {"测试切换到后台", does([] { gUIContext->onEnterBackground(); })},
														   {"测试切换到前台", does([] { gUIContext->onEnterForeground(); })},
														   {"测试FlowMap", opensTip("testCreatorWidget")},
														   {"spine测试", opensTip("testSpine")},
														   {"spine挂点特效测试", opensTip("testSpineAttachEffect")},
														   {"SpineUIEfx测试", opensTip("testSpineUIEfx")},
														   {"spine多线程", opensTip("testCreatorSpine")},
														   {"tab测试", opensTip("testTabMachine")},
														   {"layout", opensTip("testCreatorLayout")},
														   {"拖尾", opensTip("testTabMachine")},
														   {"字体测试", opensTip("testFont")},
														   {"字体batch测试", opensTip("testFontBatch")},
														   {"测试截图", pinScreenShots},
														   {"测试截图2048", pinLargeShot},
														   {"测试过期ctrl", does(TestExpiredCtrl::tryOut)},
														   {"TimeTrigger", does(triggerAtTime)},
														   {"测试Job", does(runJob)},
														   {"blend层级测试", opensTip("testBlend")},
														   {"测试简单的绳子模拟", opens("TestTinyRopeCut")},
														   {"测试路径线条(testPathLine)", opens("TestPathLine")},
														   {"测试背包问题", opens("TestKnapsackProblem")}};
					   }};

const CheatGroup modules{CheatGroup::programmers, 40, "功能模块测试", [] {
							 return std::vector<CheatButton>{{"测试剧情功能", opens("testPlot")},
															 {"测试序章引导", does(closePanelAndCheckGuides)},
															 {"活动配置", opensTip("ActivityCheatView")},
															 {"跳转系统测试", opensTip("TestJumpView")}};
						 }};

} // namespace

} // namespace game::developer
